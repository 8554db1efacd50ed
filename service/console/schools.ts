/*
 * Presents schools and districts to the people who run them, and the public school directory to
 * everybody. The org and district functions load a row, answer 404 if it is gone, and build one
 * large reply from settings, roles and roster data. The directory functions work on school_record
 * rows instead, and need no session. Several replies are assembled by spreading objects over each
 * other, so the order of the spreads decides which value wins.
 */
import type { DistrictInfo, OrgInfo, SchoolRecord } from "../../src/core/records/school";
import { folded } from "../../src/core/utils/search_text";
import { featureFlags } from "../core/feature_flags";
import type { Database } from "../database/database";
import type { ApiRequest } from "../http/api";
import { ServiceError } from "../http/errors";
import { platformsOf } from "../lms/districts";
import { lockedMessagingSettings, MESSAGING_SETTINGS, messagingSettings } from "../messaging/start_rights";
import { allow, type PersonSession } from "../rights";
import { administeredDistrict } from "../people/administered_district";
import { districtSettings } from "../people/district_settings";
import { personSettings } from "../people/person_settings";
import { presentAdult } from "../people/present_class";
import { list } from "../http/record_list";
import { presentRosterIds } from "../people/roster_ids";
import { districtRow, orgRow, type OrgRow, type PersonRow } from "../people/rows";
import { presentSchoolRecord, schoolRecord } from "../people/school_records";
import { administersSchool, isStaff, worksAtSchool } from "../people/rights";
import { presentOrgSummary, schoolSettings } from "../people/school_settings";
import type { Service } from "../service";

const MOST_SCHOOLS = 50;

export function orgInfo({ service, db, parameters, session }: ApiRequest<PersonSession>): OrgInfo {
  const org = orgRow(db, parameters.text("org_id"));
  if (!org) throw new ServiceError(404, "This school no longer exists.");
  return presentOrg(service, session, org);
}

/** For the school's administrators and its teachers, who see no network addresses. */
export function presentOrg(service: Service, { personId }: PersonSession, org: OrgRow): OrgInfo {
  const { db } = service;
  const { org_id } = org;
  const isAdministered = administersSchool(db, personId, org_id);
  // The check sits here and not in orgInfo, so that it holds for any other caller of this exported
  // function too. It comes before the queries that collect the reply.
  allow(worksAtSchool(db, personId, org_id));
  const admins = db.all<PersonRow>(
    `SELECT person.* FROM person_role JOIN person USING (person_id)
     WHERE scope_id = @org_id AND role = 'org_admin' ORDER BY display_name`,
    { org_id },
  );
  const record = db.get<{ id: string }>(
    "SELECT school_record_id AS id FROM school_record WHERE org_id = @org_id",
    {
      org_id,
    },
  );
  const school = schoolRecord(db, record?.id ?? null);
  // A messaging setting that messagingSettings doesn't return for this school falls back to its
  // value in MESSAGING_SETTINGS.
  const messaging = { ...MESSAGING_SETTINGS, ...messagingSettings(db, org_id) };
  const rosterIds = presentRosterIds(db, org_id);
  // The empty trusted_ips must stay below schoolSettings, since a later spread overrides an
  // earlier one; above it, a teacher would be sent whatever list the settings hold. UNION drops
  // duplicates from teacher_count: with A and B holding the teacher role, and B and C teaching
  // classes, the count is 3. The owner is simply the first administrator by display_name, or empty
  // strings if the school has none. The staff fields are spread only for staff, as spreading false
  // adds nothing.
  return {
    ...schoolSettings(org),
    ...messaging,
    locked_settings: lockedMessagingSettings(db, org_id),
    ...(!isAdministered && { trusted_ips: [] }),
    ...presentOrgSummary(org),
    country: school?.normalized_country ?? "",
    school_record: school ?? undefined,
    admins: list(admins.map((admin) => presentAdult(service, admin, true))),
    admin_ids: admins.map(({ person_id }) => person_id),
    teacher_count: db.count(
      `SELECT count(*) FROM (
         SELECT person_id FROM person_role WHERE scope_id = @org_id AND role = 'teacher'
         UNION SELECT person_id FROM class_teacher JOIN class USING (class_id)
           WHERE org_id = @org_id)`,
      { org_id },
    ),
    student_count: db.count(
      `SELECT count(DISTINCT person_id) FROM class_student JOIN class USING (class_id)
       WHERE org_id = @org_id`,
      { org_id },
    ),
    create_date_timestamp: org.create_date,
    owner_dict: {
      account_owner_name: admins[0]?.display_name ?? "",
      account_owner_email: admins[0]?.email ?? "",
    },
    ...rosterIds,
    feature_flags: featureFlags(service, personId, org_id),
    ...(isStaff(db, personId) && { ...staffFields(db, org), classlink_sourced_ids: rosterIds.classlink_ids }),
  };
}

/** What only Kivora's staff know of a school, or need for their form. */
function staffFields(db: Database, { org_id, district_id }: OrgRow): Partial<OrgInfo> {
  const note = db.get<{ internal_note: string; is_high_value: number; salesforce_id: string | null }>(
    "SELECT * FROM org_note WHERE org_id = @org_id",
    { org_id },
  );
  // A school without a note gives undefined for the texts but false for high_value, because
  // Boolean(undefined) is false.
  return {
    internal_note: note?.internal_note,
    high_value: Boolean(note?.is_high_value),
    salesforce_id: note?.salesforce_id ?? undefined,
    district_name: districtRow(db, district_id)?.name,
  };
}

/** Whose roster fills the district's schools. */
export function rosterProvider(db: Database, districtId: string): "clever" | "classlink" | undefined {
  const settings = districtSettings(districtRow(db, districtId));
  // Clever takes precedence: a district with both a Clever token and a ClassLink tenant counts as
  // "clever". With neither, the result is undefined.
  if (settings.clever_auth_token) return "clever";
  return settings.classlink_tenant_id ? "classlink" : undefined;
}

export function districtInfo(request: ApiRequest<PersonSession>): DistrictInfo {
  // administeredDistrict picks the district from the request. presentDistrict checks no rights
  // itself, so whoever calls it must have settled them beforehand.
  return presentDistrict(request.db, administeredDistrict(request));
}

export function presentDistrict(db: Database, district_id: string): DistrictInfo {
  const district = districtRow(db, district_id);
  if (!district) throw new ServiceError(404, "This district no longer exists.");
  // The token is taken out of the settings here, and the reply only tells whether there is one.
  // The fields below are listed by name instead of spread, so a new district setting stays out of
  // the reply until it is added there.
  const { clever_auth_token, classlink_tenant_id = null, ...settings } = districtSettings(district);
  const admins = db.all<PersonRow>(
    `SELECT person.* FROM person_role JOIN person USING (person_id)
     WHERE scope_id = @district_id AND role = 'district_admin' ORDER BY display_name`,
    { district_id },
  );
  return {
    district_id,
    name: district.name,
    has_token: Boolean(clever_auth_token),
    classlink_tenant_id,
    integration_type: rosterProvider(db, district_id),
    clever_sync_status_code: settings.clever_sync_status_code,
    clever_sync_paused: settings.clever_sync_paused,
    clever_sync_status_timestamp: settings.clever_sync_status_timestamp,
    is_lti_enabled: settings.is_lti_enabled,
    lms_issuer_client_ids: platformsOf(db, district_id),
    show_zendesk_chat_widget: settings.show_zendesk_chat_widget,
    admins: list(
      admins.map(({ person_id, first_name, last_name, email }) => ({
        person_id,
        first_name,
        last_name,
        email: email ?? "",
      })),
    ),
    admin_ids: admins.map(({ person_id }) => person_id),
    schools: list(
      db
        .all<{ org_id: string; name: string }>(
          "SELECT org_id, name FROM org WHERE district_id = @district_id ORDER BY name",
          { district_id },
        )
        .map((school) => ({ ...school, is_active: true })),
    ),
    is_test: settings.is_test,
    is_combined_district: settings.is_combined_district,
    high_value: settings.high_value,
  };
}

/**
 * Derived from the presenter's second parameter, so that the row type follows whenever the
 * presenter's changes.
 */
type SchoolRecordRow = Parameters<typeof presentSchoolRecord>[1];

export function school({ db, parameters }: ApiRequest): { school_record: SchoolRecord } {
  const id = parameters.text("school_record_id");
  const record = schoolRecord(db, id);
  if (!record) throw new ServiceError(404, "This school isn't in the directory.");
  // The choice to be listed comes out of personSettings, not out of a column the query tests, so
  // everyone linked to the record is loaded and filtered afterwards.
  const listed = db
    .all<PersonRow>("SELECT * FROM person WHERE school_record_id = @id ORDER BY display_name", { id })
    .map((row) => ({ display_name: row.display_name, ...personSettings(row) }))
    .filter(({ include_in_school_directory }) => include_in_school_directory);
  // Takes the first three by display_name and strips everything but that name, so the settings
  // merged in above don't reach the reply. Ambassadors are picked from the same list, so one
  // person can appear in both samples.
  const some = (people: typeof listed) =>
    list(people.slice(0, 3).map(({ display_name }) => ({ display_name })));
  return {
    school_record: {
      ...record,
      sample_teachers: some(listed),
      sample_ambassadors: some(listed.filter(({ community_status }) => community_status === "ambassador")),
    },
  };
}

/** As the index "school_record_text" holds it, so that a search reads only that. */
const PLACE = `folded(name || ' ' || coalesce(city, '') || ' ' || coalesce(state, '') || ' ' || country)`;
/**
 * Each word adds a condition and a bound parameter to the query, so this bounds its size. Words
 * after the tenth don't filter, but they still count in the whole text used for the order.
 */
const MOST_WORDS = 10;

/** Every word must occur in the school's name or place; names that begin with the whole text come first. */
export function searchSchools({ db, parameters, session }: ApiRequest): { school_results: SchoolRecord[] } {
  const typed = folded(parameters.text("school_name"));
  const words = typed
    .split(/[\s,]+/)
    .filter(Boolean)
    .slice(0, MOST_WORDS);
  const found = db.column(
    `SELECT school_record_id FROM school_record
     WHERE ${["TRUE", ...words.map((_, index) => `instr(${PLACE}, @word${index})`)].join(" AND ")}
     ORDER BY instr(${PLACE}, @typed) != 1, ${PLACE} LIMIT ${MOST_SCHOOLS}`,
    { typed, ...Object.fromEntries(words.map((word, index) => [`word${index}`, word])) },
  );
  // Visitors without a session can search too, so isStaff may be given undefined here. It is asked
  // once, before the loop over the results.
  const staffSees = isStaff(db, session?.personId);
  return {
    school_results: found.map((id) => {
      // The ids come from the query just above, which is why the row is taken to exist. Mapping
      // over them keeps the order of the search, at the price of one lookup for each of at most 50
      // results.
      const row = db.get<SchoolRecordRow>("SELECT * FROM school_record WHERE school_record_id = @id", {
        id,
      })!;
      return {
        ...presentSchoolRecord(db, row),
        ...(staffSees && { email_domains: schoolSettings(orgRow(db, row.org_id)).valid_domains }),
      };
    }),
  };
}
