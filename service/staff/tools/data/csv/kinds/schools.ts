/*
 * Exports schools, and changes or creates them from the rows of a file. judge checks the name,
 * district, domains and administrator and gathers all refusals on the row, while row.apply writes
 * the school, connects rosters and adds the administrator, in that order.
 */
import { ServiceError } from "../../../../../http/errors";
import type { FileRow } from "../../../../../schools/bulk_update/file_row";
import { connectRosters } from "../../../../../schools/roster_sync/connections";
import { checkedDomain } from "../../../../../schools/settings/school_settings";
import type { DataKind } from "./kind";
import { ADMIN_COLUMNS, takeAdmin } from "./take_admin";
import { takeName } from "./take_name";
import { districtRow, orgRow } from "../../../../../people/rows";
import { schoolSettings, type SchoolSettings } from "../../../../../people/school_settings";

export const schools: DataKind = {
  noun: "school",
  idKind: "org",
  columns: ["org_id", "School Name", "District ID", "Domains", ...ADMIN_COLUMNS],

  cells({ db }, id) {
    const row = orgRow(db, id);
    return (
      row && {
        "School Name": row.name,
        "District ID": row.district_id ?? "",
        Domains: schoolSettings(row).valid_domains.join(" "),
      }
    );
  },

  judge(work, row) {
    const { service, db } = work;
    const name = takeName(work, row, "School Name");
    const district_id = row.take("District ID");
    if (district_id && !districtRow(db, district_id)) {
      row.refuse("District ID", "There is no such district.");
    }
    const valid_domains = takeDomains(row);
    const addAdmin = takeAdmin(work, row, "org_admin");
    if (!row.before) {
      row.note("", "New school");
      if (!row.value("Domains")) row.refuse("Domains", "A school needs at least one valid domain.");
      if (!row.value("Admin Email")) row.refuse("Admin Email", "Please add at least 1 admin");
    }
    row.apply = () => {
      // A new school gets its row with the creation date first; the change below then fills in the
      // rest, for new and old schools alike.
      if (!row.before) db.put("org", { org_id: row.id, name, create_date: service.now() });
      db.change("org", {
        org_id: row.id,
        name,
        district_id: row.value("District ID") || null,
        settings: { valid_domains } satisfies Partial<SchoolSettings>,
      });
      if (district_id) connectRosters(service, district_id);
      addAdmin();
    };
  },
};

function takeDomains(row: FileRow): string[] | undefined {
  const typed = row.take("Domains");
  if (typed === undefined) return undefined;
  // judge has its own check for new schools, so a row gets this refusal just once.
  if (!typed && row.before) row.refuse("Domains", "A school needs at least one valid domain.");
  try {
    // "a.org, b.org" gives two domains; the filter drops empty pieces left by separators at the
    // ends.
    return typed
      .split(/[\s,;]+/)
      .filter(Boolean)
      .map(checkedDomain);
  } catch (error) {
    // A refused domain becomes an error of this row instead of ending the import.
    if (!(error instanceof ServiceError)) throw error;
    row.refuse("Domains", `${error.errorDict.error_title} ${error.errorDict.error_message}`);
    return undefined;
  }
}
