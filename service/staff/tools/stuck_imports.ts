/*
 * Lists the imports that are still under way and ends those of a school that have hung for a day.
 * Both work on what runningImports finds; resetImport narrows it to one school, sets each status
 * to error and answers with the list read anew. A school can have two imports, one of people and
 * classes and one of skills.
 */
import type { StuckSchool } from "../../../src/core/records/support_tools";
import { noteDeed } from "../../core/deeds";
import { DAY } from "../../days";
import { overtaken } from "../../http/errors";
import { runningImports, setImportStatus, type StatusField } from "../../schools/import_status";
import type { Service } from "../../service";
import { requestedSchool } from "../people/place_repairs";
import type { StaffRequest } from "../rights";

const TYPES: Record<StatusField, string> = {
  import_status_code: "people and classes",
  skills_import_status_code: "skills",
};

export function stuckSchools(service: Pick<Service, "db">): StuckSchool[] {
  // The date is in seconds and becomes milliseconds for Date. A date of 0 is shown as unknown.
  return runningImports(service).map(({ org_id, name, field, code, date }) => ({
    org_id,
    name,
    import_type: TYPES[field],
    import_status_code: code,
    import_status_date: date ? new Date(date * 1000).toUTCString() : "an unknown day",
  }));
}

/** Lets a school import again. What hasn't stood still for a day may go on by itself. */
export function resetImport(request: StaffRequest): StuckSchool[] {
  const { service } = request;
  const { org_id, name } = requestedSchool(request);
  const imports = runningImports(service).filter((one) => one.org_id === org_id);
  if (!imports.length) throw overtaken(`No import of ${name} goes on.`);
  // One recent import is enough to refuse the whole request, even if the school's other one has
  // hung for longer.
  if (imports.some(({ date }) => date > service.now() - DAY)) {
    throw overtaken(`${name} began its import less than a day ago.`, "It may still end by itself.");
  }
  for (const { field, code } of imports) {
    setImportStatus(service, org_id, field, "error");
    noteDeed(request, org_id, `import ended that hung at ${code}`);
  }
  return stuckSchools(service);
}
