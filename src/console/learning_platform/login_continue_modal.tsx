import { Button } from "../../design/core/button";
import { IMAGE_PATHS } from "../../design/pictures/image_paths";
import { useText } from "../../strings";
import styles from "./lti_page.module.css";

/** Fills the frame of the learning platform while somebody signs in at ClassLink in another window. */
export function LoginContinueModal({ continueHandler }: { continueHandler: () => void }) {
  const t = useText("ltiIntegration");
  return (
    <div className={styles.page}>
      <header className={styles.bar}>
        <img src={IMAGE_PATHS.kivora_linear} alt={t("common:kivoraLogoAriaLabel")} height={40} />
      </header>
      <main className={styles.content}>
        <h1 className={styles.title}>{t("ltiIntegration:ltiClasslinkLogin.signInContinueTitle")}</h1>
        <Button
          variant="contained"
          size="large"
          testId=":lti-classlink-login-continue-btn"
          instrument="lmsErrorStatePageRetryButtonClicked"
          onClick={continueHandler}
        >
          {t("ltiIntegration:ltiClasslinkLogin.continueCta")}
        </Button>
      </main>
    </div>
  );
}
