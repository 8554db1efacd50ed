import { observer } from "mobx-react-lite";
import { buildSettings } from "../../core/build_settings";
import { joinClasses } from "../../design/core/palette";
import { isTold } from "../../design/dialogs/tell_failure";
import { useText } from "../../strings";
import { router } from "../router/console_router";
import { appConfig } from "../start/app_config";
import styles from "./page_alerts.module.css";

/** What concerns the whole page stands on top of it. */
export const PageAlerts = observer(function PageAlerts() {
  const { successMessage, cleverSignout, classlinkSignout } = appConfig;
  const siteError = appConfig.siteError && !isTold(appConfig.siteError) && appConfig.siteError;
  if (!siteError && !successMessage && !cleverSignout && !classlinkSignout) return null;
  return (
    <div className={styles.alerts}>
      {siteError && (
        <div role="alert" className={joinClasses(styles.alert, styles.error)}>
          {siteError}
        </div>
      )}
      {(cleverSignout || classlinkSignout) && (
        <div role="alert" className={joinClasses(styles.alert, styles.error)}>
          {cleverSignout && <StillSignedIn provider="Clever" />}
          {classlinkSignout && <StillSignedIn provider="ClassLink" />}
        </div>
      )}
      {successMessage && (
        <output className={joinClasses(styles.alert, styles.success)}>{successMessage}</output>
      )}
    </div>
  );
});

/** The next person at the device could come in again through the school's portal. */
function StillSignedIn({ provider }: { provider: "Clever" | "ClassLink" }) {
  const t = useText("signIn");
  const name = provider === "Clever" ? "clever" : "classlink";
  return (
    <p>
      {t("signIn:signedOutKivoraNotProvider", { provider })}{" "}
      <a
        href={buildSettings.signOutPages[name]}
        target="_blank"
        rel="noopener noreferrer"
        className={styles.action}
        data-testid={`:logout-of-${name}`}
        onClick={() => router.location.setSearchParam(`${name}_signout`, null)}
      >
        {t("signIn:signOutProvider", { provider })}
      </a>
      .
    </p>
  );
}
