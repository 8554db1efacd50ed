/*
 * Shows one district on a dashboard built around a controller for the route's district id. The
 * controller reads the district from a shared data service, so the record can still be partial;
 * until it has a name, the screen shows only a waiting element. The statistics load apart from it,
 * with their own error and retry, so a failure there leaves the other panels usable. The panels
 * take what they show from the controller's getters, and the sync toggle writes the server's reply
 * back to the service behind those getters.
 */
import { observer } from "mobx-react-lite";
import { useEffect } from "react";
import { accountStore } from "../../core/account/account_store";
import { flagStore } from "../../core/flags/flag_store";
import { Loaded } from "../../core/store/loaded";
import { inWords } from "../../core/shared/in_words";
import { orTell } from "../../console/alerts/or_tell";
import { districtDataService } from "../../console/data/district_data_service";
import { TryAgain } from "../../console/elements/try_again";
import { WaitForRecord } from "../../console/elements/wait_for_record";
import { navService } from "../../console/navigation/nav_service";
import { defineScreen, ScreenController } from "../../console/screen";
import { get, post } from "../../core/api/request";
import type { DistrictStats } from "../../core/records/district";
import type { DistrictInfo } from "../../core/records/school";
import { goToBrevolinFromWebapp } from "../../core/routing/navigation";
import { trackScreenEvent } from "../../core/tracking/analytics";
import { withScreenTracking } from "../../core/tracking/tracking_context";
import { wholeName } from "../../core/shared/names";
import { Alert } from "../../design/core/alert";
import { Button } from "../../design/core/button";
import { Chip } from "../../design/core/chip";
import { CircularProgress } from "../../design/core/circular_progress";
import { IconButton } from "../../design/core/icon_button";
import { Link } from "../../design/core/link";
import { tell, withSpinner } from "../../design/dialogs/ask";
import { AccountSettings } from "../../design/icons/account_settings";
import { LtiDistrictSetupCard } from "../../lms";
import { formatAmount, t } from "../../strings";
import { HelpLink } from "../dashboard/help_link";
import { placeFrame } from "../dashboard/place_frame";
import { SupportLink } from "../people/support_link";
import { openActivityReport, openArchiveOldClasses } from "./dialogs";
import styles from "./district.module.css";
import { Panel } from "./panel";
import { loadSupportChat } from "./support_chat";
import { UserLookupForm } from "./user_lookup";

const SCREEN = "districtAdminDashboard";

/** A district as its administrators see it: its schools, its people, and what concerns all of them. */
class DistrictDashboard extends ScreenController {
  /**
   * The route has to supply this id: the assertion satisfies the compiler and checks nothing at
   * run time.
   */
  readonly districtId = this.route.params.districtId!;
  readonly stats = new Loaded(() =>
    get<{ stats: DistrictStats }>("/api/district/dashboard_stats", { district_id: this.districtId }),
  );

  override start(): void {
    // Syncs may have brought schools since the last visit.
    districtDataService.bring(this.districtId, { fresh: true });
  }

  /**
   * Read from the service at each access and not kept here, so what toggleFullSync stores there
   * needs no second copy. Before the record arrives, its fields may be undefined.
   */
  get district(): Partial<DistrictInfo> {
    return districtDataService.get(this.districtId);
  }

  /** Whose roster fills the schools. */
  get provider(): "Clever" | "ClassLink" | undefined {
    // Clever wins when a district has both, because the token is tested first. With neither, the
    // result is undefined, and the sync status, the sync toggle and the roster button are left
    // out.
    if (this.district.has_token) return "Clever";
    return this.district.classlink_tenant_id ? "ClassLink" : undefined;
  }

  /**
   * While the district has not arrived its code is undefined, and this reads as false.
   */
  get isFullSyncOff(): boolean {
    return this.district.clever_sync_status_code === "disable_full_sync";
  }

  /**
   * An arrow function, like those below, because components destructure it from the controller and
   * call it without a receiver. The properties are spread last, so a districtName among them would
   * replace the one read here.
   */
  track = (event: string, properties: object = {}): void => {
    const { name: districtName } = this.district;
    trackScreenEvent(event, SCREEN, { districtName, ...properties });
  };

  /**
   * The id is encoded because it has to stay one segment of the path; a slash in it would
   * otherwise make two.
   */
  openSettings = (): void => {
    goToBrevolinFromWebapp({ path: `/district/${encodeURIComponent(this.districtId)}/settings/messaging` });
  };

  openRosterSync = (): void => {
    navService.goToPath(`/district/${encodeURIComponent(this.districtId)}/rosterSyncDashboard`, true);
  };

  /**
   * Asks the server for the opposite of the present state: with the code at "disable_full_sync",
   * isFullSyncOff is true and is_disabled goes out as false. Nothing is changed locally until the
   * reply has come.
   */
  toggleFullSync = async (): Promise<void> => {
    this.track("clickedToggleFullSync");
    const request = post<{ district: DistrictInfo }>("/api/district/toggle_disable_full_sync", {
      district_id: this.districtId,
      is_disabled: !this.isFullSyncOff,
    });
    const reply = await orTell(withSpinner(null, request));
    if (!reply) return;
    // The button's label and the sync status are derived from the service's record, so they can
    // turn only once the reply is stored there.
    districtDataService.updateDistrictInfo(this.districtId, reply.district);
    // Judged by the reply and not by what was asked for, so the message tells the state that the
    // server reports.
    const word = reply.district.clever_sync_status_code === "disable_full_sync" ? "disabled" : "enabled";
    await tell({ message: `Full syncs are now ${word} for this district.` });
  };
}

type Props = { controller: DistrictDashboard };

const SyncStatus = observer(function SyncStatus({ controller }: Props) {
  const { provider, district, openRosterSync } = controller;
  const { clever_sync_status_code: code } = district;
  // A completed sync needs no notice, and without a provider or a code there is no sync to report
  // on.
  if (!provider || !code || code === "complete") return null;
  // Here the notice offers a way to start the sync, where the other codes get only a status line.
  if (code === "empty") {
    return (
      <Alert severity="success">
        <p>
          {t("districtDashboard:noDataSynced")}{" "}
          <Link onClick={openRosterSync}>{t("districtDashboard:clickToStart")}</Link>
        </p>
        <p>
          View resources for getting started with roster sync <HelpLink to="cleverHelpLink">here.</HelpLink>{" "}
          Contact <SupportLink /> if you have additional questions.
        </p>
      </Alert>
    );
  }
  // The remaining codes, "error" and "disable_full_sync" among them, get one line that begins with
  // the provider's name.
  return (
    <Alert severity="info">
      <strong>{provider}</strong> {t("districtDashboard:syncStatus")}{" "}
      {code === "disable_full_sync" ? t("districtDashboard:manualSyncDisabled") : describeSync(code)}
    </Alert>
  );
});

/**
 * Only "error" has a sentence of its own. Any other code goes through inWords, so one that this
 * client has no case for still gets a text.
 */
function describeSync(code: string): string {
  if (code === "error")
    return "Sorry, an error has occurred. Kivora is investigating the problem and will resolve it shortly.";
  return inWords(code);
}

/**
 * The schools are optional on the record, so the panel can stand with an empty list. Archived
 * schools stay in it with a mark after their name, and they keep their link.
 */
const Schools = observer(function Schools({ controller }: Props) {
  const { district, districtId } = controller;
  return (
    <Panel
      title={t("districtDashboard:schools")}
      testId="districtDashboardSchoolsList"
      className={styles.schools}
    >
      <ul data-testid=":orgs-in-district-list">
        {district.schools?.objects.map(({ org_id, name, is_active }) => (
          <li key={org_id} data-testid=":org-in-district">
            <Link
              href={`#/org/${encodeURIComponent(org_id)}`}
              onClick={() => trackScreenEvent("clickedIntoOrg", SCREEN, { districtId, clickedOrgId: org_id })}
            >
              {name}
              {!is_active && ` - ${t("districtDashboard:archived")}`}
            </Link>
          </li>
        ))}
      </ul>
    </Panel>
  );
});

/**
 * Both figures share this one element, which works because React elements are immutable
 * descriptions and not mounted nodes.
 */
const waiting = <CircularProgress size={16} aria-label="Loading" />;

const Summary = observer(function Summary({ controller }: Props) {
  const { stats, districtId } = controller;
  // Each pair holds a number of days and its count. A count of 0 is a real figure and is shown;
  // undefined means that there is none, which gives a dash after an error and a spinner otherwise.
  const figures = [
    [7, stats.value?.stats.num_7d_active_students],
    [28, stats.value?.stats.num_28d_active_students],
  ] as const;
  return (
    <Panel title={t("districtDashboard:districtSummary")} testId=":admin-district-summary">
      <dl className={styles.figures}>
        {figures.map(([duration, count]) => (
          <div key={duration} style={{ display: "contents" }}>
            <dt>{t("districtDashboard:lastStudentsActive", { duration })}</dt>
            <dd>
              {count !== undefined && formatAmount(count)}
              {count === undefined && (stats.error ? "–" : waiting)}
            </dd>
          </div>
        ))}
      </dl>
      {stats.error && <TryAgain onClick={stats.load} />}
      {flagStore.isOn("enable-student-activity-report-download-v2-for-districts") && (
        <Button
          fullWidth
          variant="contained"
          testId=":start-student-activity-report-btn"
          onClick={() => {
            // The event gets the district's name from track, while the dialog is given only the id
            // as its scope.
            controller.track("clickedGetStudentActivityReport");
            openActivityReport({ scope: { districtId } });
          }}
        >
          {t("districtDashboard:getActivityReport")}
        </Button>
      )}
    </Panel>
  );
});

/**
 * DistrictScreen renders these only when accountStore.isAdmin() holds. The sync button needs a
 * provider as well, and its label names what a click will do, which is the reverse of the present
 * state.
 */
const StaffButtons = observer(function StaffButtons({ controller }: Props) {
  const { districtId, isFullSyncOff, provider, toggleFullSync, track } = controller;
  return (
    <>
      <Button
        fullWidth
        variant="contained"
        color="default"
        testId=":edit-district-btn"
        href={`#/admin/update_district/${encodeURIComponent(districtId)}`}
        onClick={() => track("clickedEditDistrict")}
      >
        {t("districtDashboard:editDistrict")}
      </Button>
      {provider && (
        <Button
          fullWidth
          variant="contained"
          color="default"
          testId=":toggle-full-sync-btn"
          onClick={() => void toggleFullSync()}
        >
          {isFullSyncOff ? t("districtDashboard:enableSync") : t("districtDashboard:disableSync")}
        </Button>
      )}
    </>
  );
});

const DistrictScreen = observer(function DistrictScreen({ controller }: Props) {
  const { district, districtId, provider, openSettings, openRosterSync, track } = controller;
  const hasSupportChat = district.show_zendesk_chat_widget;
  // The setting can turn up in a later render than the first, since the record may arrive late;
  // the dependency makes the effect run again then. The hook has to stay above the early return,
  // because React needs the same hooks in the same order at each render.
  useEffect(() => {
    if (hasSupportChat) loadSupportChat();
  }, [hasSupportChat]);
  // A name is the sign that the record is here. The other fields remain optional past this point,
  // which is why the panels below test for them.
  if (!district.name) return <WaitForRecord bring={() => districtDataService.bring(districtId)} />;
  // A missing list and an empty one both count as not connected, and that puts the New chip on the
  // integration panel.
  const isConnected = Boolean(district.lms_issuer_client_ids?.length);
  return (
    <div className={styles.screen}>
      <div className={styles.bar}>
        <IconButton
          aria-label={t("districtDashboard:editDistrictSettingsCogLabel")}
          onClick={() => {
            // This event has a screen name of its own and carries the district's id, so it does
            // not go through track, which would send SCREEN and the district's name.
            trackScreenEvent("clicked_edit_district_settings", "DistrictDashboard", { districtId });
            openSettings();
          }}
        >
          <AccountSettings />
        </IconButton>
      </div>
      <SyncStatus controller={controller} />
      <div className={styles.columns}>
        <Schools controller={controller} />
        <div className={styles.side}>
          {flagStore.isOn("enable-district-user-lookup") && (
            <Panel title={t("districtDashboard:districtSearchTitle")} testId=":admin-district-user-lookup">
              <UserLookupForm districtId={districtId} provider={provider} />
            </Panel>
          )}
          <Panel title={t("districtDashboard:adminToolsPanel.header")} testId=":admin-district-tools">
            <ul>
              <li>
                <Link onClick={openSettings}>
                  {t("districtDashboard:adminToolsPanel.bullets.districtSettings")}
                </Link>{" "}
                <Chip size="small" label={t("districtDashboard:adminToolsPanel.betaChip")} />
              </li>
              <li>
                <Link onClick={() => openArchiveOldClasses({ scope: { districtId } })}>
                  {t("districtDashboard:adminToolsPanel.bullets.bulkArchiveClasses")}
                </Link>
              </li>
            </ul>
          </Panel>
          <Summary controller={controller} />
          {district.is_lti_enabled && (
            <Panel
              title={t("districtDashboard:canvasIntegration")}
              isNew={!isConnected}
              testId=":admin-district-lti-setup"
            >
              <LtiDistrictSetupCard districtId={districtId} isConnected={isConnected} />
            </Panel>
          )}
          {district.admins && (
            <Panel title={t("districtDashboard:districtAdmins")} testId=":admin-district-administrators">
              <ul>
                {district.admins.objects.map((admin) => (
                  <li key={admin.person_id}>
                    {wholeName(admin)} ({admin.email})
                  </li>
                ))}
              </ul>
            </Panel>
          )}
          {accountStore.isAdmin() && <StaffButtons controller={controller} />}
          {provider && (
            <Button
              fullWidth
              variant="contained"
              testId=":go-to-roster-dashboard-btn"
              onClick={() => {
                // The click is recorded first, while this screen is still the one showing.
                track("clickedDistrictManageRosterSync");
                openRosterSync();
              }}
            >
              {t("districtDashboard:manageSync")}
            </Button>
          )}
        </div>
      </div>
    </div>
  );
});

/**
 * The tracking context gets the same constant that track sends with its events, so the two agree
 * on the screen's name.
 */
export default defineScreen(DistrictDashboard, withScreenTracking(SCREEN)(DistrictScreen), {
  frame: ({ district }) => placeFrame(district, "Dashboard"),
});
