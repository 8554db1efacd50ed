/*
 * Shows the picture, name and role of the account that is being switched to, above a spinner. It
 * keeps no state: modalOpen alone opens it, and which pictures are given decides both the layout
 * and the text of the role.
 */
import type { Role } from "../core/records/account";
import { Avatar } from "../design/core/avatar";
import { CircularProgress } from "../design/core/circular_progress";
import { Dialog } from "../design/core/dialog";
import { useText } from "../strings";
import styles from "./account_redirect_screen.module.css";

interface Props {
  modalOpen: boolean;
  profilePhotoUrl?: string;
  /** Of an account that signed in through its class. */
  classIconUrl?: string;
  displayName?: string;
  role?: Role;
  className?: string;
}

/**
 * Ties the dialog to its heading, which gives it its accessible name.
 */
const TITLE_ID = "account-redirect";

/** Fills the screen while Kivora becomes that of another account. */
export default function AccountRedirectScreen(props: Props) {
  const t = useText("accountSwitcher");
  const { modalOpen, profilePhotoUrl, classIconUrl, role, className } = props;
  // An empty displayName also falls back to the class; without either, the title names nobody.
  const name = props.displayName || className;
  // Both pictures mean a student within a class, a class icon alone reads "student" whatever the
  // role, and otherwise the role names itself. Without a role none of these is shown.
  const roleText =
    profilePhotoUrl && classIconUrl
      ? t("accountSwitcher:roles.classStudent", { className })
      : role && t(`accountSwitcher:roles.${classIconUrl ? "student" : role}`);
  return (
    <Dialog open={modalOpen} fullScreen maxWidth={false} aria-labelledby={TITLE_ID}>
      <div className={styles.content}>
        {(profilePhotoUrl || classIconUrl) && (
          <div className={styles.picture}>
            <Avatar
              bordered
              size={96}
              src={profilePhotoUrl || classIconUrl}
              variant={profilePhotoUrl ? "circular" : "rounded"}
            />
            {profilePhotoUrl && classIconUrl && (
              <Avatar bordered size={36} src={classIconUrl} variant="rounded" className={styles.classIcon} />
            )}
          </div>
        )}
        <h1 id={TITLE_ID} className={styles.title} data-testid=":switching-to-text">
          {name ? t("accountSwitcher:switchingTo", { name }) : t("accountSwitcher:switchingAccounts")}
        </h1>
        {role && <p className={styles.role}>{roleText}</p>}
        <CircularProgress />
      </div>
    </Dialog>
  );
}
