import type {
  AuthUser,
  ChildSummary,
  ClassSummary,
  RecordList,
  RoleName,
} from "../../src/core/records/account";
import type {
  ClassFolder,
  ClassInfo,
  ClassTeacher,
  OrgSummary,
  SchoolRecord,
  StudentRecord,
} from "../../src/core/records/school";
import { seenHints } from "../console/hints";
import type { Database } from "../database/database";
import type { Session } from "../rights";
import type { Service } from "../service";
import { classCode, codeImageUrl } from "./class_codes";
import { classSettings, settingsFor, SKILL_COLORS } from "./class_settings";
import { IS_OPEN_TO_FAMILIES, isOpenToFamilies } from "./family_access";
import { photoUrl } from "./icons";
import { managesClass } from "./rights";
import { themeOf } from "./themes";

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

/** SQL for what strangers may call somebody. Some have only a whole name. */
export const FIRST_NAME =
  "coalesce(nullif(first_name, ''), substr(display_name, 1, instr(display_name || ' ', ' ') - 1))";

export function list<Item>(objects: Item[]): RecordList<Item> {
  return { objects };
}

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

export function classRow(db: Database, classId: string): ClassRow | undefined {
  return db.get<ClassRow>("SELECT * FROM class WHERE class_id = @classId", { classId });
}

/** What the person is, in the order in which the app offers the roles. */
export function rolesOf(db: Database, personId: string): RoleName[] {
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
  const roles = db.all<{ role: string }>(
    `SELECT role FROM person_role WHERE person_id = @personId
     UNION SELECT role FROM class_member WHERE person_id = @personId AND leave_date IS NULL
     UNION SELECT 'parent' FROM family WHERE parent_id = @personId`,
    { personId },
  );
  return names.filter((name) => roles.some(({ role }) => role === name));
}

/** The signed-in person as they see themselves, with everything they belong to. */
export function presentAuthUser(service: Service, personId: string, session?: Session): AuthUser {
  const { db } = service;
  const person = personRow(db, personId)!;
  const settings = JSON.parse(person.settings) as { theme_id?: string; push_notification_enabled?: boolean };
  const classes = db.all<ClassRow & { role: string }>(
    `SELECT class.*, role FROM class_member JOIN class USING (class_id)
     WHERE person_id = @personId AND leave_date IS NULL ORDER BY class.create_date`,
    { personId },
  );
  const teaches = classes.filter(({ role, archive_date }) => role === "teacher" && !archive_date);
  const attends = classes.filter(({ role, archive_date }) => role === "student" && !archive_date);
  const archived = (wanted: string) =>
    classes
      .filter(({ role, archive_date }) => role === wanted && archive_date)
      .map(({ class_id }) => class_id);
  const children = presentChildren(service, personId);
  const familyClasses = db.all<ClassRow>(
    `SELECT DISTINCT class.* FROM family
     JOIN class_member ON person_id = child_id AND role = 'student' AND leave_date IS NULL
     JOIN class USING (class_id)
     WHERE parent_id = @personId AND approved = 1 AND archive_date IS NULL
       AND ${IS_OPEN_TO_FAMILIES}
     ORDER BY class.create_date`,
    { personId },
  );
  const schools = db.all<OrgRow>(
    `SELECT org.* FROM person_role JOIN org ON org_id = scope_id
     WHERE person_id = @personId AND role = 'org_admin' ORDER BY name`,
    { personId },
  );
  const districts = presentDistricts(db, personId);
  const schoolsOf = (rows: ClassRow[]) => [...new Set(rows.flatMap(({ org_id }) => org_id ?? []))];
  return {
    person_id: personId,
    display_name: person.display_name,
    first_name: person.first_name,
    last_name: person.last_name,
    email: person.email ?? undefined,
    profile_photo_url: photoUrl(service, person.photo),
    roles: rolesOf(db, personId),
    language: person.language,
    theme: themeOf(settings.theme_id),
    push_notification_enabled: settings.push_notification_enabled ?? true,
    create_date: person.create_date,
    seen_feature_nux: seenHints(db, personId),
    ambassador_application_received_date: db.get<{ create_date: number }>(
      "SELECT create_date FROM ambassador_application WHERE person_id = @personId",
      { personId },
    )?.create_date,
    account_type: person.account_type ?? undefined,
    has_third_party_roster_ids: outsideIds(db, personId, "clever", "classlink").length > 0,
    is_home_learning_session: session?.method === "home_learning",
    current_session_type: session?.isLti ? "session/lti_user" : "session/user",
    teaches: list(
      teaches.map((row) => ({
        ...presentClassSummary(service, row),
        google_course_id: outsideIds(db, row.class_id, "google")[0],
        num_students: db.count(
          "SELECT count(*) FROM class_member WHERE class_id = @class_id AND role = 'student' AND leave_date IS NULL",
          { class_id: row.class_id },
        ),
      })),
    ),
    teaches_ids: teaches.map(({ class_id }) => class_id),
    archived_teaches_ids: archived("teacher"),
    attends: list(attends.map((row) => presentClassSummary(service, row))),
    attends_ids: attends.map(({ class_id }) => class_id),
    archived_attends_ids: archived("student"),
    children: list(children),
    children_ids: children.map(({ person_id }) => person_id),
    access_to_classes: list(familyClasses.map((row) => presentClassSummary(service, row))),
    access_to_classes_ids: familyClasses.map(({ class_id }) => class_id),
    org_admin_orgs: list(schools.map(presentOrgSummary)),
    org_admin_org_ids: schools.map(({ org_id }) => org_id),
    org_teaches_orgs_ids: taughtSchools(db, personId).map(({ org_id }) => org_id),
    org_family_org_ids: schoolsOf(familyClasses),
    student_active_org_ids: schoolsOf(attends),
    district_admin_districts: list(districts),
    district_admin_district_ids: districts.map(({ district_id }) => district_id),
  };
}

function presentChildren(service: Service, parentId: string): ChildSummary[] {
  const { db } = service;
  return db
    .all<PersonRow>(
      `SELECT person.* FROM family JOIN person ON person_id = child_id
       WHERE parent_id = @parentId AND approved = 1 ORDER BY family.create_date, display_name`,
      { parentId },
    )
    .map((child) => {
      const classes = classesOfStudent(db, child.person_id);
      return {
        person_id: child.person_id,
        display_name: child.display_name,
        first_name: child.first_name,
        last_name: child.last_name,
        profile_photo_url: photoUrl(service, child.photo),
        attends: list(classes.map(({ class_id, class_name }) => ({ class_id, name: class_name }))),
        attends_ids: classes.map(({ class_id }) => class_id),
        parent_ids: parentsOf(db, child.person_id),
      };
    });
}

/** Those whom a teacher has let in. */
function parentsOf(db: Database, childId: string): string[] {
  return db
    .all<{ parent_id: string }>("SELECT parent_id FROM family WHERE child_id = @childId AND approved = 1", {
      childId,
    })
    .map(({ parent_id }) => parent_id);
}

function presentDistricts(db: Database, personId: string) {
  return db
    .all<{ district_id: string; name: string }>(
      `SELECT district_id, name FROM person_role JOIN district ON district_id = scope_id
       WHERE person_id = @personId AND role = 'district_admin' ORDER BY name`,
      { personId },
    )
    .map((district) => ({
      ...district,
      school_ids: db
        .all<{ org_id: string }>("SELECT org_id FROM org WHERE district_id = @district_id ORDER BY name", {
          district_id: district.district_id,
        })
        .map(({ org_id }) => org_id),
    }));
}

/** The schools that list the person as a teacher or whose classes they teach. */
export function taughtSchools(db: Database, personId: string): OrgRow[] {
  return db.all<OrgRow>(
    `SELECT * FROM org WHERE org_id IN (
       SELECT scope_id FROM person_role WHERE person_id = @personId AND role = 'teacher'
       UNION SELECT org_id FROM class_member JOIN class USING (class_id)
         WHERE person_id = @personId AND role = 'teacher' AND leave_date IS NULL AND archive_date IS NULL)
     ORDER BY name`,
    { personId },
  );
}

export function presentOrgSummary({ org_id, name, district_id, settings }: OrgRow): OrgSummary {
  const { teacher_historic_data_access = true } = JSON.parse(settings) as Partial<OrgSummary>;
  return { org_id, name, district_id, teacher_historic_data_access };
}

export function presentClassSummary(service: Service, row: ClassRow): ClassSummary {
  const settings = classSettings(row.settings);
  return {
    class_id: row.class_id,
    name: row.class_name,
    org_id: row.org_id,
    icon_url: photoUrl(service, settings.icon),
    grade_level: settings.grade_level,
    student_sign_in_mode: settings.student_sign_in_mode_v2,
    theme: themeOf(settings.theme_id),
    teachers: list(presentTeachers(service, row.class_id, false)),
  };
}

/** A class as the viewer may see it: sign-in codes, e-mail addresses and roster ids are for those who manage it. */
export function presentClass(service: Service, row: ClassRow, session: Session | null): ClassInfo {
  const { db } = service;
  const { class_id, org_id } = row;
  const isManaged = managesClass(db, session?.personId, class_id) && session?.kind === "person";
  const { icon, theme_id, ...settings } = isManaged
    ? classSettings(row.settings)
    : settingsFor(db, session, row);
  const students = presentStudents(service, class_id, isManaged);
  const overrides = db.all<{ flag: string; value: string }>(
    "SELECT flag, value FROM feature_flag WHERE scope_id = @class_id",
    { class_id },
  );
  return {
    class_id,
    name: row.class_name,
    org_id,
    archived: row.archive_date !== null,
    create_date: row.create_date,
    ...settings,
    parent_access: isOpenToFamilies(db, class_id),
    student_sign_in_mode: settings.student_sign_in_mode_v2,
    icon_id: icon,
    icon_url: photoUrl(service, icon),
    theme: themeOf(theme_id),
    students: list(students),
    teachers: list(presentTeachers(service, class_id, isManaged)),
    class_tag_list: list(presentFolders(db, class_id)),
    num_students: students.length,
    num_with_access: db.count(
      `SELECT count(DISTINCT parent_id) FROM class_member JOIN family ON child_id = person_id
       WHERE class_id = @class_id AND role = 'student' AND leave_date IS NULL AND approved = 1`,
      { class_id },
    ),
    skills_color_scheme_colors: SKILL_COLORS[settings.skills_color_scheme_id]!.slice(
      0,
      settings.skills_rating_scale + 1,
    ),
    blog_id:
      db.get<{ blog_id: string }>("SELECT blog_id FROM blog WHERE class_id = @class_id", { class_id })
        ?.blog_id ?? null,
    connected_blog_count: db.count("SELECT count(*) FROM connected_blog WHERE class_id = @class_id", {
      class_id,
    }),
    hide_web_blog_settings: false,
    // Whichever platform it is, the page knows them all by this name.
    connected_lms_names: db.has("SELECT 1 FROM lms_course WHERE class_id = @class_id", { class_id })
      ? ["canvas"]
      : [],
    ...(overrides.length && {
      feature_flag_class_overrides: Object.fromEntries(
        overrides.map(({ flag, value }) => [flag, JSON.parse(value)]),
      ),
    }),
    ...(isManaged && {
      qr_code_url: codeImageUrl(service, classCode(service, "qr", class_id)),
      pending_parent_signup_count: countPendingFamilies(db, class_id),
      clever_ids: outsideIds(db, class_id, "clever"),
      classlink_ids: outsideIds(db, class_id, "classlink"),
      google_course_id: outsideIds(db, class_id, "google")[0],
    }),
  };
}

export function presentStudents(service: Service, classId: string, isManaged: boolean): StudentRecord[] {
  return service.db
    .all<PersonRow>(
      `SELECT person.* FROM class_member JOIN person USING (person_id)
       WHERE class_id = @classId AND role = 'student' AND leave_date IS NULL ORDER BY display_name COLLATE NOCASE`,
      { classId },
    )
    .map((row) => presentStudent(service, row, isManaged));
}

export function presentStudent(service: Service, row: PersonRow, isManaged: boolean): StudentRecord {
  return {
    person_id: row.person_id,
    display_name: row.display_name,
    profile_photo_url: photoUrl(service, row.photo),
    is_sample_student: Boolean(row.is_sample),
    ...(isManaged && {
      profile_photo_id: row.photo ?? undefined,
      first_name: row.first_name,
      last_name: row.last_name,
      email: row.email ?? undefined,
      org_person_id: row.org_person_id ?? undefined,
      clever_ids: outsideIds(service.db, row.person_id, "clever"),
      classlink_ids: outsideIds(service.db, row.person_id, "classlink"),
      integration_type: row.account_type ?? undefined,
      attends_ids: classesOfStudent(service.db, row.person_id).map(({ class_id }) => class_id),
      parent_ids: parentsOf(service.db, row.person_id),
      last_seen_time: studentLastSeen(service.db, row.person_id),
    }),
  };
}

export function lastSignIn(db: Database, personId: string): number | undefined {
  const { time } = db.get<{ time: number | null }>(
    "SELECT max(last_used) AS time FROM session WHERE person_id = @personId",
    { personId },
  )!;
  return time ?? undefined;
}

/** On the devices of a class nobody signs in: there a student was seen when something new came of them. */
export function studentLastSeen(db: Database, studentId: string): number | undefined {
  const latest = db.count(
    `SELECT max(create_date) FROM item_person JOIN item USING (item_id)
     WHERE person_id = @studentId AND is_listed = 1`,
    { studentId },
  );
  return Math.max(lastSignIn(db, studentId) ?? 0, latest) || undefined;
}

/** Those that have not ended, oldest first. */
export function classesOfStudent(db: Database, studentId: string): ClassRow[] {
  return db.all<ClassRow>(
    `SELECT class.* FROM class_member JOIN class USING (class_id)
     WHERE person_id = @studentId AND role = 'student' AND leave_date IS NULL AND archive_date IS NULL
     ORDER BY class.create_date`,
    { studentId },
  );
}

export function presentTeachers(service: Service, classId: string, isManaged: boolean): ClassTeacher[] {
  return service.db
    .all<PersonRow>(
      `SELECT person.* FROM class_member JOIN person USING (person_id)
       WHERE class_id = @classId AND role = 'teacher' AND leave_date IS NULL ORDER BY join_date, display_name`,
      { classId },
    )
    .map((row) => presentAdult(service, row, isManaged));
}

export function presentAdult(service: Service, row: PersonRow, withEmail: boolean): ClassTeacher {
  return {
    person_id: row.person_id,
    display_name: row.display_name,
    profile_photo_url: photoUrl(service, row.photo),
    ...(withEmail && { email: row.email ?? undefined }),
  };
}

function presentFolders(db: Database, classId: string): ClassFolder[] {
  return db.all<ClassFolder>(
    `SELECT tag_id, tag_name, tag_color, (
       SELECT count(*) FROM item_tag JOIN item USING (item_id)
       WHERE item_tag.tag_id = class_tag.tag_id AND approval_status = 1 AND is_private = 0) AS count
     FROM class_tag WHERE class_id = @classId ORDER BY create_date DESC`,
    { classId },
  );
}

/** Family members who wait for the teacher to let them in. */
export function countPendingFamilies(db: Database, classId: string): number {
  return db.count(
    `SELECT count(*) FROM class_member JOIN family ON child_id = person_id
     WHERE class_id = @classId AND role = 'student' AND leave_date IS NULL AND approved = 0`,
    { classId },
  );
}

export function outsideIds(db: Database, ownerId: string, ...providers: string[]): string[] {
  return providers.flatMap((provider) =>
    db
      .all<{ outside_id: string }>(
        "SELECT outside_id FROM outside_id WHERE owner_id = @ownerId AND provider = @provider ORDER BY outside_id",
        { ownerId, provider },
      )
      .map(({ outside_id }) => outside_id),
  );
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
  is_closed: number;
  create_date: number | null;
}

export function presentSchoolRecord(db: Database, row: SchoolRecordRow): SchoolRecord {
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
