import { getOtherRoles } from "../../core/account/roles";
import { settingsStore } from "../../core/api/settings";
import type { AuthClass, AuthUser, Role } from "../../core/records/account";
import { useText } from "../../strings";
import { ProfileAvatar } from "./profile_avatar";
import { RoleButtons } from "./role_buttons";
import styles from "./user_menu_popover.module.css";

interface RoleSwitcherProps {
  currentUser?: AuthUser;
  currentClass?: AuthClass;
  currentRole: Role;
  onSwitchRole: (role: Role) => void;
}

/** Who one is, and what else one can be. */
export function RoleSwitcher({ currentUser, currentClass, currentRole, onSwitchRole }: RoleSwitcherProps) {
  const t = useText("accountSwitcher");
  // The families' edition of the phone app is for families alone.
  const isFamilyApp = settingsStore.nativeAppConfig?.isFamilyApp;
  const otherRoles = isFamilyApp ? [] : getOtherRoles(currentUser?.roles ?? [], currentRole);
  return (
    <div className={styles.current}>
      <ProfileAvatar classIconUrl={currentClass?.icon_url} profilePhotoUrl={currentUser?.profile_photo_url} />
      <strong>{currentUser?.display_name ?? currentClass?.name}</strong>
      <span className={styles.role}>
        {currentClass && currentUser
          ? t("accountSwitcher:roles.classStudent", { className: currentClass.name })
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
}
