/*
 * Draws the page from which a district's roster syncs are controlled: a banner, two buttons and
 * the table of schools. It keeps no state itself but reads everything from the RosterSync it is
 * given, and hands that same object to the operations and the table. As an observer it follows
 * when a click changes that state.
 */
import { observer } from "mobx-react-lite";
import { buildSettings } from "../../core/build_settings";
import { Button } from "../../design/core/button";
import { Link } from "../../design/core/link";
import { t } from "../../strings";
import { Breadcrumb } from "./breadcrumb";
import { startSyncAllSchools, toggleDistrictNightlySync } from "./operations";
import type { RosterSync } from "./roster_sync";
import styles from "./roster_sync.module.css";
import { SchoolSyncTable } from "./school_sync_table";

/** How the syncs of all schools go, and what one can do about them. */
export const RosterSyncDashboard = observer(function RosterSyncDashboard({ sync }: { sync: RosterSync }) {
  // Being busy disables both buttons. A full sync that is off disables only "sync all schools" and
  // brings up the banner with the support link; the nightly sync can still be paused or resumed.
  const { isFullSyncOff, isBusy, isNightlySyncOn, provider, districtId } = sync;
  // The word names what a click will do, not the present state: while the nightly sync is on, it
  // reads "pause". The same word goes into the logged event as its action.
  const word = isNightlySyncOn ? t("rosterSyncDashboard:pause") : t("rosterSyncDashboard:resume");
  return (
    <>
      {isFullSyncOff && (
        <p className={styles.banner}>
          {t("rosterSyncDashboard:manualSyncDisabled")}{" "}
          <Link href={buildSettings.supportRequestUrl} target="_blank">
            {t("rosterSyncDashboard:kivoraSupport")}
          </Link>{" "}
          {t("rosterSyncDashboard:runManualSync")}
        </p>
      )}
      <Breadcrumb sync={sync} />
      <header className={styles.header}>
        <h1>{t("rosterSyncDashboard:manageRosterSync")}</h1>
        <p>{t("rosterSyncDashboard:dashboardHeaderDescriptionText", { districtSyncType: provider })}</p>
        <div className={styles.buttons}>
          <Button
            variant="contained"
            color="default"
            testId=":pause-nightly-sync-button"
            instrument="clickedPauseOrResumeDistrictRosterSync"
            eventProperties={{ screen: "rosterSyncDashboard", districtId, action: word }}
            disabled={isBusy}
            onClick={() => void toggleDistrictNightlySync(sync)}
          >
            {`${word} ${t("rosterSyncDashboard:nightlySync")}`}
          </Button>
          <Button
            variant="contained"
            testId=":sync-all-schools-button"
            disabled={isBusy || isFullSyncOff}
            onClick={() => void startSyncAllSchools(sync)}
          >
            {t("rosterSyncDashboard:syncAllSchools")}
          </Button>
        </div>
      </header>
      <SchoolSyncTable sync={sync} />
    </>
  );
});
