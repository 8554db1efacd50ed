import { rosterProvider } from "../present_district";
import type { Service } from "../../service";

/**
 * Once somebody has changed whose roster fills a district, or which of its schools are whose: all that are connected run
 * along from the next sync on, the others no more.
 */
export function connectRosters({ db, now }: Service, district_id: string): void {
  const values = { district_id, provider: rosterProvider(db, district_id), run_start: now() };
  db.run(
    `DELETE FROM roster_sync WHERE district_id = @district_id AND (@provider IS NULL OR scope_id != district_id
       AND NOT EXISTS (SELECT 1 FROM outside_id
         WHERE owner_id = scope_id AND provider = @provider AND outside_id = roster_id))`,
    { district_id, provider: values.provider },
  );
  if (!values.provider) return;
  db.run(
    `INSERT OR IGNORE INTO roster_sync (scope_id, district_id, roster_id, run_start)
     SELECT district_id, district_id, district_id, @run_start FROM district WHERE district_id = @district_id
     UNION ALL SELECT org_id, district_id, min(outside_id), @run_start
       FROM org JOIN outside_id ON owner_id = org_id AND provider = @provider
       WHERE district_id = @district_id GROUP BY org_id`,
    values,
  );
}
