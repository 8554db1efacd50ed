/*
 * Handles the requests by which a district's administrators start, pause and inspect roster syncs,
 * for one school or the whole district. Each handler settles the rights first, then looks at the
 * stored state, and only then starts a run or changes something. The status in a roster_sync row
 * is what they share: while it says in_progress, new runs and a change of the school's pause are
 * refused. The district's own pause lives in its settings instead, so it is written there and read
 * back through districtInfo.
 */
import type { SyncErrorsReply } from "../../../src/core/records/roster_sync";
import { districtInfo } from "../present_district";
import { csvLine } from "../../files/csv";
import type { ApiRequest } from "../../http/api";
import { gone, refused } from "../../http/errors";
import { allow, type PersonSession } from "../../rights";
import { administeredDistrict } from "../../people/administered_district";
import { changeDistrictSettings } from "../../people/district_settings";
import { orgRow, personRow } from "../../people/rows";
import { administersDistrict, isStaff } from "../../people/rights";
import { errorTable, syncErrors } from "./errors";
import { startDistrictRun, startSchoolRun, type SyncRow } from "./runs";

type Request = ApiRequest<PersonSession>;

const BUSY = "A sync is running";

/** The school's row, for who administers the district whose roster fills it. */
function syncedSchool({ db, session }: Request, orgId: string): SyncRow {
  // An unknown school and one without a district end alike: district_id is empty, the && stops
  // before administersDistrict is asked, and allow gets false. That is also why the non-null
  // assertion holds.
  const district_id = orgRow(db, orgId)?.district_id;
  allow(Boolean(district_id) && administersDistrict(db, session.personId, district_id!));
  // Both ids have to match, so a row that still belongs to another district than the school's
  // present one counts as not set up.
  const row = db.get<SyncRow>(
    "SELECT * FROM roster_sync WHERE scope_id = @orgId AND district_id = @district_id",
    { orgId, district_id },
  );
  if (!row) throw refused("This school isn't set up", "Please share it with Kivora first.");
  return row;
}

/**
 * Asks for the status alone, so that a caller who has taken the row apart can pass just that.
 */
function refuseWhileRunning({ status }: Pick<SyncRow, "status">): void {
  if (status === "in_progress") throw refused(BUSY, "Please wait until it has ended.");
}

function isFullSyncOff(request: Request): boolean {
  return districtInfo(request).clever_sync_status_code === "disable_full_sync";
}

function refuseFullSync(): never {
  throw refused("Manual sync is disabled for this district", "You can run a nightly sync.");
}

export function syncSchool(request: Request): void {
  const { service, db, parameters, session } = request;
  administeredDistrict(request);
  const school = syncedSchool(request, parameters.text("org_id"));
  const bypassesHolds = parameters.flag("bypass_holds");
  // Without the flag this is true for everybody who has come this far. With it, staff alone may go
  // on.
  allow(!bypassesHolds || isStaff(db, session.personId));
  refuseWhileRunning(school);
  // Where something has gone wrong, or nothing comes by itself, a large sync is the way out.
  const isPaused = school.is_paused || districtInfo(request).clever_sync_paused;
  // All three conditions are needed to refuse. With full syncs off, a connected school that isn't
  // paused is turned away, while one whose status is error or on_hold, or which is paused, may
  // still start.
  if (school.status === "connected" && !isPaused && isFullSyncOff(request)) refuseFullSync();
  startSchoolRun(service, school.scope_id, { isFull: true, bypassesHolds, personId: session.personId });
}

export function syncSchoolChanges(request: Request): void {
  const { service, parameters, session } = request;
  administeredDistrict(request);
  const school = syncedSchool(request, parameters.text("org_id"));
  refuseWhileRunning(school);
  // Only the small sync stops here for a hold. A full one passes syncSchool with the same status.
  if (school.status === "on_hold") {
    throw refused("This school is on hold", "Please look at its errors first.");
  }
  startSchoolRun(service, school.scope_id, { isFull: false, personId: session.personId });
}

export function syncAllSchools(request: Request) {
  const { service, db, parameters, session } = request;
  const districtId = administeredDistrict(request);
  // Anything but this exact word starts a run for changes only.
  const isFull = parameters.text("sync_type") === "full_sync";
  // The district has a row of its own, whose scope_id is the district's id.
  const district = db.get<SyncRow>("SELECT * FROM roster_sync WHERE scope_id = @districtId", { districtId });
  if (!district) throw refused("This district shares no roster with Kivora.");
  refuseWhileRunning(district);
  if (isFull && isFullSyncOff(request)) refuseFullSync();
  startDistrictRun(service, districtId, { isFull, personId: session.personId });
  return { district: districtInfo(request) };
}

export function toggleDistrictPause(request: Request) {
  const districtId = administeredDistrict(request);
  // Without the parameter the pause flips. An explicit false is kept, since ?? gives way only to
  // null and undefined, so sending the same value twice has the same result.
  const isPaused = request.parameters.optionalFlag("is_paused") ?? !districtInfo(request).clever_sync_paused;
  changeDistrictSettings(request.db, districtId, { clever_sync_paused: isPaused });
  // Read again after the change, so that the reply shows the new state.
  return { district: districtInfo(request) };
}

/** A school whose last sync has failed rests first, and goes on as if nothing had been. */
export function toggleSchoolPause(request: Request): void {
  const { db, parameters } = request;
  const { scope_id, status, is_paused } = syncedSchool(request, parameters.text("org_id"));
  refuseWhileRunning({ status });
  // Without the parameter, a failed school is paused whatever is_paused says, and a connected one
  // flips: 1 becomes false, 0 becomes true. A value that was sent wins over both.
  const isPaused = parameters.optionalFlag("is_paused") ?? (status === "error" || !is_paused);
  // An error is cleared whichever way the pause goes. Other states, such as on_hold, stay.
  db.run(
    `UPDATE roster_sync SET is_paused = @isPaused, status = iif(status = 'error', 'connected', status)
     WHERE scope_id = @scope_id`,
    { scope_id, isPaused },
  );
}

export function syncLog(request: Request): { log_file: string } {
  const { db, parameters, session } = request;
  // Comes on top of the check in syncedSchool, so both have to be passed.
  allow(isStaff(db, session.personId));
  const { log } = syncedSchool(request, parameters.text("org_id"));
  if (!log) throw gone("This school has no log yet");
  return { log_file: log };
}

/** By the id of a school or of the district itself. */
export function listErrors(request: Request): SyncErrorsReply {
  const { service, db, parameters, session } = request;
  const scopeId = parameters.text("identifier");
  // A district answers with its own id as district_id, so one check of rights below fits schools
  // and districts alike. An unknown id gives no row and is refused there, before entity is used
  // for the reply.
  const entity = db.get<{ name: string; district_id: string | null }>(
    `SELECT name, district_id FROM org WHERE org_id = @scopeId
     UNION ALL SELECT name, district_id FROM district WHERE district_id = @scopeId`,
    { scopeId },
  );
  allow(Boolean(entity?.district_id) && administersDistrict(db, session.personId, entity!.district_id!));
  return { sync_errors: syncErrors(service, scopeId), entity: { name: entity!.name } };
}

const DOWNLOAD = "/api/district/download_error_csv";

/** All errors of the district, or those that the address names. */
export function downloadErrors(request: Request): Response {
  const { service, parameters } = request;
  const districtId = administeredDistrict(request);
  // The flag wins over org_id. With neither, scopeId is undefined and the table covers the whole
  // district.
  const scopeId = parameters.flag("district_level_only") ? districtId : parameters.optionalText("org_id");
  const lines = errorTable(service, {
    districtId,
    scopeId,
    kind: parameters.optionalText("roster_error_type"),
  });
  // The byte order mark lets spreadsheet programs recognise UTF-8. The lines are joined with
  // nothing in between, so csvLine has to bring the line break.
  return new Response(`\uFEFF${lines.map(csvLine).join("")}`, {
    headers: {
      "content-type": "text/csv; charset=utf-8",
      "content-disposition": 'attachment; filename="Kivora_Roster_Sync_Errors.csv"',
    },
  });
}

/** The link opens for those alone who administer the district. */
export function mailAllErrors(request: Request): void {
  const { service, db, session } = request;
  const districtId = administeredDistrict(request);
  const { email } = personRow(db, session.personId)!;
  if (!email) throw refused("Your account has no email address.");
  // The mail carries a link and not the table itself. It names only the district, without a school
  // or a kind of error, and so asks for everything.
  service.outbox.send({
    to: email,
    subject: "The errors of your roster sync",
    text: "The table of all errors in your district's roster is ready.",
    link: `${service.pageOrigin}${DOWNLOAD}?${new URLSearchParams({ district_id: districtId })}`,
  });
}
