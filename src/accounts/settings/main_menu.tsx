/*
 * Builds the first page of the account settings, choosing its sections by three things: the kind
 * of menu, the permissions of the person on show, and the flags and role of whoever is signed in.
 * Rows that need more room are `PageRow`s, which get the shared `settings` controller as their
 * model and name the step to open. Smaller sections decide for themselves whether to show and
 * return null if not, so the menu can place them without repeating their conditions. Removing a
 * teacher opens a warning step, whereas deleting an account goes straight to `requestDeletion`.
 */
import { observer } from "mobx-react-lite";
import { SettingsSection } from "../../console/elements/settings_rows";
import { accountStore } from "../../core/account/account_store";
import { isMobileWebviewApp } from "../../core/environment/environment";
import { flagStore } from "../../core/flags/flag_store";
import { Button } from "../../design/core/button";
import { PageRow } from "../../console/paged_dialog/page_row";
import { useText } from "../../strings";
import type { AccountSettingsController } from "./account_settings_controller";
import { CommunityStatusBlock } from "./community_status";
import styles from "./main_menu.module.css";
import { ClassNotifications, ParentNotifications } from "./notification_sections";
import { ProfileSection } from "./profile_section";
import { requestDeletion } from "./request_deletion";

type Props = { settings: AccountSettingsController };

/** All settings in one list. What takes more than a switch or a word leads to a step of its own. */
export const MainMenu = observer(function MainMenu({ settings }: Props) {
  const t = useText("accountSettings");
  const { accountSettingsData, isOwn, userInfo } = settings;
  // Tells that an administrator is editing a teacher, going by the menu type. The value of the
  // same name in `ArchivesSection` is about the current role of the signed-in user instead, so the
  // two can differ.
  const isTeacher = accountSettingsData.menuType === "adminEditingTeacherSettings";
  const isFamily = accountSettingsData.menuType === "adminEditingFamilySettings";
  // Holds for roles of exactly ["parent"]. With ["parent", "student"], or with no roles at all, it
  // is false and the class notifications stay, unless this is a family menu.
  const isOnlyParent = userInfo.roles?.length === 1 && userInfo.roles[0] === "parent";
  // The number of children goes through `Boolean` because React would print a bare 0 on the page.
  // The remove button takes the focus when one comes back from the warning it opens, so keyboard
  // users continue where they left.
  return (
    <>
      <ProfileSection settings={settings} />
      {!isTeacher && <SchoolSection settings={settings} />}
      {isTeacher && (
        <SettingsSection title={t("accountSettings:classes")}>
          <PageRow
            model={settings}
            page="currentClasses"
            label={t("accountSettings:classesOptions.currentClasses")}
          />
          <PageRow
            model={settings}
            page="addClasses"
            label={t("accountSettings:classesOptions.addToClass")}
          />
        </SettingsSection>
      )}
      {!isOnlyParent && !isFamily && <ClassNotifications settings={settings} />}
      {!settings.isHidden("parent_notification_settings") && !isTeacher && (
        <ParentNotifications settings={settings} />
      )}
      {Boolean(userInfo.children_ids?.length) && !isTeacher && (
        <SettingsSection title={t("accountSettings:manageConnectedStudents")}>
          <PageRow
            model={settings}
            page="removeChildren"
            label={t("accountSettings:manageConnectedStudentsOptions.removeConnectedStudents")}
          />
        </SettingsSection>
      )}
      {isOwn && <ArchivesSection settings={settings} />}
      {settings.permission("manage_archived_classes") === "editable" && !isTeacher && (
        <SettingsSection title={t("accountSettings:archivedClasses")}>
          <PageRow
            model={settings}
            page="archivedClasses"
            label={t("accountSettings:manageArchivedClasses")}
          />
        </SettingsSection>
      )}
      {userInfo.community_status && <CommunityStatusBlock userInfo={userInfo} hasToolkit={!isTeacher} />}
      {isTeacher && (
        <Button
          variant="contained"
          color="error"
          fullWidth
          className={styles.danger}
          autoFocus={settings.cameFrom === "removeTeacherWarning"}
          onClick={() => settings.open("removeTeacherWarning")}
        >
          {t("accountSettings:removeTeacherFromSchool")}
        </Button>
      )}
      <DeleteAccountButton settings={settings} />
    </>
  );
});

function SchoolSection({ settings }: Props) {
  const t = useText("accountSettings");
  const isOffered = flagStore.isOn("show_school_selection");
  // The flag and the permission must both agree. A readonly `school_record` hides the row just as
  // a hidden one does, since there is no plain display of the school here.
  if (!isOffered || settings.permission("school_record") !== "editable") return null;
  return (
    <SettingsSection title={t("accountSettings:schools")}>
      <PageRow
        model={settings}
        page="updateSchoolDirectory"
        label={t("accountSettings:schoolsOptions.schoolDirectory")}
      />
    </SettingsSection>
  );
}

/** The phone app can't keep files. */
function ArchivesSection({ settings }: Props) {
  const t = useText("accountSettings");
  // Teachers have a download setting of their own; every other role goes by `archive_download`.
  const isTeacher = accountStore.currentRole === "teacher";
  if (
    isMobileWebviewApp() ||
    settings.isHidden(isTeacher ? "teacher_archive_download" : "archive_download")
  ) {
    return null;
  }
  return (
    <SettingsSection title={t("accountSettings:journalArchives")}>
      <PageRow
        model={settings}
        page="downloadJournalArchives"
        label={t("accountSettings:journalArchivesOptions.downloadJournalArchives")}
        instrument="clickDownloadJournalArchives"
      />
    </SettingsSection>
  );
}

function DeleteAccountButton({ settings }: Props) {
  const t = useText("accountSettings");
  // Three conditions must hold together: the settings are one's own, the current role is not
  // student, and the flag is on. An administrator looking at somebody else's settings therefore
  // never gets this button.
  const isOffered =
    settings.isOwn && accountStore.currentRole !== "student" && flagStore.isOn("delete-your-own-account");
  if (!isOffered) return null;
  return (
    <Button
      color="error"
      fullWidth
      className={styles.danger}
      instrument="openDeleteAccountModal"
      onClick={() => void requestDeletion(settings)}
    >
      {t("accountSettings:deleteAccount")}
    </Button>
  );
}
