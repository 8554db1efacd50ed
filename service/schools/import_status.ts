import { IMPORT_RUNS } from "../../src/core/records/bulk_update";
import type { Database } from "../database/database";
import { ServiceError } from "../http/errors";
import type { Service } from "../service";

/** Skills have a status of their own. */
export type StatusField = "import_status_code" | "skills_import_status_code";

/** While no import runs. Any other code names the one that does. */
export const AT_REST = ["empty", "activated", "error"];

/** Only one import may change a school at a time. Call it in the transaction that starts one. */
export function refuseSecondImport(db: Database, orgId: string, field: StatusField): void {
  const { code } = db.get<{ code: string | null }>(
    "SELECT json_extract(settings, '$.' || @field) AS code FROM org WHERE org_id = @orgId",
    { orgId, field },
  )!;
  if (code === null || AT_REST.includes(code)) return;
  throw new ServiceError(
    IMPORT_RUNS,
    "Import in progress",
    "Please wait to make further changes until all current imports are complete.",
  );
}

export function setImportStatus({ db, now }: Service, orgId: string, field: StatusField, code: string): void {
  db.run(
    `UPDATE org SET settings = json_set(settings, '$.' || @field, @code, '$.import_status_timestamp', @now)
     WHERE org_id = @orgId`,
    { orgId, field, code, now: now() },
  );
}
