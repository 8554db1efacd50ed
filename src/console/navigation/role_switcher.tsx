/*
 * Draws the head of the account menu: picture, name, present role and the buttons for switching to
 * another one. What it shows is read from accountStore and settingsStore during render, so the
 * observer redraws it when observable values there change. It switches nothing itself: a chosen
 * role goes out through onSwitchRole.
 */
import { observer } from "mobx-react-lite";
import { accountStore } from "../../core/account/account_store";
import { getOtherRoles } from "../../core/account/roles";
import { settingsStore } from "../../core/api/settings";
import type { Role } from "../../core/records/account";
import { useText } from "../../strings";
import { ProfileAvatar } from "./profile_avatar";
import { RoleButtons } from "./role_buttons";
import styles from "./user_menu_popover.module.css";

/** Who one is, and what else one can be. */
export const RoleSwitcher = observer(function RoleSwitcher({
  onSwitchRole,
}: {
  onSwitchRole: (role: Role) => void;
}) {
  const t = useText("accountSwitcher");
  const { authUser, authClass, currentRole = "student" } = accountStore;
  // The families' edition of the phone app is for families alone.
  const isFamilyApp = settingsStore.nativeAppConfig?.isFamilyApp;
  // With an empty list RoleButtons draws nothing, so in the family app the name and role remain
  // while switching is gone.
  const otherRoles = isFamilyApp ? [] : getOtherRoles(authUser?.roles ?? [], currentRole);
  return (
    <div className={styles.current}>
      <ProfileAvatar classIconUrl={authClass?.icon_url} profilePhotoUrl={authUser?.profile_photo_url} />
      <strong>{authUser?.display_name ?? authClass?.name}</strong>
      <span className={styles.role}>
        {authClass && authUser
          ? t("accountSwitcher:roles.classStudent", { className: authClass.name })
          : t(`accountSwitcher:roles.${currentRole}`)}
      </span>
      <RoleButtons
        roles={otherRoles}
        testId=":switch-role-btn"
        instrument="switchRole"
        onChoose={onSwitchRole}
      />
    </div>
  );
});
