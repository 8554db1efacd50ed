import { isInFrame } from "../../core/environment/is_in_frame";
import { tell } from "../../design/dialogs/ask";
import { loadi18nNamespaces, t } from "../../strings";
import { router } from "../router/console_router";

/**
 * A learning platform's frame is too small to work in, so it gets a tab. The launch goes along, so that the work finds
 * back there. Answers whether a tab has opened.
 */
export function openInLaunch(path: string, launchId: string): boolean {
  if (isInFrame()) return openLaunchTab(path, launchId);
  router.location.setPath(path).setSearch({ lti_launch_id: launchId });
  return false;
}

/** The same for what leaves this page where it is. */
export function openLaunchTab(path: string, launchId: string): boolean {
  // It asks this page who is signed in, so it has to know its opener. The address is whole, as a page in a frame of ours
  // may ask for it, which would take a mere "#…" for its own.
  const address = `${window.location.pathname}#${path}?lti_launch_id=${encodeURIComponent(launchId)}`;
  if (window.open(address, "_blank")) return true;
  void tellBlocked();
  return false;
}

async function tellBlocked(): Promise<void> {
  await loadi18nNamespaces().catch(() => {});
  void tell({ message: t("googleAuth:popupBlockerEnabledByUser.message", { featureName: "Kivora" }) });
}
