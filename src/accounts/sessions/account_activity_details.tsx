import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { accountStore } from "../../core/account/account_store";
import { Button } from "../../design/core/button";
import { CircularProgress } from "../../design/core/circular_progress";
import { localized, useText } from "../../strings";
import { AccountActivity, RECENT_SESSION_DAYS } from "./account_activity";
import styles from "./account_activity_details.module.css";
import { AccountSessionsTable } from "./account_sessions_table";

/** On how many devices the account has been used lately; who wants to know more sees them all. */
export const AccountActivityDetails = observer(function AccountActivityDetails({
  onDeleteOthers,
}: {
  onDeleteOthers: () => void;
}) {
  const t = useText("accountSettingsMenu");
  const [activity] = useState(() => new AccountActivity());
  const [hasDetails, setHasDetails] = useState(false);
  useEffect(() => void activity.found.ensure(), [activity]);

  const { value, error, load } = activity.found;
  if (!value && !error) return <CircularProgress className={styles.waiting} aria-label="Loading" />;
  if (!value) {
    return (
      <div className={styles.summary} role="alert">
        <p>{localized(error?.uiTitle || { i18nKey: "common:genericErrorTitle" })}</p>
        <Button variant="contained" color="primary" onClick={load}>
          {t("common:retryButtonTitle")}
        </Button>
      </div>
    );
  }
  const counted = { count: activity.activeCount, recentSessionDayThreshold: RECENT_SESSION_DAYS };
  const email = accountStore.authUser?.email;
  return (
    <>
      <div className={styles.summary}>
        <p>
          {email
            ? t("accountSettingsMenu:accountActivityDetails.activeSessionsInLastDaysForUser", {
                ...counted,
                email,
              })
            : t("accountSettingsMenu:accountActivityDetails.activeSessionsInLastDays", counted)}
        </p>
        <Button
          variant="contained"
          color="error"
          disabled={activity.isEndingOthers}
          testId=":delete-other-sessions"
          instrument="deleteOtherSessions"
          onClick={async () => {
            if (await activity.deleteOthers()) onDeleteOthers();
          }}
        >
          {t("accountSettingsMenu:accountActivityDetails.signOutOfOtherDevices")}
        </Button>
        <Button
          variant="outlined"
          aria-expanded={hasDetails}
          testId=":show-or-hide-acct-activity-details"
          instrument={hasDetails ? "hideAcctActivityDetails" : "showAcctActivityDetails"}
          onClick={() => setHasDetails(!hasDetails)}
        >
          {t(`accountSettingsMenu:accountActivityDetails.${hasDetails ? "hideDetails" : "showDetails"}`)}
        </Button>
      </div>
      {hasDetails && value.sessions.length > 0 && (
        <AccountSessionsTable
          accountActivityDetails={value.sessions}
          ipToCountry={value.ipToCountry}
          deleteSession={activity.deleteSession}
        />
      )}
    </>
  );
});
