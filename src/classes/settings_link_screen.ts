/*
 * Turns the setting and class named in a route into a journey to that class, followed by the
 * matching dialog. The controller first replaces the link's own place, then waits until the router
 * shows another route pattern, and only then calls open. The screen itself renders nothing.
 */
import { when } from "mobx";
import { navService } from "../console/navigation/nav_service";
import { router } from "../console/router/console_router";
import { defineScreen, ScreenController } from "../console/screen";
import { accountStore } from "../core/account/account_store";
import {
  openAddStudentsModal,
  openManageClassModal,
  openManageFamilies,
  openManageFolders,
  openNewClassModal,
  openPendingFamiliesModal,
} from "./dialogs";
import { inviteFamilies } from "./families/open_invite_screen";

/** What links in mails open over a class. */
const SETTINGS: Record<string, (classId: string) => unknown> = {
  manage_students: (classId) => openAddStudentsModal({ classId }),
  class_settings: (classId) => openManageClassModal(undefined, classId),
  manage_co_teachers: (classId) => openManageClassModal("invite_coteacher", classId),
  manage_folders: (classId) => openManageFolders({ classId }),
  manage_parents: (classId) => openManageFamilies({ classId }),
  unapproved_parents: (classId) => openPendingFamiliesModal(classId),
  invite_parents: inviteFamilies,
};

/** Leads to the class, and then opens there what the link names. */
class SettingsLinkController extends ScreenController {
  /**
   * Without a classId the way leads to the account home. The setting unapproved_items is answered
   * by the page alone: it has no entry in SETTINGS, so open finds nothing more to do for it.
   */
  override start(): void {
    const { settingType = "", classId } = this.route.params;
    const journal = classId && `/class/${encodeURIComponent(classId)}`;
    if (!journal) navService.goToAccountHome().replace();
    else if (settingType === "unapproved_items")
      navService.goToPath(`${journal}/display/unapproved`, true).replace();
    else navService.goToPath(journal, true).replace();
    // Dialogs belong to the screen that they are opened over.
    void when(() => router.current?.pattern !== this.route.pattern).then(() => open(settingType, classId));
  }
}

/**
 * A new class needs no classId. Everything else needs one, and an admin or somebody with access to
 * that class; otherwise, or for an unknown setting, no dialog opens.
 */
function open(setting: string, classId: string | undefined): void {
  if (setting === "create_class") openNewClassModal();
  else if (classId && (accountStore.isAdmin() || accountStore.canAccessToClass(classId))) {
    SETTINGS[setting]?.(classId);
  }
}

export default defineScreen(SettingsLinkController, () => null);
