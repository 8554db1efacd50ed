/*
 * Carries out what administrators start for a district or a school: syncs, pauses, resets and
 * downloads of errors and logs. Changes of state go through `sync.act`, which posts the request
 * and runs the callback only once a reply has come, then keeps the summary and polls. The
 * callbacks change the shared school objects in place, so the table shows the expected state
 * before the service reports it. Where a question comes first, declining it ends the function
 * before any request.
 */
import { orTell } from "../../console/alerts/or_tell";
import { encodeQuery } from "../../core/api/encoding";
import { get, getOnce } from "../../core/api/request";
import type { SyncedSchool, SyncType } from "../../core/records/roster_sync";
import { saveFile, saveFileFrom } from "../../core/utils/save_file";
import { secondsEastOfUtc } from "../../core/utils/time_zone";
import { ask, flash } from "../../design/dialogs/ask";
import { t } from "../../strings";
import type { RosterSync } from "./roster_sync";
import styles from "./roster_sync.module.css";

/** Each sync has its event, and what it asks first. */

function flashNote(title: string, note: string, milliseconds: number): void {
  void flash(
    <>
      {title}
      <small className={styles.note}>{note}</small>
    </>,
    milliseconds,
  );
}

/**
 * Called from the callbacks of `act`, so the note appears only after the service has accepted the
 * sync.
 */
function showSyncConfirmation(isForAllSchools = false): void {
  const started = t("rosterSyncDashboard:syncStarted");
  const title = isForAllSchools ? `${started} ${t("rosterSyncDashboard:forAllSchools")}!` : `${started}!`;
  flashNote(title, t("rosterSyncDashboard:receiveEmail"), 2000);
}

/**
 * Both states are set because a school in progress shows its step: without "pending", the step of
 * the previous run would stand there until the next poll.
 */
function setInProgress(schools: SyncedSchool[]): void {
  for (const school of schools) {
    Object.assign(school, { sync_status: "in_progress", rostering_sync_status: "pending" });
  }
}

/* The whole district */

export async function toggleDistrictNightlySync(sync: RosterSync): Promise<void> {
  // Sends the state that is wanted: while nightly syncs are on, `is_paused` is true. The value is
  // read before the request, as the reply may change it.
  const params = { district_id: sync.districtId, is_paused: sync.isNightlySyncOn };
  await sync.act("/api/district/toggle_sync_pause_state", params, () => {
    // `act` stores the district from the reply before it calls this, so `isNightlySyncOn` already
    // tells the new state here. On resuming, a school that was paused on its own stays paused; on
    // pausing, only connected schools change, so one on hold or in progress keeps its status.
    for (const school of sync.schools) {
      if (sync.isNightlySyncOn) {
        if (school.sync_status === "paused" && !school.is_school_roster_sync_paused)
          school.sync_status = "connected";
      } else if (school.sync_status === "connected") school.sync_status = "paused";
    }
  });
}

export async function startSyncAllSchools(sync: RosterSync): Promise<void> {
  const ok = t("rosterSyncDashboard:syncAllSchools");
  const message = {
    i18nKey: "rosterSyncDashboard:allSchoolsSyncMessage",
    values: { syncType: sync.provider },
    components: { 1: <strong /> },
  } as const;
  if (!(await ask({ title: `${ok}?`, message, ok, isWide: true }))) return;
  // Runs up to its first `await` at once, so the request is under way before the event is tracked.
  // Awaiting it last lets the caller wait for the outcome.
  const started = syncAllSchools(sync, "full_sync");
  sync.track("clickedSyncAllSchoolsRosterSync");
  await started;
}

export async function startDeltaSyncAllSchools(sync: RosterSync): Promise<void> {
  const isSure = await ask({
    title: t("rosterSyncDashboard:runNightlySyncOnAllSchools"),
    message: `Are you sure you want to sync all your changes in your ${sync.provider} data since your last sync?`,
    ok: t("rosterSyncDashboard:syncAllSchools"),
    isWide: true,
  });
  if (!isSure) return;
  sync.track("clickedRunDistrictDeltaSyncRosterSync");
  await syncAllSchools(sync, "delta_sync");
}

/** Paused schools sync along; those on hold wait for somebody's look. */
async function syncAllSchools(sync: RosterSync, sync_type: SyncType): Promise<void> {
  const params = { district_id: sync.districtId, _tz_offset: secondsEastOfUtc(), sync_type };
  // Schools already in progress are left out, or their current step would fall back to "pending".
  // Of four schools that are connected, paused, in error and on hold, the first three turn to
  // "in_progress".
  await sync.act("/api/district/sync_all_schools", params, () => {
    showSyncConfirmation(true);
    setInProgress(
      sync.schools.filter(
        ({ sync_status }) => !["not_connected", "on_hold", "in_progress"].includes(sync_status),
      ),
    );
  });
}

export async function downloadAllSchoolsErrors(sync: RosterSync): Promise<void> {
  sync.track("clickedDownloadAllErrorsCSVRosterSync");
  const params = { district_id: sync.districtId };
  // The reply serves only as a sign of success: no file is saved here, and without a reply the
  // note doesn't appear. Going through `sync.orTell` also marks the dashboard as busy meanwhile.
  if (!(await sync.orTell(getOnce("/api/district/download_all_schools_error_csv", params)))) return;
  flashNote(t("rosterSyncDashboard:downloadStarted"), t("rosterSyncDashboard:receiveDownloadEmail"), 3000);
}

/* One school */

export async function startSingleSchoolSync(sync: RosterSync, school: SyncedSchool): Promise<void> {
  const ok = t("rosterSyncDashboard:syncSchool");
  const message = {
    i18nKey: "rosterSyncDashboard:singleSchoolSyncMessage",
    values: { schoolName: school.name, syncType: sync.provider },
    components: { 1: <strong /> },
  } as const;
  if (!(await ask({ title: `${ok}?`, message, ok, isWide: true }))) return;
  sync.track("clickedManualSchoolSyncRosterSync", { org_id: school.org_id });
  await runSchoolSync(sync, school);
}

export async function bypassHoldsSync(sync: RosterSync, school: SyncedSchool): Promise<void> {
  const isSure = await ask({
    title: t("rosterSyncDashboard:bypassHolds"),
    message: t("rosterSyncDashboard:confirmBypassHolds"),
    ok: t("rosterSyncDashboard:syncAndBypass"),
    tone: "DANGER",
  });
  if (!isSure) return;
  sync.track("clickedRunSyncAndBypassHoldsSchoolRosterSync", { org_id: school.org_id });
  await runSchoolSync(sync, school, true);
}

/**
 * Neither asks nor tracks, so callers must have confirmed the sync beforehand. The school has to
 * be one of the objects in `sync.schools`, since a copy would be changed without the table
 * noticing.
 */
export async function runSchoolSync(
  sync: RosterSync,
  school: SyncedSchool,
  bypass_holds = false,
): Promise<void> {
  const { roster_id, org_id } = school;
  const params = {
    district_id: sync.districtId,
    roster_id,
    org_id,
    _tz_offset: secondsEastOfUtc(),
    bypass_holds,
  };
  await sync.act("/api/district/sync_school", params, () => {
    showSyncConfirmation();
    setInProgress([school]);
  });
}

export async function startDeltaSchoolSync(sync: RosterSync, school: SyncedSchool): Promise<void> {
  const isSure = await ask({
    title: t("rosterSyncDashboard:runNightlySyncOnSchool"),
    message: t("rosterSyncDashboard:confirmNightlySync", { syncType: sync.provider }),
    ok: t("rosterSyncDashboard:syncSchool"),
    isWide: true,
  });
  if (!isSure) return;
  const { org_id } = school;
  sync.track("clickedDeltaSchoolSyncRosterSync", { org_id });
  await sync.act("/api/district/delta_sync_school", { district_id: sync.districtId, org_id }, () => {
    showSyncConfirmation();
    setInProgress([school]);
  });
}

export async function togglePauseSyncOnSchool(sync: RosterSync, school: SyncedSchool): Promise<void> {
  const { org_id } = school;
  sync.track("clickedPauseOrResumeSchoolRosterSync", { org_id });
  // The wanted state, fixed before the request so that a poll in between can't turn it round. A
  // connected school gives true and becomes paused; a paused one gives false and becomes
  // connected.
  const isPaused = school.sync_status !== "paused";
  await sync.act("/api/org/toggle_sync_paused_state", { org_id, is_paused: isPaused }, () => {
    school.sync_status = isPaused ? "paused" : "connected";
    // Marks the pause as the school's own, which keeps it paused when the district's nightly syncs
    // resume.
    school.is_school_roster_sync_paused = isPaused;
  });
}

export async function resetOrgSyncStatus(sync: RosterSync, school: SyncedSchool): Promise<void> {
  const params = { object_id: school.org_id, reload_data: false };
  // Overwrites both states whatever they were, "in_progress" included; the poll that `act` starts
  // then brings the service's view.
  await sync.act("/api/admin/tool/reset_roster_sync_status", params, () => {
    Object.assign(school, { sync_status: "connected", rostering_sync_status: "complete" });
  });
}

export function downloadErrorsCsv(sync: RosterSync, { org_id }: SyncedSchool): void {
  sync.track("clickedDownloadErrorsCSVSchoolRosterSync", { org_id });
  openErrorsCsv({ district_id: sync.districtId, org_id });
}

export function openErrorsCsv(params: {
  district_id: string;
  org_id?: string;
  district_level_only?: true;
  roster_error_type?: string;
}): void {
  // The parameters travel in the address because that is all `saveFileFrom` receives.
  saveFileFrom(`/api/district/download_error_csv?${encodeQuery(params)}`);
}

export async function downloadSyncLogFile(sync: RosterSync, { org_id, name }: SyncedSchool): Promise<void> {
  sync.track("clickedMostRecentLogFileRosterSync", { org_id });
  // Uses the plain `orTell`, not that of `sync`, so fetching a log doesn't mark the dashboard as
  // busy.
  const reply = await orTell(get<{ log_file: string }>("/api/org/get_roster_sync_log_file", { org_id }));
  if (reply) saveFile(`${name} sync.log`, reply.log_file);
}
