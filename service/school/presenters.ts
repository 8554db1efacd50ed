/*
 * Reads people, classes, schools and school records from the database and shapes them for the
 * page. The functions that end in Row hand back whole rows, or undefined when nothing matches, so
 * a PersonRow still holds its password_hash. The present functions copy fields by name instead,
 * and a new column reaches the page only after it is added there. Settings travel as JSON text
 * until somebody parses them, as presentOrgSummary does through schoolSettings.
 */
import type { RecordList, RoleName } from "../../src/core/records/account";
import type { OrgSummary, SchoolRecord } from "../../src/core/records/school";
import type { Database } from "../database/database";
import { schoolSettings } from "./school_settings";

/** Rows become the records that the page reads. What a viewer may not know is left out here. */

export interface PersonRow {
  person_id: string;
  email: string | null;
  email_verified: number;
  password_hash: string | null;
  first_name: string;
  last_name: string;
  display_name: string;
  photo: string | null;
  mobile_number: string | null;
  account_type: string | null;
  org_person_id: string | null;
  is_sample: number;
  school_record_id: string | null;
  language: string;
  settings: string;
  create_date: number;
}

export interface ClassRow {
  class_id: string;
  org_id: string | null;
  class_name: string;
  settings: string;
  /**
   * Null while the class is in use, which is what taughtSchools asks for.
   */
  archive_date: number | null;
  create_date: number;
}

export interface OrgRow {
  org_id: string;
  district_id: string | null;
  name: string;
  settings: string;
  create_date: number;
}

export interface DistrictRow {
  district_id: string;
  name: string;
  settings: string;
  create_date: number;
}

/** SQL for what strangers may call somebody. Some have only a whole name. */
export const FIRST_NAME =
  "coalesce(nullif(first_name, ''), substr(display_name, 1, instr(display_name || ' ', ' ') - 1))";

export function list<Item>(objects: Item[]): RecordList<Item> {
  return { objects };
}

/** Also by an id from before two accounts became one. */
export function personRow(db: Database, personId: string): PersonRow | undefined {
  // The present id is tried first, and merged_person only when it finds nobody. The row that comes
  // back may then have another person_id than the one asked for, so go on with the row's id.
  return (
    db.get<PersonRow>("SELECT * FROM person WHERE person_id = @personId", { personId }) ??
    db.get<PersonRow>(
      "SELECT person.* FROM merged_person JOIN person USING (person_id) WHERE former_id = @personId",
      { personId },
    )
  );
}

export function classRow(db: Database, classId: string | null | undefined): ClassRow | undefined {
  // In SQL nothing equals null, so a null id finds no row.
  return db.get<ClassRow>("SELECT * FROM class WHERE class_id = @classId", { classId });
}

/** What the person is, in the order in which the app offers the roles. */
export function rolesOf(db: Database, personId: string): RoleName[] {
  // This order is the order of the result. A role that is stored but missing from this list is
  // dropped without an error.
  const names: RoleName[] = [
    "teacher",
    "student",
    "parent",
    "org_admin",
    "district_admin",
    "admin",
    "admin_manager",
    "support",
  ];
  // UNION removes duplicates between the three sources. A family row makes somebody a parent even
  // while its approved flag is false.
  const roles = db.column(
    `SELECT role FROM person_role WHERE person_id = @personId
     UNION SELECT role FROM present_member WHERE person_id = @personId
     UNION SELECT 'parent' FROM family WHERE parent_id = @personId`,
    { personId },
  );
  return names.filter((name) => roles.includes(name));
}

export function teacherEmails(db: Database, classId: string): string[] {
  return db.column(
    "SELECT email FROM class_teacher JOIN person USING (person_id) WHERE class_id = @classId AND email IS NOT NULL",
    { classId },
  );
}

/** The schools that list the person as a teacher or whose classes they teach. */
export function taughtSchools(db: Database, personId: string): OrgRow[] {
  // IN gives each school once, however many classes the person teaches there. Archived classes
  // don't count, and a class without a school adds a null that matches no org.
  return db.all<OrgRow>(
    `SELECT * FROM org WHERE org_id IN (
       SELECT scope_id FROM person_role WHERE person_id = @personId AND role = 'teacher'
       UNION SELECT org_id FROM class_teacher JOIN class USING (class_id)
         WHERE person_id = @personId AND archive_date IS NULL)
     ORDER BY name`,
    { personId },
  );
}

export function orgRow(db: Database, orgId: string | null | undefined): OrgRow | undefined {
  return db.get<OrgRow>("SELECT * FROM org WHERE org_id = @orgId", { orgId });
}

export function districtRow(db: Database, districtId: string | null | undefined): DistrictRow | undefined {
  return db.get<DistrictRow>("SELECT * FROM district WHERE district_id = @districtId", { districtId });
}

export function presentOrgSummary({ org_id, name, district_id, settings }: OrgRow): OrgSummary {
  const { teacher_historic_data_access } = schoolSettings({ settings });
  return { org_id, name, district_id, teacher_historic_data_access };
}

export function outsideIds(db: Database, ownerId: string, ...providers: string[]): string[] {
  // The ids keep the order of the providers asked for, and are sorted within each provider.
  return providers.flatMap((provider) =>
    db.column(
      "SELECT outside_id FROM outside_id WHERE owner_id = @ownerId AND provider = @provider ORDER BY outside_id",
      { ownerId, provider },
    ),
  );
}

/** What a school or class is called in a roster, and whose roster that is. */
export function presentRosterIds(db: Database, ownerId: string) {
  const clever_ids = outsideIds(db, ownerId, "clever");
  const classlink_ids = outsideIds(db, ownerId, "classlink");
  // Clever wins when there are ids of both kinds: one clever id and three classlink ids give
  // "clever". Without either the type is undefined.
  const integration_type = clever_ids.length ? "clever" : classlink_ids.length ? "classlink" : undefined;
  return { clever_ids, classlink_ids, integration_type };
}

export interface SchoolRecordRow {
  school_record_id: string;
  org_id: string | null;
  name: string;
  street: string | null;
  city: string | null;
  state: string | null;
  zip: string | null;
  country: string;
  parent_id: string | null;
  external_id: string | null;
  national_id: string | null;
  website: string | null;
  /**
   * A number in the row, turned into a boolean by presentSchoolRecord.
   */
  is_closed: number;
  create_date: number | null;
}

export function presentSchoolRecord(db: Database, row: SchoolRecordRow): SchoolRecord {
  // Empty columns become undefined, which JSON leaves out, while org_id stays null and is sent as
  // such.
  return {
    school_record_id: row.school_record_id,
    name: row.name,
    street: row.street ?? undefined,
    city: row.city ?? undefined,
    state: row.state ?? undefined,
    zip: row.zip ?? undefined,
    country: row.country,
    normalized_state: row.state ?? undefined,
    normalized_country: row.country,
    teacher_count: db.count("SELECT count(*) FROM person WHERE school_record_id = @id", {
      id: row.school_record_id,
    }),
    is_closed: Boolean(row.is_closed),
    org_id: row.org_id,
  };
}

export function schoolRecord(db: Database, schoolRecordId: string | null): SchoolRecord | null {
  const row = db.get<SchoolRecordRow>(
    "SELECT * FROM school_record WHERE school_record_id = @schoolRecordId",
    {
      schoolRecordId,
    },
  );
  return row ? presentSchoolRecord(db, row) : null;
}
