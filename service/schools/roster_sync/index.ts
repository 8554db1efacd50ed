/*
 * Hooks the roster sync into the service through one object: its tables, its routes, a clock and
 * its demo data. A request that starts a sync doesn't carry it out: the run goes on step by step
 * as the clock follows it.
 */
import { person } from "../../rights";
import type { Subsystem } from "../../subsystem";
import {
  downloadErrors,
  listErrors,
  mailAllErrors,
  syncAllSchools,
  syncLog,
  syncSchool,
  syncSchoolChanges,
  toggleDistrictPause,
  toggleSchoolPause,
} from "./actions";
import { makeDemoSync } from "./demo";
import { startClock } from "./runs";
import { syncDashboard, syncStatuses } from "./summary";

/** Fills a district's schools from the roster that it shares. */
export const rosterSync: Subsystem = {
  schema: new URL("schema.sql", import.meta.url),

  // All routes name the same right, person, though the tests expect different callers to be let
  // in. The finer check by district or school isn't made in this table, so a new handler has to
  // see to it.
  addRoutes(api) {
    api.get("/api/district/sync_district_dashboard", person, syncDashboard);
    api.get("/api/district/all_org_sync_statuses", person, syncStatuses);
    api.post("/api/district/sync_all_schools", person, syncAllSchools);
    api.post("/api/district/sync_school", person, syncSchool);
    api.post("/api/district/delta_sync_school", person, syncSchoolChanges);
    api.post("/api/district/toggle_sync_pause_state", person, toggleDistrictPause);
    api.post("/api/org/toggle_sync_paused_state", person, toggleSchoolPause);

    api.get("/api/org/get_roster_sync_log_file", person, syncLog);
    api.get("/api/district/get_roster_sync_errors", person, listErrors);
    api.open("/api/district/download_error_csv", person, downloadErrors);
    api.getOnce("/api/district/download_all_schools_error_csv", person, mailAllErrors);
  },

  startWork: startClock,
  makeDemoData: makeDemoSync,
};
