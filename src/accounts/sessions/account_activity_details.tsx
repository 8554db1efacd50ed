/*
 * Shows how many sessions have used the account lately, with a button to end the other ones and
 * one to unfold the table. The outer component owns one AccountActivity and waits for its
 * sessions; Devices reads them and follows their changes. Ending the others also finishes this
 * step of the settings.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { Show } from "../../console/elements/show";
import { accountStore } from "../../core/account/account_store";
import { Button } from "../../design/core/button";
import { flash } from "../../design/dialogs/ask";
import { useText } from "../../strings";
import type { AccountSettingsController } from "../settings/account_settings_controller";
import { AccountActivity, RECENT_SESSION_DAYS } from "./account_activity";
import styles from "./account_activity_details.module.css";
import { AccountSessionsTable } from "./account_sessions_table";

/** On how many devices the account has been used lately; who wants to know more sees them all. */
export default observer(function AccountActivityDetails({
  settings,
}: {
  settings: AccountSettingsController;
}) {
  // The initializer runs for the first render alone, so the loaded sessions outlive later renders;
  // a plain "new" here would start afresh each time.
  const [activity] = useState(() => new AccountActivity());
  // Devices relies on Show to call this once the sessions are there, as it reads them without a
  // check.
  return <Show loaded={activity.found}>{() => <Devices activity={activity} settings={settings} />}</Show>;
});

interface DevicesProps {
  activity: AccountActivity;
  settings: AccountSettingsController;
}

/**
 * An observer of its own, so that it renders again when deleteSession replaces found.value or
 * endingOthers turns busy.
 */
const Devices = observer(function Devices({ activity, settings }: DevicesProps) {
  const t = useText("accountSettingsMenu");
  const [hasDetails, setHasDetails] = useState(false);
  const { sessions, ipToCountry } = activity.found.value!;
  // The count covers recent sessions, the table all of them: with one used 2 days ago and one 10
  // days ago, it says 1 above two rows.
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
          disabled={activity.endingOthers.isBusy}
          testId=":delete-other-sessions"
          instrument="deleteOtherSessions"
          onClick={async () => {
            // A failure has been told by orTell already, and the step stays open for another try.
            if (!(await activity.deleteOthers())) return;
            void flash(t("accountSettingsMenu:accountActivityDetails.signedOutOfOtherDevices"), 2500);
            settings.finish("accountActivityDetails");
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
      {hasDetails && sessions.length > 0 && (
        <AccountSessionsTable
          accountActivityDetails={sessions}
          ipToCountry={ipToCountry}
          deleteSession={activity.deleteSession}
        />
      )}
    </>
  );
});
