import { observer } from "mobx-react-lite";
import { signOut } from "../account/sign_out";
import { accountStore } from "../../core/account/account_store";
import type { LtiError } from "../alerts/lti_error";
import { getLtiContinueUrl, getLtiLaunchId } from "../../core/account/lti_launch";
import { isInFrame } from "../../core/environment/is_in_frame";
import { NEEDS_OTHER_ACCOUNT, WRONG_PASSWORD } from "../../core/records/errors";
import { withScreenTracking } from "../../core/tracking/tracking_context";
import { Button } from "../../design/core/button";
import { Link } from "../../design/core/link";
import { Help } from "../../design/icons/help";
import { ImageAssets } from "../../design/pictures/image_assets";
import { IMAGE_PATHS } from "../../design/pictures/image_paths";
import { StringTrans, useText } from "../../strings";
import styles from "./error_page.module.css";
import { lmsHelpLink } from "./help_link";
import { goToLaunchSignIn } from "./launch_sign_in";

/** Nothing failed, as with an activity that begins next week. */
const NOTICE = 1214;

interface LtiErrorPageProps {
  error: LtiError;
  /** Puts the error away before the person signs in again. */
  onSignIn?: () => void;
  onRetry?: () => void;
}

/** A frame of a learning platform has no room for alerts: what went wrong takes the whole page, with its ways on. */
export const LtiErrorPage = withScreenTracking("lmsErrorStatePage")(
  observer(function LtiErrorPage({ error, onSignIn, onRetry }: LtiErrorPageProps) {
    const t = useText("ltiIntegration");
    const code = Number(error.code);
    const canSignIn =
      onSignIn && getLtiLaunchId() && getLtiContinueUrl() && NEEDS_OTHER_ACCOUNT.includes(code);
    const title =
      code === WRONG_PASSWORD ? (
        t("ltiIntegration:errors.loginErrorTitle")
      ) : (
        <StringTrans localizationKey={error.uiTitle} />
      );
    return (
      <div className={styles.page}>
        <header className={styles.bar}>
          <img src={IMAGE_PATHS.kivora_linear} alt={t("common:kivoraLogoAriaLabel")} height={36} />
          <Link href={lmsHelpLink()} target="_blank" className={styles.help}>
            <Help size={20} />
            {t("ltiIntegration:activityLibrary.helpLinkLabel")}
          </Link>
        </header>
        <main>
          <div className={styles.content} role="alert">
            {code !== NOTICE && (
              <>
                <img src={ImageAssets.Icons.lti_error_icon} alt="" className={styles.picture} />
                <h1>{title}</h1>
              </>
            )}
            <p>
              <StringTrans localizationKey={error.uiMessage} />
            </p>
            {onRetry && (
              <Button
                variant="contained"
                testId=":lms-error-state-page-try-again-cta"
                instrument="lmsErrorStatePageRetryButtonClicked"
                onClick={onRetry}
              >
                {t("ltiIntegration:errorStatePage.tryAgainCta")}
              </Button>
            )}
            {canSignIn && (
              <Button
                variant="contained"
                testId=":attempt-login-with-another-account-btn"
                instrument="lmsErrorStatePageSignInWithAnotherAccount"
                onClick={() => (isInFrame() ? void signInAgain(onSignIn) : window.close())}
              >
                {t(
                  isInFrame()
                    ? "ltiIntegration:errorStatePage.signInWithDifferentAccount"
                    : "ltiIntegration:errorStatePage.closeAndRetry",
                )}
              </Button>
            )}
            <Button
              variant="outlined"
              testId=":lms-error-state-page-admin-faq-btn"
              instrument="lmsErrorPageHelpLinkClicked"
              href={lmsHelpLink()}
              target="_blank"
            >
              {t("ltiIntegration:errorStatePage.contactAdminFaqLink")}
            </Button>
          </div>
        </main>
      </div>
    );
  }),
);

export default LtiErrorPage;

async function signInAgain(putErrorAway: () => void): Promise<void> {
  // Somebody may have signed in with an account that can't open what they came for.
  if (accountStore.isLoggedIn()) await signOut({ reason: "lti_other_account" });
  putErrorAway();
  // The same page may have failed before.
  goToLaunchSignIn().reload();
}
