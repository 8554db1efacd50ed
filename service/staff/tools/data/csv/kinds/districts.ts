/*
 * Exports districts, and renames or creates them from the rows of a file. judge settles the name
 * and the administrator, and row.apply does the writing later.
 */
import { districtRow } from "../../../../../people/rows";
import type { DataKind } from "./kind";
import { ADMIN_COLUMNS, takeAdmin } from "./take_admin";
import { takeName } from "./take_name";

export const districts: DataKind = {
  noun: "district",
  idKind: "district",
  columns: ["district_id", "District Name", ...ADMIN_COLUMNS],

  cells({ db }, id) {
    const row = districtRow(db, id);
    return row && { "District Name": row.name };
  },

  judge(work, row) {
    const { service, db } = work;
    const name = takeName(work, row, "District Name");
    const addAdmin = takeAdmin(work, row, "district_admin");
    if (!row.before) row.note("", "New district");
    row.apply = () => {
      if (row.before) db.change("district", { district_id: row.id, name });
      else db.put("district", { district_id: row.id, name, create_date: service.now() });
      // The district has to be stored by now, since the administrator is added under its id.
      addAdmin();
    };
  },
};
