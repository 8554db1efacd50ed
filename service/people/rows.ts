import type { Database } from "../database/database";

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
  last_seen_country: string | null;
  settings: string;
  create_date: number;
}

export interface ClassRow {
  class_id: string;
  org_id: string | null;
  class_name: string;
  settings: string;
  archive_date: number | null;
  create_date: number;
  google_course_id: string | null;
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

/** Also by an id from before two accounts became one. */
export function personRow(db: Database, personId: string): PersonRow | undefined {
  return (
    db.get<PersonRow>("SELECT * FROM person WHERE person_id = @personId", { personId }) ??
    db.get<PersonRow>(
      "SELECT person.* FROM merged_person JOIN person USING (person_id) WHERE former_id = @personId",
      { personId },
    )
  );
}

/** Capitals make no difference. */
export function personByEmail(db: Database, email: string | null | undefined): PersonRow | undefined {
  return db.get<PersonRow>("SELECT * FROM person WHERE email = @email", { email });
}

export function classRow(db: Database, classId: string | null | undefined): ClassRow | undefined {
  return db.get<ClassRow>("SELECT * FROM class WHERE class_id = @classId", { classId });
}

export function orgRow(db: Database, orgId: string | null | undefined): OrgRow | undefined {
  return db.get<OrgRow>("SELECT * FROM org WHERE org_id = @orgId", { orgId });
}

export function districtRow(db: Database, districtId: string | null | undefined): DistrictRow | undefined {
  return db.get<DistrictRow>("SELECT * FROM district WHERE district_id = @districtId", { districtId });
}
