/*
 * Hands the console its screens, dialogs and services from the feature folders, all in a single
 * call to connectFeatures. The console route calls it in its start function, ahead of
 * startConsole. What is imported at the top arrives together with this module, whereas scanned
 * posts, scanned activities, the media alert and the shared activity come through import() when
 * they are needed.
 */
import { AccountRedirectScreen, authCheckService, authService } from "../accounts";
import {
  openAccountSettingsModal,
  openDataProtectionOnCreateAccountModal,
  openDebugSettingsModal,
  openDevicePrintoutModal,
  openSelectASchoolModal,
  openStudentPicker,
} from "../accounts/dialogs";
import { openActivityResponses, openActivityViewModal } from "../activities";
import { ArchivedClasses } from "../classes";
import {
  openAddChildModal,
  openConnectBlogModal,
  openJoinClassModal,
  openManageClassModal,
  openNewClassModal,
} from "../classes/dialogs";
import { openNewFamilyModal } from "../classes/families/dialogs";
import { tellError } from "../console/alerts/or_tell";
import { connectFeatures } from "../console/features";
import type { StudentLinkInfo } from "../core/records/activity";
import type { ItemRecord } from "../core/records/item";
import { lazyComponent, scriptOnDemand } from "../core/utils/load_on_demand";
import { withScript } from "../design/dialogs/with_script";
import { feedStateService, unfinishedPosts } from "../journal";
import { MessagesShortcut, MessagingButton } from "../messaging";
import { openAddTeacher, TaughtClasses, TeacherRemoved, UntaughtClasses } from "../schools";
import { openSchoolSelectionModal } from "../schools/directory/dialogs";

/**
 * The import stands inside a function, so loading this module doesn't fetch the dialogs. A plain
 * import at the top would undo that.
 */
const fetchPostDialogs = scriptOnDemand(() => import("../journal/dialogs"));
const fetchStudentLinks = scriptOnDemand(() => import("../activities/open_student_link"));
const fetchMediaAlert = scriptOnDemand(() => import("../media/recording/media_start_error_alert"));

/** Before the console starts. What isn't named here doesn't join the first script. */
export function connectAllFeatures(): void {
  // The names on the left are what the console asks for. Under accountSteps they differ from the
  // components: currentClasses is drawn by TaughtClasses and addClasses by UntaughtClasses.
  connectFeatures({
    authCheckService,
    authService,
    AccountRedirectScreen,
    openAccountSettingsModal,
    openDataProtectionOnCreateAccountModal,
    openDebugSettingsModal,
    openDevicePrintoutModal,
    openSelectASchoolModal,
    openStudentPicker,
    openAddChildModal,
    openConnectBlogModal,
    openJoinClassModal,
    openManageClassModal,
    openNewClassModal,
    openNewFamilyModal,
    accountSteps: {
      archivedClasses: ArchivedClasses,
      currentClasses: TaughtClasses,
      addClasses: UntaughtClasses,
      teacherRemoved: TeacherRemoved,
    },
    MessagingButton,
    MessagesShortcut,
    unfinishedPosts,
    feedStateService,
    // The dialog opens only after its script has arrived, and `void` means that the caller doesn't
    // wait for it. The cast checks nothing while running, so the caller has to pass a whole item
    // record.
    openScannedPost: (post) =>
      void withScript(fetchPostDialogs, (dialogs) => dialogs.openScannedPost(post as ItemRecord)),
    openAddTeacher,
    openSchoolSelectionModal,
    SharedActivity: lazyComponent(() => import("../activities/sharing/shared_activity")),
    openActivityResponses,
    openActivityViewModal,
    // The catch belongs to openStudentLink alone: if opening the link fails, the person is told. A
    // script that doesn't load never gets as far as this callback.
    openScannedActivity: (link) =>
      void withScript(fetchStudentLinks, ({ openStudentLink }) =>
        openStudentLink(link as StudentLinkInfo).catch(tellError),
      ),
    // There are two waits, first for the script and then for the alert itself, so the caller's
    // promise settles only after the alert's own does.
    async showMediaStartErrorAlert(error, devices) {
      // The console itself only scans.
      await (await fetchMediaAlert()).showMediaStartErrorAlert(error, devices, "read a code");
    },
  });
}
