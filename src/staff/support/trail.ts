import { errorWords } from "../../console/alerts/or_tell";
import { CONTRACTOR_ADMIN_PATHS } from "../../console/constants/routes";
import { navService } from "../../console/navigation/nav_service";
import type { Frame, TitleSection } from "../../console/frame/frame";
import { tell } from "../../design/dialogs/ask";

const NOBODY_FOUND = 612;
const TITLE = "Support Dashboard";

export const openSupportHome = () => navService.goToPath(CONTRACTOR_ADMIN_PATHS.home, true);

/** Goes to a page of support about an id, an address or a name. */
export function openSupportPage(page: keyof typeof CONTRACTOR_ADMIN_PATHS, key: string): void {
  navService.goToPath(`${CONTRACTOR_ADMIN_PATHS[page]}/${encodeURIComponent(key)}`, true);
}

export function trailLink(linkText: string, callback: () => void): TitleSection {
  return { linkText, callback };
}

/** Where one is below the first page of support. */
export function supportFrame(...steps: TitleSection[]): Frame {
  const first = steps.length ? trailLink(TITLE, openSupportHome) : { text: TITLE };
  return { title: [first, ...steps], windowTitle: TITLE };
}

/** After a look-up in vain. Whoever has gone on by themselves hears nothing of it, and stays where they are. */
export async function leaveLookUp(visit: AbortSignal, title: string, message: string): Promise<void> {
  if (visit.aborted || !(await tell({ title, message }))) return;
  // Who has opened it from a link elsewhere has no page to go back to.
  if (navService.hasNavigated) navService.goBack();
  else openSupportHome();
}

/** The same when the service has refused. Whoever has no access is being moved away already. */
export function leaveRefused(visit: AbortSignal, title: string, error: unknown): void {
  const { error_code, error_title, error_message } = errorWords(error);
  const words = error_message || error_title;
  const message = error_code === NOBODY_FOUND ? "No account found with this email or person ID" : words;
  if (message) void leaveLookUp(visit, title, message);
}
