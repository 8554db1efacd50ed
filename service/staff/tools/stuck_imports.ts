import type { StuckSchool } from "../../../src/core/records/support_tools";
import { ServiceError } from "../../http/errors";
import type { Service } from "../../service";
import { AT_REST, setImportStatus, type StatusField } from "../../schools/import_status";
import { noteDeed } from "../../core/deeds";
import { requestedSchool } from "../people/place_repairs";
import type { StaffRequest } from "../rights";

const DAY = 24 * 3600;

const TYPES: Record<StatusField, string> = {
  import_status_code: "people and classes",
  skills_import_status_code: "skills",
};

interface Import {
  org_id: string;
  name: string;
  field: StatusField;
  code: string;
  date: number | null;
}

function runningImports({ db }: Pick<Service, "db">): Import[] {
  return db.all<Import>(
    `SELECT org_id, name, field.value AS field, json_extract(settings, '$.' || field.value) AS code,
       json_extract(settings, '$.import_status_timestamp') AS date
     FROM org, json_each(@fields) AS field
     WHERE code IS NOT NULL AND code NOT IN (SELECT value FROM json_each(@atRest)) ORDER BY date, name`,
    { fields: JSON.stringify(Object.keys(TYPES)), atRest: JSON.stringify(AT_REST) },
  );
}

export function stuckSchools(service: Pick<Service, "db">): StuckSchool[] {
  return runningImports(service).map(({ org_id, name, field, code, date }) => ({
    org_id,
    name,
    import_type: TYPES[field],
    import_status_code: code,
    import_status_date: date === null ? "an unknown day" : new Date(date * 1000).toUTCString(),
  }));
}

/** Lets a school import again. What hasn't stood still for a day may go on by itself. */
export function resetImport(request: StaffRequest): StuckSchool[] {
  const { service } = request;
  const { org_id, name } = requestedSchool(request);
  const imports = runningImports(service).filter((one) => one.org_id === org_id);
  if (!imports.length) throw new ServiceError(409, `No import of ${name} goes on.`);
  if (imports.some(({ date }) => (date ?? 0) > service.now() - DAY)) {
    throw new ServiceError(
      409,
      `${name} began its import less than a day ago.`,
      "It may still end by itself.",
    );
  }
  for (const { field, code } of imports) {
    setImportStatus(service, org_id, field, "error");
    noteDeed(request, org_id, `import ended that hung at ${code}`);
  }
  return stuckSchools(service);
}
