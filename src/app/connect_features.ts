import { AccountRedirectScreen, authCheckService, authService } from "../accounts";
import {
  openAccountSettingsModal,
  openDataProtectionOnCreateAccountModal,
  openDebugSettingsModal,
  openDevicePrintoutModal,
  openSelectASchoolModal,
  openStudentSelectorList,
} from "../accounts/dialogs";
import {
  openAddChildModal,
  openConnectBlogModal,
  openJoinClassModal,
  openManageClassModal,
  openNewClassModal,
} from "../classes/dialogs";
import { tellError } from "../console/alerts/or_tell";
import { notReady } from "../console/dialogs/not_ready";
import { connectFeatures } from "../console/features";
import type { StudentLinkInfo } from "../core/records/activity";
import { scriptOnDemand } from "../core/utils/load_on_demand";
import { feedStateService, openScannedPost, unfinishedPosts } from "../journal";
import { LtiErrorPage } from "../lms";
import { MessagingButton } from "../messaging";

const fetchActivities = scriptOnDemand(() => import("../activities"));
const fetchMediaAlert = scriptOnDemand(() => import("../media/recording/media_start_error_alert"));

/** Before the console starts. What isn't named here doesn't join the first script. */
export function connectAllFeatures(): void {
  connectFeatures({
    authCheckService,
    authService,
    AccountRedirectScreen,
    openAccountSettingsModal,
    openDataProtectionOnCreateAccountModal,
    openDebugSettingsModal,
    openDevicePrintoutModal,
    openSelectASchoolModal,
    openStudentSelectorList,
    openAddChildModal,
    openConnectBlogModal,
    openJoinClassModal,
    openManageClassModal,
    openNewClassModal,
    MessagingButton,
    LtiErrorPage,
    unfinishedPosts,
    feedStateService,
    openScannedPost,
    openSchoolSelectionModal: notReady,
    async openScannedActivity(link) {
      const { openStudentLink } = await fetchActivities();
      await openStudentLink(link as StudentLinkInfo).catch(tellError);
    },
    async showMediaStartErrorAlert(error, devices) {
      await (await fetchMediaAlert()).showMediaStartErrorAlert(error, devices);
    },
  });
}
