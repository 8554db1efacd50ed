/*
 * Shows a teacher a hint about messages if a taught class signs in by a shared device. Account
 * data alone decides whether it is visible, and the one thing it changes goes through
 * noteSeenHint. The check and the close button use the same HINT key, and they have to agree, or
 * closing would record a hint that the check doesn't look for.
 */
import { observer } from "mobx-react-lite";
import { HELP_CENTER_URLS } from "../../../console/constants/links";
import { accountStore } from "../../../core/account/account_store";
import { ClassSignInMode } from "../../../core/records/enums";
import { IconButton } from "../../../design/core/icon_button";
import { Link } from "../../../design/core/link";
import { Close } from "../../../design/icons/close";
import { t } from "../../../strings";
import { noteSeenHint } from "../../seen_hints";
import styles from "./banners.module.css";

/** Among the hints that an account has seen. */
const HINT = "MESSAGING_SHARED_DEVICE_TEACHER";

/** Tells teachers of classes with a shared device, until they have read it, what messages can't do there. */
export const SharedDeviceBanner = observer(function SharedDeviceBanner() {
  const { currentRole, authUser } = accountStore;
  // The role is tested first, so the classes aren't searched for other roles. A single shared
  // device class suffices, and missing classes count as none.
  const isConcerned =
    currentRole === "teacher" &&
    authUser?.teaches?.objects.some(
      ({ student_sign_in_mode }) => student_sign_in_mode === ClassSignInMode.CLASS_CODE_SHARED_DEVICE,
    );
  // If seen_feature_nux is missing, the hint counts as not yet seen and is shown to those
  // concerned.
  if (!isConcerned || authUser?.seen_feature_nux?.includes(HINT)) return null;
  return (
    <aside className={styles.feature}>
      <div>
        <b>{t("messaging:sharedDeviceTeacherBanner.title")}</b>
        <p>
          {t("messaging:sharedDeviceTeacherBanner.subtitle")}
          {"\u00a0"}
          <Link href={HELP_CENTER_URLS.signInStudents} target="_blank" className={styles.learnMore}>
            Learn more
          </Link>
        </p>
      </div>
      <IconButton
        aria-label={t("common:closeBanner")}
        instrument="clickCloseButton"
        onClick={() => void noteSeenHint(HINT)}
      >
        <Close />
      </IconButton>
    </aside>
  );
});
