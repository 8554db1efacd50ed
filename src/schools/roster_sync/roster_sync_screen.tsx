/*
 * Shows either the dashboard of a district or, when the route names an identifier, the errors of
 * that entity. Both draw from the one `RosterSync` that `rosterSyncOf` shares, so going from one
 * to the other finds the data loaded. The controller starts the loading, and the template follows
 * the observables: first a failure, then the wait for the states, then the page.
 */
import { observer } from "mobx-react-lite";
import { navService } from "../../console/navigation/nav_service";
import { defineScreen, ScreenController } from "../../console/screen";
import { Button } from "../../design/core/button";
import { CircularProgress } from "../../design/core/circular_progress";
import { StringTrans, t } from "../../strings";
import { RosterSyncDashboard } from "./dashboard";
import { SyncErrorsPage } from "./errors_page";
import { rosterSyncOf } from "./roster_sync";
import styles from "./roster_sync.module.css";

/** The schools of a district, or with an `identifier` the errors of one of them. */
class RosterSyncScreen extends ScreenController {
  readonly sync = rosterSyncOf(this.route.params.districtId!);
  readonly identifier = this.route.params.identifier;
  readonly isOfDistrict = this.route.params.type === "district";

  override start(): void {
    void this.sync.open();
    // Only the dashboard polls at intervals. `follow` answers the function that stops its timer,
    // and that is what runs on leaving.
    if (!this.identifier) this.onLeave(this.sync.follow());
  }

  returnToDistrict = (): void => {
    navService.goToPath(`/district/${encodeURIComponent(this.sync.districtId)}`, true);
  };
}

const Template = observer(function RosterSyncPages({ controller }: { controller: RosterSyncScreen }) {
  const { sync, identifier, isOfDistrict, returnToDistrict } = controller;
  // Comes before the check of `step`: a failed first load leaves the step unset, and the spinner
  // would hide the error.
  if (sync.error) {
    return (
      <div className={styles.message} role="alert">
        <p>
          <StringTrans localizationKey={sync.error.uiMessage} />
        </p>
        <Button
          variant="contained"
          size="large"
          testId=":sync-dashboard-retry-error-button"
          onClick={sync.retry}
        >
          {t("rosterSyncDashboard:retry")}
        </Button>
        <Button
          variant="contained"
          size="large"
          testId=":sync-dashboard-return-to-dashboard-button"
          onClick={returnToDistrict}
        >
          {t("rosterSyncDashboard:returnToDashboard")}
        </Button>
      </div>
    );
  }
  // The step arrives with the first poll, so even a summary kept from before a reload waits for
  // fresh states. By then `sync.district` is set as well.
  if (!sync.step) {
    return (
      <div className={styles.message}>
        <CircularProgress size={50} aria-hidden />
        <p>{t("rosterSyncDashboard:generatingDashboard")}</p>
      </div>
    );
  }
  return (
    <div className={styles.screen}>
      {identifier ? (
        <SyncErrorsPage key={identifier} sync={sync} identifier={identifier} isOfDistrict={isOfDistrict} />
      ) : (
        <RosterSyncDashboard sync={sync} />
      )}
    </div>
  );
});

export default defineScreen(RosterSyncScreen, Template, {
  frame: { windowTitle: { i18nKey: "rosterSyncDashboard:manageRosterSync" } },
});
