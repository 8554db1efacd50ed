/*
 * Shows up to four messages around signing in, each under its own condition, so several can appear
 * together. The conditions come from the page's controller, the device, the page alerts and a
 * flag. The first two messages can be closed, and remember that themselves.
 */
import { observer } from "mobx-react-lite";
import { useState, type ReactNode } from "react";
import { isMobileScreenSize } from "../../console/device/screen_size";
import { hasPageAlerts } from "../../console/frame/page_alerts";
import { deviceInfo } from "../../core/environment/device_info";
import { flagStore } from "../../core/flags/flag_store";
import { Alert } from "../../design/core/alert";
import { serviceText } from "../../design/text/service_text";
import { t } from "../../strings";
import styles from "./explanation.module.css";
import type { LoginController } from "./login_controller";

/** Why somebody has to sign in, and what they should know before. Mostly nothing. */
export const Explanation = observer(function Explanation({ page }: { page: LoginController }) {
  const { appLaunchUrl, role } = page;
  // Either is enough: an iOS browser counts even when its screen isn't of mobile size.
  const isOnPhone = isMobileScreenSize() || deviceInfo.isiOSBrowser;
  // The banner about terms gives way to a chosen role and to alerts that the page already shows.
  return (
    <>
      {page.isForCourses && isOnPhone && (
        <Notice>
          <b>{t("signIn:showCourses.blurb1")}</b> {t("signIn:showCourses.blurb2")}
        </Notice>
      )}
      {!role && !hasPageAlerts() && flagStore.isOn("enable_terms_privacy_policy_banner") && (
        <Notice>{serviceText(t("signIn:termsPrivacyPolicyBanner"))}</Notice>
      )}
      {page.leadsTo("share_token") && <p className={styles.reason}>{t("signIn:saveActivityText")}</p>}
      {appLaunchUrl && (
        // The address was checked: it may open the phone app, which other links must not.
        <a href={appLaunchUrl} className={styles.app}>
          {t("signIn:returnToKivora")}
        </a>
      )}
    </>
  );
});

function Notice({ children }: { children: ReactNode }) {
  // Each notice has its own state, so closing one leaves the other open. Nothing is stored: a
  // notice that is mounted anew is open again.
  const [isOpen, setIsOpen] = useState(true);
  return (
    isOpen && (
      <Alert severity="info" className={styles.notice} onClose={() => setIsOpen(false)}>
        {children}
      </Alert>
    )
  );
}
