import { openURLInNewWindow } from "../../core/utils/open_url";

export function classCodePosterUrl(classId: string): string {
  return `/api/class/download_rozoruviv_printable?view=1&class_id=${encodeURIComponent(classId)}`;
}

/** A sheet for the wall of the classroom, to print. */
export function openClassCodePoster(classId: string): void {
  openURLInNewWindow(classCodePosterUrl(classId));
}
