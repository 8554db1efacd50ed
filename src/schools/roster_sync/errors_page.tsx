/*
 * Lists the errors of the last sync of one school or of the district, the highest severity first,
 * with a CSV download for each kind of error. Until a reply or a failure comes, a spinner stands
 * alone; then the header appears above either the table or an alert with a retry button. The
 * identifier drives the request, while `isOfDistrict` decides the breadcrumb, the download's query
 * and whether the footer with the re-sync shows. The columns are built outside the component and
 * reach the download through a callback.
 */
import { observer } from "mobx-react-lite";
import { errorWords } from "../../console/alerts/or_tell";
import { TryAgain } from "../../console/elements/try_again";
import { get } from "../../core/api/request";
import { buildSettings } from "../../core/build_settings";
import type { RosterSyncError, SyncErrorsReply } from "../../core/records/roster_sync";
import { useLoaded } from "../../core/store/use_loaded";
import { Button } from "../../design/core/button";
import { CircularProgress } from "../../design/core/circular_progress";
import { IconButton } from "../../design/core/icon_button";
import { Link } from "../../design/core/link";
import { ask } from "../../design/dialogs/ask";
import { Download } from "../../design/icons/download";
import { serviceText } from "../../design/text/service_text";
import { dayjs, formatAmount, t } from "../../strings";
import { Breadcrumb } from "./breadcrumb";
import { openErrorsCsv, runSchoolSync } from "./operations";
import type { RosterSync } from "./roster_sync";
import styles from "./roster_sync.module.css";
import { RosterSyncTable, type SyncColumn } from "./sync_table";

interface SyncErrorsPageProps {
  sync: RosterSync;
  /** Of a school, or of the district itself. */
  identifier: string;
  /**
   * Has to agree with `identifier`: when true, the download leaves the identifier out of its
   * query, and the button that would look it up among the schools isn't drawn.
   */
  isOfDistrict: boolean;
}

/** What a sync could not take over, and how to mend it. */
export const SyncErrorsPage = observer(function SyncErrorsPage({
  sync,
  identifier,
  isOfDistrict,
}: SyncErrorsPageProps) {
  // The request closes over `identifier`. The screen uses that identifier as the page's key, so
  // another school mounts a new page and doesn't inherit this one's reply.
  const { value, error, load } = useLoaded(() =>
    get<SyncErrorsReply>("/api/district/get_roster_sync_errors", { identifier }),
  );
  // Stays empty after a failed request, since the name comes with the reply; the header is drawn
  // even then.
  const name = value?.entity.name ?? "";
  // Past this line there is a value or an error, which is what lets the table below read `value!`
  // in the branch without an error.
  if (!value && !error) return <CircularProgress size={50} className={styles.waiting} aria-label="Loading" />;

  // The school is looked up in the shared list because `runSchoolSync` changes the object it gets,
  // and the dashboard draws those same objects. An identifier that isn't in the list leads to the
  // dashboard without starting a sync.
  const resync = async () => {
    const ok = t("rosterSyncDashboard:syncSchool");
    const message = t("rosterSyncDashboard:confirmSyncSchoolNow", { entityName: name });
    if (!(await ask({ title: `${ok}?`, message, ok, isWide: true }))) return;
    sync.openDashboard();
    const school = sync.schools.find(({ org_id }) => org_id === identifier);
    if (school) await runSchoolSync(sync, school);
  };

  // For a school the query holds `org_id`, for the district `district_level_only` in its place;
  // the kind of error narrows either one.
  const downloadCsv = (roster_error_type: string) =>
    openErrorsCsv({
      district_id: sync.districtId,
      ...(isOfDistrict ? { district_level_only: true } : { org_id: identifier }),
      roster_error_type,
    });

  // The rows are sorted on a copy, so severities 1, 3, 2 show as 3, 2, 1 while the loaded reply
  // keeps its order. Each kind of error must occur in one row only, since the kind is also the
  // row's id.
  return (
    <>
      <Breadcrumb sync={sync} page={isOfDistrict ? t("rosterSyncDashboard:districtLevelErrors") : name} />
      <header className={styles.errorsHeader}>
        <h1>{t("rosterSyncDashboard:errorDescriptionHeader", { name })}</h1>
        {value && (
          <p>
            {value.sync_errors.length
              ? t("rosterSyncDashboard:fixErrorsAndRerunSync")
              : "The last sync found no errors in your data."}
          </p>
        )}
      </header>
      {error ? (
        <div role="alert" className={styles.failure}>
          {errorWords(error).error_message || t("rosterSyncDashboard:oops")}
          <TryAgain onClick={load} />
        </div>
      ) : (
        <RosterSyncTable
          columns={columnsOf(downloadCsv)}
          rows={value!.sync_errors.toSorted((one, other) => other.severity - one.severity)}
          idOf={({ roster_error_type }) => roster_error_type}
        />
      )}
      {!isOfDistrict && (
        <footer className={styles.footer}>
          <Button variant="contained" testId=":re-sync-all-schools-button" onClick={() => void resync()}>
            {t("rosterSyncDashboard:rerunSync")}
          </Button>
          <Link href={buildSettings.supportRequestUrl} target="_blank">
            {t("rosterSyncDashboard:getSupportHelp")}
          </Link>
        </footer>
      )}
    </>
  );
});

function columnsOf(downloadCsv: (kind: string) => void): SyncColumn<RosterSyncError>[] {
  return [
    {
      id: "sync_error",
      name: t("rosterSyncDashboard:error"),
      minWidth: 150,
      testId: ":sync-error",
      // An empty message falls back too, not just a missing one.
      draw: ({ error_message }) => error_message || "Unknown Error",
    },
    {
      id: "count",
      name: t("rosterSyncDashboard:count"),
      align: "right",
      minWidth: 50,
      testId: ":instances-affected-count",
      draw: ({ roster_instances_affected_count: count }) => formatAmount(count),
    },
    {
      id: "impact",
      name: t("rosterSyncDashboard:impact"),
      minWidth: 180,
      testId: ":roster-sync-error-impact",
      draw: ({ impact }) => impact,
    },
    {
      id: "resolution",
      name: t("rosterSyncDashboard:resolution"),
      minWidth: 290,
      testId: ":roster-sync-error-resolution",
      draw: ({ resolution }) => serviceText(resolution),
    },
    {
      id: "error_date",
      name: t("rosterSyncDashboard:date"),
      minWidth: 140,
      testId: ":roster-sync-error-date",
      // The localized date stands above the localized time, to keep the column narrow.
      draw: ({ error_create_date }) => (
        <>
          {dayjs(error_create_date).format("ll")}
          <br />
          {dayjs(error_create_date).format("LT")}
        </>
      ),
    },
    {
      id: "error_data",
      name: t("rosterSyncDashboard:errorData"),
      align: "right",
      minWidth: 50,
      draw: ({ roster_error_type }) => (
        <IconButton
          aria-label="download-csv"
          testId=":roster-sync-error-data-download-btn"
          onClick={() => downloadCsv(roster_error_type)}
        >
          <Download size={36} />
        </IconButton>
      ),
    },
  ];
}
