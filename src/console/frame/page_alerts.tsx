/*
 * Shows what concerns the whole page: an error, a warning that the school's portal is still signed
 * in, and a success message. Error and success come from `pageNotices`, the warning from
 * parameters of the current route. They don't exclude each other, and with none of them nothing is
 * drawn. Following the link in the warning also clears the parameter that called it up.
 */
import { observer } from "mobx-react-lite";
import { buildSettings } from "../../core/build_settings";
import { isAndroidWebviewApp } from "../../core/environment/environment";
import { joinClasses } from "../../design/core/join_classes";
import { Link } from "../../design/core/link";
import { isTold } from "../../design/dialogs/tell_failure";
import { useText } from "../../strings";
import { router } from "../router/console_router";
import { pageNotices } from "../alerts/page_notices";
import styles from "./page_alerts.module.css";

export function hasPageAlerts(): boolean {
  const { siteError, successMessage } = pageNotices;
  // A `siteError` counts here without the `isTold` check that `PageAlerts` makes.
  return Boolean(siteError || successMessage || getOpenPortal());
}

/** What concerns the whole page stands on top of it. */
export const PageAlerts = observer(function PageAlerts() {
  const { successMessage, tryAgain } = pageNotices;
  // An error that has been told already is dropped, so that it doesn't appear a second time.
  const siteError = pageNotices.siteError && !isTold(pageNotices.siteError) && pageNotices.siteError;
  const portal = getOpenPortal();
  // Tested after that filter, so a told error alone leaves no empty box.
  if (!siteError && !successMessage && !portal) return null;
  // Screen readers announce an `alert` at once, while `output` is a status that waits its turn.
  // `tryAgain` shows only within a visible error.
  return (
    <div className={styles.alerts}>
      {siteError && (
        <div role="alert" className={joinClasses(styles.alert, styles.error)}>
          {siteError}{" "}
          {tryAgain && (
            <Link className={styles.action} onClick={tryAgain}>
              Try Again
            </Link>
          )}
        </div>
      )}
      {portal && (
        <div role="alert" className={joinClasses(styles.alert, styles.error)}>
          <StillSignedIn provider={portal} />
        </div>
      )}
      {successMessage && (
        <output className={joinClasses(styles.alert, styles.success)}>{successMessage}</output>
      )}
    </div>
  );
});

/** Whoever has come through their school's portal and signed out of Kivora is still signed in there. */
function getOpenPortal(): "Clever" | "ClassLink" | undefined {
  // With no current route both values are undefined, and so is the result.
  const { clever_signout, classlink_signout } = router.current?.params ?? {};
  // Clever comes first when both are "1". The Android app passes over Clever's parameter but not
  // ClassLink's, so there the same address gives ClassLink.
  if (clever_signout === "1" && !isAndroidWebviewApp()) return "Clever";
  return classlink_signout === "1" ? "ClassLink" : undefined;
}

/** The next person at the device could come in again through the school's portal. */
function StillSignedIn({ provider }: { provider: "Clever" | "ClassLink" }) {
  const t = useText("signIn");
  // Serves as key of `signOutPages` and as start of the parameter's name, so it must match what
  // `getOpenPortal` reads: `clever` clears `clever_signout`.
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
