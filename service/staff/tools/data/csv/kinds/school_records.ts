/*
 * Exports school records and changes their names and addresses, but creates none. FIELDS links the
 * columns to the table in both directions: cells reads through it, and judge takes its columns.
 */
import type { SchoolRecordRow } from "../../../../../people/school_records";
import { countryCode, regionCode } from "../../../../../schools/directory/places";
import { refuseNew, type DataKind } from "./kind";
import { takeName } from "./take_name";

const FIELDS = { Street: "street", City: "city", State: "state", ZIP: "zip", Country: "country" } as const;

export const schoolRecords: DataKind = {
  noun: "school record",
  idKind: "school",
  columns: ["school_record_id", "School Name", ...Object.keys(FIELDS)],

  cells({ db }, id) {
    const row = db.get<SchoolRecordRow>("SELECT * FROM school_record WHERE school_record_id = @id", { id });
    // Built before the row is known to exist, hence the "?."; the line below drops the texts for
    // an unknown id.
    const texts = Object.entries(FIELDS).map(([column, field]) => [column, row?.[field] ?? ""]);
    return row && { "School Name": row.name, ...Object.fromEntries(texts) };
  },

  judge(work, row) {
    refuseNew(row, "school records");
    const name = takeName(work, row, "School Name");
    for (const column of Object.keys(FIELDS)) row.take(column);
    if (!row.value("Country")) row.refuse("Country", "Please enter a country.");
    row.apply = () => {
      // The country comes first because the state's code is looked up within it. Both are worked
      // out from the cells when the row is applied.
      const country = countryCode(row.value("Country"));
      work.db.put("school_record", {
        school_record_id: row.id,
        name,
        country,
        state: regionCode(country, row.value("State")),
        street: row.value("Street"),
        city: row.value("City"),
        zip: row.value("ZIP"),
      });
    };
  },
};
