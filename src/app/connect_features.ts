import { AccountRedirectScreen, authCheckService, authService } from "../accounts";
import * as accountDialogs from "../accounts/dialogs";
import * as classDialogs from "../classes/dialogs";
import { notReady } from "../console/dialogs/not_ready";
import { consoleElement } from "../console/elements/console_element";
import { connectFeatures } from "../console/features";
import { scriptOnDemand } from "../core/utils/load_on_demand";
import { feedStateService, openItemModal, unfinishedPosts } from "../journal";

const fetchMediaAlert = scriptOnDemand(() => import("../media/recording/media_start_error_alert"));

connectFeatures({
  ...accountDialogs,
  ...classDialogs,
  authCheckService,
  authService,
  AccountRedirectScreen,
  unfinishedPosts,
  feedStateService,
  openItemModal,
  openSchoolSelectionModal: notReady,
  openScannedActivity: notReady,
  CanvasPreview: consoleElement("CanvasPreview", async () => {
    const { KivoraFabricCanvasPreview } = await import("../canvas/preview/canvas_preview");
    return { default: KivoraFabricCanvasPreview as never };
  }),
  async showMediaStartErrorAlert(error, devices) {
    await (await fetchMediaAlert()).showMediaStartErrorAlert(error, devices);
  },
});
