import { IMPORT_RUNS } from "../../src/core/records/bulk_update";
import type { Database } from "../database/database";
import { ServiceError } from "../http/errors";
import { orgRow } from "../school/presenters";
import { changeSchoolSettings, schoolSettings } from "../school/school_settings";
import type { Service } from "../service";

/** Skills have a status of their own. */
export type StatusField = "import_status_code" | "skills_import_status_code";

/** While no import runs. Any other code names the one that does. */
export const AT_REST = ["empty", "activated", "error"];

/** Only one import may change a school at a time. Call it in the transaction that starts one. */
export function refuseSecondImport(db: Database, orgId: string, field: StatusField): void {
  if (AT_REST.includes(schoolSettings(orgRow(db, orgId))[field])) return;
  throw new ServiceError(
    IMPORT_RUNS,
    "Import in progress",
    "Please wait to make further changes until all current imports are complete.",
  );
}

export function setImportStatus({ db, now }: Service, orgId: string, field: StatusField, code: string): void {
  changeSchoolSettings(db, orgId, { [field]: code, import_status_timestamp: now() });
}
