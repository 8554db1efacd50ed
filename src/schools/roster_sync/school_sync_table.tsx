/*
 * Draws the district and its schools as rows of one table, with counts, sync status, errors and a
 * menu of actions. The columns are built anew on each render from the shared `RosterSync`, and
 * their draw functions tell a school from the district by whether the row has an `org_id`. The
 * status cell observes its school by itself and takes the wording of a running sync from `stepOf`.
 */
import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import {
  rosterSyncStepLabels,
  syncStatusLabels,
  type SyncCounts,
  type SyncedDistrict,
  type SyncedSchool,
  type SyncStatus,
} from "../../core/records/roster_sync";
import { Button } from "../../design/core/button";
import { Link } from "../../design/core/link";
import { CheckCircle } from "../../design/icons/check_circle";
import { ErrorFilled } from "../../design/icons/error_filled";
import { Pause } from "../../design/icons/pause";
import { Refresh } from "../../design/icons/refresh";
import { dayjs, formatAmount, t } from "../../strings";
import type { RosterSync } from "./roster_sync";
import styles from "./roster_sync.module.css";
import { SyncActionsMenu } from "./sync_actions_menu";
import { RosterSyncTable, type SyncColumn } from "./sync_table";

type Row = SyncedDistrict | SyncedSchool;

/** The district, and below it its schools. */
export const SchoolSyncTable = observer(function SchoolSyncTable({ sync }: { sync: RosterSync }) {
  // The screen shows the dashboard only once a step is known, and the poll that sets the step
  // needs a loaded district.
  const district = sync.district!;
  const count = (
    id: "classes" | "teachers" | "students" | "families",
    key: keyof SyncCounts,
  ): SyncColumn<Row> => ({
    id,
    align: "center",
    minWidth: 50,
    testId: `:${id}-count`,
    name: id === "families" ? t("common:families") : t(`rosterSyncDashboard:${id}`),
    // Before the counts have come the value is `undefined` and the cell stays empty; a zero is
    // passed on as it is, and React draws it as 0.
    draw: (row) => row[key] && formatAmount(row[key]),
  });
  const columns: SyncColumn<Row>[] = [
    {
      id: "name",
      name: t("rosterSyncDashboard:name"),
      minWidth: 120,
      testId: ":school-name",
      draw: (row) => (
        <Link href={addressOf(row)} className={row.sync_status === "on_hold" ? styles.held : styles.name}>
          {row.name}
        </Link>
      ),
    },
    count("classes", "class_count"),
    count("teachers", "teacher_count"),
    count("students", "student_count"),
    ...(sync.hasFamilies ? [count("families", "family_count")] : []),
    {
      id: "sync_status",
      name: t("rosterSyncDashboard:syncStatus"),
      minWidth: 200,
      testId: ":sync-status",
      // The district has no status of its own in this column and gets a dash.
      draw: (row) => ("org_id" in row ? <StatusCell school={row} lastSync={sync.lastSync} /> : "-"),
    },
    {
      id: "errors",
      name: t("rosterSyncDashboard:errors"),
      align: "center",
      minWidth: 50,
      testId: ":errors-count",
      draw: (row) => formatAmount(row.error_count),
    },
    {
      id: "view_errors",
      name: "",
      align: "center",
      minWidth: 120,
      // False draws nothing, so rows without errors to view have an empty cell.
      draw: (row) =>
        hasErrorsToView(row) && (
          <Button
            fullWidth
            variant="contained"
            color="default"
            size="small"
            testId=":view-errors-button"
            aria-label={`${t("rosterSyncDashboard:viewErrors")}: ${row.name}`}
            onClick={() => sync.openErrors(row)}
          >
            {t("rosterSyncDashboard:viewErrors")}
          </Button>
        ),
    },
    {
      id: "actions",
      name: <SyncActionsMenu sync={sync} entity={district} />,
      align: "center",
      minWidth: 64,
      // The district's menu stands in the column's header, so its row has none.
      draw: (row) => "org_id" in row && <SyncActionsMenu sync={sync} entity={row} />,
    },
  ];
  // The district is put in front after the schools are sorted, so it stays on top whatever its
  // name.
  return <RosterSyncTable columns={columns} rows={[district, ...sync.schools]} idOf={idOf} />;
});

/**
 * Serves as the row's id and as part of its address, so it must tell districts and schools apart
 * by the field they carry.
 */
const idOf = (row: Row) => ("org_id" in row ? row.org_id : row.district_id);
const addressOf = (row: Row) => `#/${row.type}/${encodeURIComponent(idOf(row))}`;

/**
 * A school on hold has the button even with an error count of 0. One in progress with 5 errors has
 * none, as those belong to an earlier run, while a connected one with 2 errors has it.
 */
function hasErrorsToView({ sync_status, error_count }: Row): boolean {
  return sync_status === "on_hold" || (error_count > 0 && sync_status !== "in_progress");
}

/**
 * The `Record` type makes the compiler ask for an entry when a status is added; `null` leaves the
 * picture's place empty.
 */
const syncStatusIcons: Record<SyncStatus, ReactNode> = {
  connected: <CheckCircle size={22} color="var(--success)" />,
  in_progress: <Refresh size={22} color="var(--primary)" />,
  paused: <Pause size={22} color="var(--textSecondary)" />,
  on_hold: <ErrorFilled size={22} color="var(--alert)" />,
  error: <ErrorFilled size={22} color="var(--alert)" />,
  not_connected: null,
};

const StatusCell = observer(function StatusCell({
  school,
  lastSync,
}: {
  school: SyncedSchool;
  lastSync?: number;
}) {
  const { sync_status, last_successful_sync: last } = school;
  // Null means that no sync has succeeded yet; other values are Unix seconds and shown relative to
  // now.
  const lastSuccessfulSync = last === null ? t("rosterSyncDashboard:never") : dayjs.unix(last).fromNow();
  return (
    <div className={styles.status}>
      <span className={styles.picture}>{syncStatusIcons[sync_status]}</span>
      <div>
        {syncStatusLabels[sync_status]}
        <small>
          {sync_status === "in_progress"
            ? stepOf(school, lastSync)
            : t("rosterSyncDashboard:lastDataChange", { lastSuccessfulSync })}
        </small>
      </div>
    </div>
  );
});

/** A school that waits for its turn still has the step with which its last run ended. */
export function stepOf(
  { rostering_sync_status: step, last_successful_sync }: SyncedSchool,
  lastSync?: number,
): string | undefined {
  // Only a step that ends a run can be left over from an earlier one; any other step is shown as
  // it is.
  const hasEnded = step === "complete" || step === "error";
  // Both times must be in the same unit. With `lastSync` 1000, a completed school last synced at
  // 900 is still waiting and shows as "pending", while one at 1200 keeps "complete". A school that
  // never succeeded counts as 0 and so waits; without a `lastSync` nothing is taken as waiting.
  const isWaiting = hasEnded && lastSync !== undefined && (last_successful_sync ?? 0) <= lastSync;
  return rosterSyncStepLabels[isWaiting ? "pending" : step];
}
