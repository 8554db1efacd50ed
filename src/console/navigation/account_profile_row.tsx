import { getRoles } from "../../core/account/roles";
import type { AccountListEntry } from "../../core/account/use_accounts";
import { ListItemText } from "../../design/core/list";
import { ChipBadge } from "../../design/text/chip_badge";
import { useText } from "../../strings";
import styles from "./account_profile_row.module.css";
import { ProfileAvatar } from "./profile_avatar";

/** One of the accounts that this device remembers. */
export function AccountProfileRow({ profile }: { profile: AccountListEntry }) {
  const { displayName, className, classIconUrl, profilePhotoUrl, notificationCount } = profile;
  return (
    <span className={styles.row}>
      <ProfileAvatar classIconUrl={classIconUrl} profilePhotoUrl={profilePhotoUrl} />
      <ListItemText primary={displayName || className} secondary={useDetail(profile)} noWrap />
      <ChipBadge badgeContent={notificationCount} color="error" />
    </span>
  );
}

function useDetail({ expired, classId, personId, className, roles }: AccountListEntry) {
  const t = useText("accountSwitcher");
  if (expired) return <i>{t("accountSwitcher:sessionExpired")}</i>;
  if (classId && personId) return t("accountSwitcher:roles.classStudent", { className });
  return getRoles(roles)
    .map((role) => t(`accountSwitcher:roles.${role}`))
    .join(", ");
}
