/*
 * Shows staff which roster syncs are running or have failed, and lets them reset one, sync whole
 * districts anew or release an update that is on hold. All of it works on roster_sync, where a row
 * stands for a district or a school and scope_id holds the id of either. The functions that write
 * look their rows up first and throw if these don't fit, then leave the run itself to resetRun,
 * startDistrictRun or startSchoolRun and note the deed. resetSync ends by reading the lists
 * afresh, so its answer shows the state after the reset.
 */
import type { SyncLists, SyncingDistrict, SyncingSchool } from "../../../src/core/records/support_tools";
import { DAY } from "../../days";
import { gone, overtaken, refused } from "../../http/errors";
import { resetRun, startDistrictRun, startSchoolRun, type SyncRow } from "../../schools/roster_sync/runs";
import type { Service } from "../../service";
import { noteDeed } from "../../core/deeds";
import type { StaffRequest } from "../rights";
import { typedList } from "./typed_list";

/**
 * A failed sync counts as busy too, so it stays in the lists until it is reset. Those with the
 * status connected or on_hold don't show up.
 */
const IS_BUSY = "status IN ('in_progress', 'error')";

type Syncing = Pick<SyncRow, "scope_id" | "step" | "run_start"> & { name: string };

export function syncingDistricts({ db }: Pick<Service, "db">): SyncingDistrict[] {
  // The join picks the kind of row: a scope_id that is a school's finds no district and drops out.
  // syncingSchools does the reverse with org.
  const rows = db.all<Syncing>(
    `SELECT scope_id, name, step, run_start FROM roster_sync JOIN district ON district.district_id = scope_id
     WHERE ${IS_BUSY} ORDER BY run_start`,
  );
  return rows.map(({ scope_id, name, step, run_start }) => ({
    name,
    district_id: scope_id,
    clever_sync_status_code: step,
    clever_sync_status_timestamp: Math.floor(run_start),
  }));
}

export function syncingSchools({ db }: Pick<Service, "db">): SyncingSchool[] {
  const rows = db.all<Syncing>(
    `SELECT scope_id, name, step, run_start FROM roster_sync JOIN org ON org_id = scope_id
     WHERE ${IS_BUSY} ORDER BY run_start`,
  );
  return rows.map(({ scope_id, name, step, run_start }) => ({
    name,
    org_id: scope_id,
    rostering_sync_status_code: step,
    rostering_sync_status_timestamp: Math.floor(run_start),
  }));
}

/** Of a school or of a district itself. Whatever hasn't failed gets a day to end by itself. */
export function resetSync(request: StaffRequest): SyncLists {
  const { service, db, parameters } = request;
  const row = db.get<SyncRow>("SELECT * FROM roster_sync WHERE scope_id = @id", {
    id: parameters.text("object_id").trim(),
  });
  if (!row) throw gone("No district or school with this id shares a roster.");
  const { scope_id, district_id, status, run_start } = row;
  if (status === "connected") throw overtaken("No sync runs here.");
  // The day counts from run_start: a sync begun 23 hours ago is refused, one begun 25 hours ago is
  // reset. One in error passes at any age.
  if (status !== "error" && run_start > service.now() - DAY) {
    throw overtaken("This sync began less than a day ago.", "It may still end by itself.");
  }
  resetRun(service, row);
  // The status was read before resetRun, so the deed keeps what the sync was in and not what the
  // reset made of it.
  noteDeed(request, scope_id, `roster sync reset that was ${status}`);
  // The row of a district itself carries the same id in both columns; a school's row has its own
  // id as scope_id.
  const isDistrict = scope_id === district_id;
  // The page of the district follows its schools by itself.
  const isWanted = parameters.optionalFlag("reload_data") ?? true;
  return {
    districts: isWanted && isDistrict ? syncingDistricts(service) : null,
    orgs: isWanted && !isDistrict ? syncingSchools(service) : null,
  };
}

/** All of the districts or none. A mail to whoever asked tells when each is through. */
export function resyncDistricts(request: StaffRequest): void {
  const { service, db, parameters, session } = request;
  const ids = typedList(parameters, "district_ids");
  if (!ids.length) throw refused("Please name the districts.");
  const rowsOf = (district_id: string) =>
    db.all<SyncRow>("SELECT * FROM roster_sync WHERE district_id = @district_id", { district_id });
  // Every id is looked up before anything is written, so one unknown district stops the whole
  // request.
  const unknown = ids.filter((id) => !rowsOf(id).length);
  if (unknown.length) {
    throw gone("Nothing was started.", `These districts share no roster: ${unknown.join(", ")}`);
  }
  db.transaction(() => {
    for (const id of ids) {
      // These are the district's own row and those of its schools. All are reset before the new
      // run starts.
      for (const row of rowsOf(id)) resetRun(service, row);
      startDistrictRun(service, id, { isFull: true, personId: session.personId });
      noteDeed(request, id, "roster reset and synced anew");
    }
  });
}

/** An update that was held back, as it would change too much, is let through once the district has confirmed it. */
export function allowUpdate(request: StaffRequest): { info: string } {
  const { service, db, parameters, session } = request;
  // The event has to belong to this district and its school has to be on hold still, so a second
  // request finds nothing once the status has changed.
  const held = db.get<{ org_id: string; name: string }>(
    `SELECT org_id, name FROM roster_sync JOIN roster_sync_error USING (scope_id) JOIN org ON org_id = scope_id
     WHERE roster_sync.district_id = @districtId AND record_id = @eventId AND status = 'on_hold'`,
    { districtId: parameters.text("district_id").trim(), eventId: parameters.text("failed_event_id").trim() },
  );
  if (!held) throw gone("No update of this district is held back by this event.");
  const { org_id, name } = held;
  startSchoolRun(service, org_id, { isFull: true, bypassesHolds: true, personId: session.personId });
  noteDeed(request, org_id, "roster update let through that was held back");
  return { info: `The update of ${name} goes through now. You will receive an email once it is complete.` };
}
