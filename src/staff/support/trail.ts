import { CONTRACTOR_ADMIN_PATHS } from "../../console/constants/routes";
import { navService } from "../../console/navigation/nav_service";
import type { Frame, TitleSection } from "../../console/frame/frame";

const TITLE = "Support Dashboard";

export const openSupportHome = () => navService.goToPath(CONTRACTOR_ADMIN_PATHS.home, true);

/** Goes to a page of support about an id, an address or a name. */
export function openSupportPage(page: keyof typeof CONTRACTOR_ADMIN_PATHS, key: string): void {
  navService.goToPath(`${CONTRACTOR_ADMIN_PATHS[page]}/${encodeURIComponent(key)}`, true);
}

export function trailLink(linkText: string, callback: () => void): TitleSection {
  return { link: "#", linkText, callback };
}

/** Where one is below the first page of support. */
export function supportFrame(...steps: TitleSection[]): Frame {
  const first = steps.length ? trailLink(TITLE, openSupportHome) : { text: TITLE };
  return { title: [first, ...steps], windowTitle: TITLE };
}

/** After a look-up in vain. Who has opened it from a link elsewhere has no page to go back to. */
export function leaveLookUp(): void {
  if (navService.hasNavigated) navService.goBack();
  else openSupportHome();
}
