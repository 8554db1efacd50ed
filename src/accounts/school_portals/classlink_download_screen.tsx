/*
 * Shows a fixed page with links to the app stores, asks nothing of the service, and leaves an
 * entry in the log when it starts.
 */
import { defineScreen, ScreenController } from "../../console/screen";
import { loggingService } from "../../core/logging/logging_service";
import { PortalPage, StoreLinks } from "./portal_page";

/** ClassLink opened the phone app's link on a device without the app. */
class ClasslinkDownloadKivoraController extends ScreenController {
  override start(): void {
    // Written from start and not from the view, which React may draw more than once for a single
    // visit.
    loggingService.info("Failed to redirect mobile user to Kivora App with ClassLink SSO", {
      path: "classlink_download_kivora_controller",
    });
  }
}

export default defineScreen(
  ClasslinkDownloadKivoraController,
  () => (
    <PortalPage title="It looks like the Kivora Learner app is not installed in this device.">
      <p>Please install it and try launching Kivora from ClassLink again.</p>
      <p>If you already have the Kivora Learner app, please contact your administrator.</p>
      <StoreLinks stores={["appStore", "googlePlay"]} />
    </PortalPage>
  ),
  { frame: { fillsWindow: true, isWhite: true } },
);
