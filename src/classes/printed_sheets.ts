/*
 * Builds the address of a printable sheet from a table of paths and opens the poster in a new
 * window.
 */
import { openURLInNewWindow } from "../core/utils/open_url";

const SHEETS = {
  /** For the wall of the classroom. */
  poster: "/api/class/download_rozoruviv_printable",
  familyInvites: "/api/class/download_parent_printable",
};

export type PrintedSheet = keyof typeof SHEETS;

/** The service prints it. */
export function addressOfSheet(sheet: PrintedSheet, classId: string): string {
  // Encoded, so an id can't break the query: a&b becomes a%26b.
  return `${SHEETS[sheet]}?view=1&class_id=${encodeURIComponent(classId)}`;
}

export function openClassCodePoster(classId: string): void {
  openURLInNewWindow(addressOfSheet("poster", classId));
}
