import { AccountRedirectScreen, authCheckService, authService } from "../accounts";
import * as accountDialogs from "../accounts/dialogs";
import * as classDialogs from "../classes/dialogs";
import { notReady } from "../console/dialogs/not_ready";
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
  async showMediaStartErrorAlert(error, devices) {
    await (await fetchMediaAlert()).showMediaStartErrorAlert(error, devices);
  },
});
