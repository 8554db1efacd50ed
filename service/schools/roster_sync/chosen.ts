import { RUN_STEPS } from "../../../src/core/records/roster_sync";
import type { Service } from "../../service";
import { COPY_STEPS } from "./copy";
import { SHARED_SCHOOLS, type SharedSchool } from "./provider";
import { copyOf, type SyncRow } from "./runs";

type RosterRecord = { id: string };

/** The records of a shared school, by the names under which staff know them. */
const KINDS = {
  students: ({ students }: SharedSchool): RosterRecord[] => students,
  teachers: ({ teachers }: SharedSchool): RosterRecord[] => teachers,
  schooladmins: ({ administrator }: SharedSchool): RosterRecord[] => [administrator],
  families: ({ students }: SharedSchool): RosterRecord[] => students.flatMap(({ family }) => family ?? []),
  sections: ({ classes }: SharedSchool): RosterRecord[] => classes,
  schools: (school: SharedSchool): RosterRecord[] => [school],
};

type RosterKind = keyof typeof KINDS;

/** The ids of what the last runs of a district and its schools could not take over. */
export function failedRecords({ db }: Service, districtId: string): Record<RosterKind, string[]> {
  const failed = new Set(
    db.column(
      "SELECT record_id FROM roster_sync_error JOIN roster_sync USING (scope_id) WHERE district_id = @districtId",
      { districtId },
    ),
  );
  const lists = Object.entries(KINDS).map(([kind, recordsOf]) => {
    const ids = SHARED_SCHOOLS.flatMap(recordsOf).map(({ id }) => id);
    return [kind, ids.filter((id) => failed.has(id))];
  });
  return Object.fromEntries(lists) as Record<RosterKind, string[]>;
}

interface Outcome {
  /** As they stand in the roster. */
  synced: string[];
  /** Which could not be taken over once more. */
  failed: string[];
}

/** Takes single records over anew, as they stand in the roster. */
export function syncChosen(service: Service, districtId: string, ids: readonly string[]): Outcome {
  const { db } = service;
  const chosen = new Set(ids);
  const schools = db.all<SyncRow>(
    "SELECT * FROM roster_sync WHERE district_id = @districtId AND scope_id != district_id",
    { districtId },
  );
  return db.transaction(() => {
    const found = schools.flatMap((row) => {
      const copy = { ...copyOf(service, { ...row, is_full: 1 }), chosen };
      const shared = Object.values(KINDS).flatMap((recordsOf) => recordsOf(copy.shared));
      const wanted = shared.flatMap(({ id }) => (chosen.has(id) ? id : []));
      if (!wanted.length) return [];
      db.run(
        // That a school is held back is told until somebody lets it through.
        `DELETE FROM roster_sync_error WHERE scope_id = @scope_id AND kind != 'roster_shrunk'
         AND record_id IN (SELECT value FROM json_each(@wanted))`,
        { scope_id: row.scope_id, wanted: JSON.stringify(wanted) },
      );
      for (const step of RUN_STEPS) COPY_STEPS[step]?.(copy);
      return wanted;
    });
    const failed = new Set(Object.values(failedRecords(service, districtId)).flat());
    return { synced: found.filter((id) => !failed.has(id)), failed: ids.filter((id) => failed.has(id)) };
  });
}
