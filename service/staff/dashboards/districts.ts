/*
 * Shows staff the districts page by page and lets them mark one as of high value. Both replies
 * describe a district through presentDistrict, which joins the row with its settings and
 * administrators, so a marked district has the same shape as a row of the table.
 */
import type { StaffDistrict, StaffDistrictPage } from "../../../src/core/records/staff";
import { noteDeed } from "../../core/deeds";
import type { Database } from "../../database/database";
import { gone } from "../../http/errors";
import { changeDistrictSettings, districtSettings } from "../../people/district_settings";
import { list } from "../../http/record_list";
import { districtRow, type DistrictRow } from "../../people/rows";
import { pageOf, searchPattern } from "../../schools/tables/table_page";
import type { StaffRequest } from "../rights";
import { administratorsOf } from "./administrators";

export function districtTable(request: StaffRequest): StaffDistrictPage {
  const { db, parameters } = request;
  // All matching districts are read, not just a page, because the mark lies within the settings
  // and is filtered in code below.
  const found = db.all<DistrictRow>(
    `SELECT * FROM district WHERE folded(name) LIKE @pattern ESCAPE '\\'
     ORDER BY folded(name), district_id`,
    { pattern: searchPattern(request) },
  );
  const rows = parameters.flag("high_value")
    ? found.filter((row) => districtSettings(row).high_value)
    : found;
  const page = pageOf(request, rows, { create_date_timestamp: ({ create_date }) => create_date });
  // Administrators are queried once for each district shown, hence only for the page. The hits are
  // counted before paging and after the filter.
  return { districts: list(page.map((row) => presentDistrict(db, row))), hits_count: rows.length };
}

function presentDistrict(
  db: Database,
  { district_id, name, settings, create_date }: DistrictRow,
): StaffDistrict {
  const { high_value, is_lti_enabled } = districtSettings({ settings });
  const admins = administratorsOf(db, district_id);
  return { district_id, name, admins, high_value, create_date_timestamp: create_date, is_lti_enabled };
}

export function markDistrict(request: StaffRequest): { district: StaffDistrict } {
  const { db, parameters } = request;
  const districtId = parameters.text("district_id");
  const high_value = parameters.flag("high_value");
  changeDistrictSettings(db, districtId, { high_value });
  // Read after the change, so that the reply carries the new mark.
  const row = districtRow(db, districtId);
  if (!row) throw gone("This district no longer exists.");
  noteDeed(request, districtId, high_value ? "marked as high value" : "no longer marked as high value");
  return { district: presentDistrict(db, row) };
}
