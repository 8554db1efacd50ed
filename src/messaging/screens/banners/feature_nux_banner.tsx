/*
 * Draws a closable hint for a teacher if at least one taught class uses the shared device sign-in
 * mode. The caller supplies the texts by stringKey and the hint's identity by nuxKey. There is no
 * closed state in here: the close button hands nuxKey to noteSeenHint, and the banner stays hidden
 * when the account's seen_feature_nux includes that same key.
 */
import { observer } from "mobx-react-lite";
import { accountStore } from "../../../core/account/account_store";
import { ClassSignInMode } from "../../../core/records/enums";
import { IconButton } from "../../../design/core/icon_button";
import { Link } from "../../../design/core/link";
import { Close } from "../../../design/icons/close";
import { t } from "../../../strings";
import { noteSeenHint } from "../../seen_hints";
import styles from "./banners.module.css";

interface FeatureNuxBannerProps {
  /** Of the texts. */
  stringKey: "sharedDeviceTeacherBanner";
  /** Among the hints that an account has seen. */
  nuxKey: string;
  /**
   * If absent, the link is left out together with the non-breaking space that ties it to the
   * subtitle.
   */
  learnMoreURL?: string;
}

/** Tells teachers of classes with a shared device, until they have read it, what messages can't do there. */
export const FeatureNuxBanner = observer(function FeatureNuxBanner({
  stringKey,
  nuxKey,
  learnMoreURL,
}: FeatureNuxBannerProps) {
  const { currentRole, authUser } = accountStore;
  // One matching class among many is enough. With no account or no classes loaded the result is
  // undefined, which hides the banner just as false does.
  const isConcerned =
    currentRole === "teacher" &&
    authUser?.teaches?.objects.some(
      ({ student_sign_in_mode }) => student_sign_in_mode === ClassSignInMode.CLASS_CODE_SHARED_DEVICE,
    );
  if (!isConcerned || authUser?.seen_feature_nux?.includes(nuxKey)) return null;
  return (
    <aside className={styles.feature}>
      <div>
        <b>{t(`messaging:${stringKey}.title`)}</b>
        <p>
          {t(`messaging:${stringKey}.subtitle`)}
          {learnMoreURL && (
            <>
              {"\u00a0"}
              <Link href={learnMoreURL} target="_blank" className={styles.learnMore}>
                Learn more
              </Link>
            </>
          )}
        </p>
      </div>
      <IconButton
        aria-label={t("common:closeBanner")}
        instrument="clickCloseButton"
        onClick={() => void noteSeenHint(nuxKey)}
      >
        <Close />
      </IconButton>
    </aside>
  );
});
