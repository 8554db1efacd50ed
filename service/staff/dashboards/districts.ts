import type { StaffDistrict, StaffDistrictPage } from "../../../src/core/records/staff";
import type { Database } from "../../database/database";
import { ServiceError } from "../../http/errors";
import { list } from "../../school/presenters";
import { pageOf, searchPattern } from "../../schools/tables/table_page";
import { noteDeed } from "../../core/deeds";
import type { StaffRequest } from "../rights";
import { administratorsOf } from "./administrators";

interface DistrictRow {
  district_id: string;
  name: string;
  settings: string;
  create_date: number;
}

export function districtTable(request: StaffRequest): StaffDistrictPage {
  const { db, parameters } = request;
  const rows = db.all<DistrictRow>(
    `SELECT * FROM district WHERE folded(name) LIKE @pattern ESCAPE '\\'
       AND (NOT @isHighValue OR json_extract(settings, '$.high_value'))
     ORDER BY name COLLATE NOCASE, district_id`,
    { pattern: searchPattern(request), isHighValue: parameters.flag("high_value") },
  );
  const page = pageOf(request, rows, { create_date_timestamp: ({ create_date }) => create_date });
  return { districts: list(page.map((row) => presentDistrict(db, row))), hits_count: rows.length };
}

function presentDistrict(
  db: Database,
  { district_id, name, settings, create_date }: DistrictRow,
): StaffDistrict {
  const { high_value = false, is_lti_enabled = false } = JSON.parse(settings) as Partial<StaffDistrict>;
  const admins = administratorsOf(db, district_id);
  return { district_id, name, admins, high_value, create_date_timestamp: create_date, is_lti_enabled };
}

export function markDistrict(request: StaffRequest): { district: StaffDistrict } {
  const { db, parameters } = request;
  const districtId = parameters.text("district_id");
  const high_value = parameters.flag("high_value");
  db.change("district", { district_id: districtId, settings: { high_value } });
  const row = db.get<DistrictRow>("SELECT * FROM district WHERE district_id = @districtId", { districtId });
  if (!row) throw new ServiceError(404, "This district no longer exists.");
  noteDeed(request, districtId, high_value ? "marked as high value" : "no longer marked as high value");
  return { district: presentDistrict(db, row) };
}
