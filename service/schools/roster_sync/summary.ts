/*
 * Reports how the roster sync of a district and its schools stands, once as a dashboard with
 * counts and once as statuses keyed by id. Both answers first settle which district the caller
 * administers, then read its schools and the district itself through the same two helpers. The
 * dashboard goes on to count what was rostered in each school and adds those figures up for the
 * district. The queries here only read, and nothing is kept between requests.
 */
import type {
  RosterSyncStep,
  SyncCounts,
  SyncDashboardReply,
  SyncedDistrict,
  SyncedSchool,
  SyncStatus,
  SyncStatusesReply,
} from "../../../src/core/records/roster_sync";
import { districtInfo } from "../present_district";
import type { ApiRequest } from "../../http/api";
import type { PersonSession } from "../../rights";
import { administeredDistrict } from "../../people/administered_district";
import { districtSettings } from "../../people/district_settings";
import { districtRow } from "../../people/rows";
import { isStaff } from "../../people/rights";
import type { Service } from "../../service";
import type { SyncRow } from "./runs";

type Request = ApiRequest<PersonSession>;

/** All schools of the district, also those that its roster service doesn't fill. */
export function syncDashboard(request: Request): SyncDashboardReply {
  const { service, db, parameters, session } = request;
  const districtId = administeredDistrict(request);
  const district_obj = districtInfo(request);
  const schools = presentSchools(service, districtId);
  const isQuick = parameters.flag("schools_only");
  // Counting runs one more query for each school, so the quick form passes the schools on as they
  // are.
  const orgs = isQuick
    ? schools
    : schools.map((school) => ({ ...school, ...countRostered(service, school.org_id) }));
  // In the quick form the spread gets false and adds nothing: the district then has no count
  // fields at all, rather than zeros.
  return {
    summary: { district: { ...presentDistrict(service, districtId), ...(!isQuick && sumOf(orgs)) }, orgs },
    district_obj,
    is_kivora_admin: isStaff(db, session.personId),
  };
}

export function syncStatuses(request: Request): SyncStatusesReply {
  const { service } = request;
  const districtId = administeredDistrict(request);
  const schools = presentSchools(service, districtId);
  const district = presentDistrict(service, districtId);
  return {
    sync_statuses: {
      ...Object.fromEntries(schools.map((school) => [school.org_id, school])),
      // That it is there tells that the roster has families; its figure comes with the others.
      [districtId]: { ...district, family_count: 0 },
    },
    district_sync_status: districtInfo(request).clever_sync_status_code as RosterSyncStep,
  };
}

type SchoolRow = Pick<SyncRow, "step" | "last_success"> & {
  org_id: string;
  name: string;
  roster_id: string | null;
  status: SyncRow["status"] | null;
  is_paused: number | null;
  error_count: number;
};

/**
 * The left join keeps schools that have no roster_sync row. Their status and step are null here,
 * and go out as "not_connected" and "empty".
 */
function presentSchools({ db }: Service, districtId: string): SyncedSchool[] {
  const rows = db.all<SchoolRow>(
    `SELECT org_id, org.name, roster_id, status, step, is_paused, last_success,
       (SELECT count(*) FROM roster_sync_error WHERE scope_id = org_id) AS error_count
     FROM org LEFT JOIN roster_sync ON scope_id = org_id
     WHERE org.district_id = @districtId ORDER BY org.name`,
    { districtId },
  );
  const { clever_sync_paused } = districtSettings(districtRow(db, districtId));
  // A missing last_success stays null, and a fraction is cut off: 1700.9 becomes 1700.
  return rows.map((row) => ({
    type: "org",
    org_id: row.org_id,
    roster_id: row.roster_id ?? "",
    name: row.name,
    sync_status: statusOf(row, clever_sync_paused),
    rostering_sync_status: row.step ?? "empty",
    is_school_roster_sync_paused: Boolean(row.is_paused),
    error_count: row.error_count,
    last_successful_sync: row.last_success && Math.floor(row.last_success),
  }));
}

/** A pause shows only where nothing else needs a look. */
function statusOf({ status, is_paused }: SchoolRow, isDistrictPaused: boolean): SyncStatus {
  // This comes first, so that a school without a sync doesn't read as paused when its district is.
  if (!status) return "not_connected";
  // With the district paused, "connected" becomes "paused" even where the school's own flag is 0
  // or null. Other statuses pass unchanged.
  return status === "connected" && (is_paused || isDistrictPaused) ? "paused" : status;
}

/**
 * Without a roster_sync row a district reads "connected", where a school would read
 * "not_connected". Its error count covers what is filed under its own id, not the errors of its
 * schools.
 */
function presentDistrict({ db }: Service, district_id: string): SyncedDistrict {
  const row = db.get<Pick<SyncedDistrict, "name" | "sync_status" | "error_count">>(
    `SELECT name, coalesce(status, 'connected') AS sync_status,
       (SELECT count(*) FROM roster_sync_error WHERE scope_id = district.district_id) AS error_count
     FROM district LEFT JOIN roster_sync ON scope_id = district.district_id
     WHERE district.district_id = @district_id`,
    { district_id },
  )!;
  return { type: "district", district_id, ...row };
}

/**
 * Left open: each use appends the owner's column and the bracket that closes EXISTS.
 */
const IS_ROSTERED =
  "EXISTS (SELECT 1 FROM outside_id WHERE provider IN ('clever', 'classlink') AND owner_id =";

/**
 * DISTINCT lets a parent with two children at the school count once. The outer SELECT has no
 * table, so one row comes back even for a school without any of these, with zeros.
 */
function countRostered({ db }: Service, orgId: string): Required<SyncCounts> {
  return db.get<Required<SyncCounts>>(
    `SELECT
       (SELECT count(*) FROM class WHERE org_id = @orgId AND archive_date IS NULL
         AND ${IS_ROSTERED} class_id)) AS class_count,
       (SELECT count(*) FROM person_role WHERE scope_id = @orgId AND role = 'teacher'
         AND ${IS_ROSTERED} person_id)) AS teacher_count,
       (SELECT count(*) FROM org_student WHERE org_id = @orgId AND archive_date IS NULL
         AND ${IS_ROSTERED} person_id)) AS student_count,
       (SELECT count(DISTINCT parent_id) FROM org_student JOIN family ON child_id = person_id
         WHERE org_id = @orgId AND archive_date IS NULL AND ${IS_ROSTERED} parent_id)) AS family_count`,
    { orgId },
  )!;
}

/**
 * A missing count adds 0: 12, undefined and 8 make 20. Whoever belongs to two schools counts once
 * in each.
 */
function sumOf(schools: SyncCounts[]): SyncCounts {
  const sum = (count: keyof SyncCounts) => schools.reduce((total, school) => total + (school[count] ?? 0), 0);
  return {
    class_count: sum("class_count"),
    teacher_count: sum("teacher_count"),
    student_count: sum("student_count"),
    family_count: sum("family_count"),
  };
}
