import { setTimeout as pause } from "node:timers/promises";
import { IMPORT_RUNS } from "../../src/core/records/bulk_update";
import type { Database } from "../database/database";
import { ServiceError } from "../http/errors";
import { orgRow, type OrgRow } from "../people/rows";
import { changeSchoolSettings, schoolSettings } from "../people/school_settings";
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

interface RunningImport {
  org_id: string;
  name: string;
  field: StatusField;
  code: string;
  date: number;
}

/** What the schools say. The oldest first. */
export function runningImports({ db }: Pick<Service, "db">): RunningImport[] {
  const fields: StatusField[] = ["import_status_code", "skills_import_status_code"];
  return db
    .all<OrgRow>("SELECT * FROM org ORDER BY name")
    .flatMap(({ org_id, name, settings }) => {
      const { import_status_timestamp: date, ...stored } = schoolSettings({ settings });
      return fields.map((field) => ({ org_id, name, field, code: stored[field], date }));
    })
    .filter(({ code }) => !AT_REST.includes(code))
    .sort((one, other) => one.date - other.date);
}

/** After a restart nobody goes on with the import of an administrator whose account was deleted. */
export function isFollowed(
  { followedImports }: Service,
  { org_id, field }: Pick<RunningImport, "org_id" | "field">,
): boolean {
  return followedImports.has(`${org_id} ${field}`);
}

/** Milliseconds. */
const TRY_AGAIN = 1000;

interface Import {
  orgId: string;
  field: StatusField;
  /** Undoes what a failed one has done. It may be called again, also after a restart. */
  takeBack?: () => Promise<void>;
}

/** Does the work of an import, and lets the school go when it has ended, however it has. */
export async function runImport<Result>(
  service: Service,
  running: Import,
  work: () => Promise<Result>,
): Promise<Result> {
  const key = `${running.orgId} ${running.field}`;
  let code = "error";
  service.followedImports.add(key);
  try {
    const result = await work();
    code = "activated";
    return result;
  } finally {
    await letGo(service, running, code);
    service.followedImports.delete(key);
  }
}

/**
 * On a full disk nothing can be undone or written, so the import lasts until that works again: otherwise nobody at the
 * school could import any more.
 */
async function letGo(service: Service, { orgId, field, takeBack }: Import, code: string): Promise<void> {
  do {
    try {
      if (code === "error") await takeBack?.();
      setImportStatus(service, orgId, field, code);
      return;
    } catch {
      await pause(TRY_AGAIN);
    }
  } while (!service.isStopping);
}

export function setImportStatus({ db, now }: Service, orgId: string, field: StatusField, code: string): void {
  changeSchoolSettings(db, orgId, { [field]: code, import_status_timestamp: now() });
}
