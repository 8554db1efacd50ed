/*
 * Sets up roster syncs for the demo district, with one school for each entry of STATES. The
 * district's settings and its own sync row come first; then each school is created, connected and
 * filled by the same copy steps that real runs use. Each key of STATES has to be the id of a
 * shared school, since the lookup of its name relies on finding one.
 */
import { RUN_STEPS } from "../../../src/core/records/roster_sync";
import { DEMO } from "../../people/demo";
import type { Service } from "../../service";
import { COPY_STEPS } from "./copy";
import { makeSchool, SHARED_SCHOOLS } from "./provider";
import { connectSchool, copyOf, lastMidnight, reporterOf, type SyncRow } from "./runs";

const HOUR = 3600;

/** A school in every state. Those that the demo district had before aren't connected. */
const STATES: Record<string, Partial<SyncRow>> = {
  "alder-creek": {},
  // So large that it takes all day.
  "birch-hill": { status: "in_progress", step: "sync_teachers", pace: 2 * HOUR },
  "cedar-point": { is_paused: 1 },
  "fern-valley": { status: "on_hold", step: "processing" },
  "maple-grove": { status: "error", step: "error" },
};

export function makeDemoSync(service: Service): void {
  const { db, now } = service;
  const district_id = DEMO.district;
  const lastNight = now() - 8 * HOUR;
  db.change("district", {
    district_id,
    settings: {
      clever_auth_token: service.secrets.seal("demo-token-of-the-district"),
      clever_sync_status_code: "complete",
      clever_sync_status_timestamp: Math.floor(lastNight),
    },
  });
  const last = { district_id, run_start: lastNight, last_success: lastNight };
  // Had it run yesterday, the next one would begin at once.
  const run_start = Math.max(lastNight, lastMidnight(service));
  // At three in the morning, eight hours ago was yesterday, so midnight is taken. At ten it was
  // two o'clock today, which stays.
  db.put("roster_sync", { ...last, run_start, scope_id: district_id, roster_id: "willowbrook" });
  reporterOf(service, district_id)("school_without_name", { id: "unnamed", name: "" });

  for (const [roster_id, state] of Object.entries(STATES)) {
    const scope_id = `org.${roster_id}`;
    const { name } = SHARED_SCHOOLS.find(({ id }) => id === roster_id)!;
    db.put("org", { org_id: scope_id, district_id, name, create_date: lastNight });
    connectSchool(service, { ...last, scope_id, roster_id, ...state });
    const copy = copyOf(service, { scope_id, district_id, roster_id, is_full: 0 });
    if (state.status === "on_hold") {
      // Reported before the exchange below, so the error names the shared school. The steps then
      // copy the made one, and what is stored differs from what the roster holds.
      copy.report("roster_shrunk", copy.shared);
      copy.shared = makeSchool(roster_id, name, 40, 80);
    }
    // A school in the middle of its sync gets only the steps before the students, which fits the
    // step shown for it. Steps without a copy function are passed over below.
    const steps =
      state.status === "in_progress" ? RUN_STEPS.slice(0, RUN_STEPS.indexOf("sync_students")) : RUN_STEPS;
    for (const step of steps) COPY_STEPS[step]?.(copy);
  }
}
