/*
 * Turns rows of classes, students, teachers and folders into the records that a viewer receives,
 * fuller for those who manage the class. presentClass settles that question once as isManaged and
 * passes it down through studentsFor and presentStudents to presentStudent, and through
 * presentTeachers to presentAdult, where fields are added accordingly. presentClassSummary is the
 * short form for lists of classes. The smaller lookups, such as parents, running classes and last
 * sign-in, feed these records and are partly exported for use elsewhere. Whether somebody may see
 * the class at all is not decided here.
 */
import type { ClassSummary } from "../../src/core/records/account";
import type {
  ClassFolder,
  ClassInfo,
  ClassSetup,
  ClassTeacher,
  StudentRecord,
} from "../../src/core/records/class_info";
import type { Database } from "../database/database";
import type { Session } from "../rights";
import type { Service } from "../service";
import { codeImageUrl, shownCode } from "./class_codes";
import { classSettings, settingsFor, SKILL_COLORS } from "./class_settings";
import { isOpenToFamilies } from "./families/access";
import { photoUrl } from "./icons";
import { list } from "../http/record_list";
import { outsideIds, presentRosterIds } from "./roster_ids";
import type { ClassRow, PersonRow } from "./rows";
import { isFamilyOf, isStudentOf, managesClass, readsJournalIn } from "./rights";
import { themeOf } from "./themes";

/** Those whom a teacher has let in. */
export function parentsOf(db: Database, childId: string): string[] {
  return db.column("SELECT parent_id FROM connected_family WHERE child_id = @childId", {
    childId,
  });
}

/**
 * Works from a row that the caller already has, so listing many classes needs no second lookup of
 * them. Teachers are presented as to a stranger, without e-mail addresses or the mark of a helper,
 * even if the viewer manages the class.
 */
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

/** What its teachers have written and chosen. For some viewers other settings hold than are stored. */
export function presentSetup(
  db: Database,
  row: ClassRow,
  settings = classSettings(row.settings),
): ClassSetup {
  // Takes the icon and the theme's id out, so that spreading the choices doesn't pass them on: the
  // theme goes out resolved, and presentClass adds the icon itself.
  const { icon: _, theme_id, ...choices } = settings;
  // The computed fields come after the spread, so they win over a setting of the same name. Colors
  // run from a rating of 0 up to the scale, hence the 1: a scale of 5 takes the six entries 0 to
  // 5. The stored scheme must be a key of SKILL_COLORS, or slice would throw.
  return {
    class_id: row.class_id,
    name: row.class_name,
    ...choices,
    parent_access: isOpenToFamilies(db, row.class_id),
    theme: themeOf(theme_id),
    skills_color_scheme_colors: SKILL_COLORS[choices.skills_color_scheme_id]!.slice(
      0,
      choices.skills_rating_scale + 1,
    ),
  };
}

/** A class as the viewer may see it: sign-in codes, e-mail addresses and roster ids are for those who manage it. */
export function presentClass(service: Service, row: ClassRow, session: Session | null): ClassInfo {
  const { db } = service;
  const { class_id, org_id } = row;
  // Both halves count: on the device of a class, even the picked name of a teacher gets the plain
  // view. When this is true there is also a session with a person, which the sign-in code below
  // relies on.
  const isManaged = managesClass(db, session?.personId, class_id) && session?.kind === "person";
  const settings = isManaged ? classSettings(row.settings) : settingsFor(db, session, row);
  // May be shortened for families, whereas num_students below counts the whole class: a parent of
  // one child among 20 gets one record and the number 20.
  const students = studentsFor(service, class_id, session, isManaged);
  const overrides = db.all<{ flag: string; value: string }>(
    "SELECT flag, value FROM feature_flag WHERE scope_id = @class_id",
    { class_id },
  );
  // Spreading false or 0 adds nothing, so for other viewers the fields of managers are absent
  // rather than empty, as are the flag overrides when there are none. num_with_access counts
  // distinct parents: somebody with two children in the class counts once.
  return {
    ...presentSetup(db, row, settings),
    org_id,
    archived: row.archive_date !== null,
    create_date: row.create_date,
    student_sign_in_mode: settings.student_sign_in_mode_v2,
    icon_id: settings.icon,
    icon_url: photoUrl(service, settings.icon),
    students: list(students),
    teachers: list(presentTeachers(service, class_id, isManaged)),
    class_tag_list: list(presentFolders(db, class_id)),
    num_students: db.count(`SELECT count(*) FROM class_student WHERE class_id = @class_id`, { class_id }),
    num_with_access: db.count(
      `SELECT count(DISTINCT parent_id) FROM class_student JOIN connected_family ON child_id = person_id
       WHERE class_id = @class_id`,
      { class_id },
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
      qr_code_url:
        row.archive_date === null
          ? codeImageUrl(service, shownCode(service, "qr", class_id, session.personId))
          : undefined,
      pending_parent_signup_count: countPendingFamilies(db, class_id),
      ...presentRosterIds(db, class_id),
      google_course_id: row.google_course_id ?? undefined,
    }),
  };
}

/** What their school and its rosters call a student is nothing for those who only have them in a class besides. */
export const AS_GUEST = { org_person_id: undefined, clever_ids: undefined, classlink_ids: undefined };

/** Their other classes are known where somebody looks after them. */
export function presentStudents(service: Service, classId: string, isManaged: boolean): StudentRecord[] {
  const { db } = service;
  // Stays empty for those who don't manage the class, without a query. That does no harm, as the
  // check below asks isManaged first.
  const lookedAfter = new Set(
    isManaged ? db.column("SELECT person_id FROM home_class WHERE class_id = @classId", { classId }) : [],
  );
  // The guest fields must be spread last to overwrite what presentStudent has filled in. A student
  // of classes A and B whom only B looks after shows in A with attends_ids of just A and without
  // roster ids.
  return db
    .all<PersonRow>(
      `SELECT person.* FROM class_student JOIN person USING (person_id)
       WHERE class_id = @classId ORDER BY folded(display_name)`,
      { classId },
    )
    .map((row) => ({
      ...presentStudent(service, row, isManaged),
      ...(isManaged && !lookedAfter.has(row.person_id) && { ...AS_GUEST, attends_ids: [classId] }),
    }));
}

/** Those whom the viewer may know: families see no child of the class but their own. */
export function studentsFor(
  service: Service,
  classId: string,
  session: Session | null,
  isManaged: boolean,
): StudentRecord[] {
  const { db } = service;
  const students = presentStudents(service, classId, isManaged);
  const personId = session?.personId;
  // Managing is asked again because isManaged is also false for a manager's name on the device of
  // a class. A parent who teaches or learns in the class as well isn't cut down to their own
  // children.
  const isFamily =
    !isManaged &&
    readsJournalIn(db, personId, classId) &&
    !managesClass(db, personId, classId) &&
    !isStudentOf(db, personId, classId);
  return isFamily ? students.filter(({ person_id }) => isFamilyOf(db, personId, person_id)) : students;
}

/**
 * The managers' part costs several queries per student, so a long list multiplies them. Its
 * last_seen_time is taken across classes, as no place is passed.
 */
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
  // An aggregate without GROUP BY gives one row even when nothing matches, so the row can be
  // relied on; its time is null then, which becomes undefined below.
  const { time } = db.get<{ time: number | null }>(
    "SELECT max(last_date) AS time FROM presence WHERE person_id = @personId",
    { personId },
  )!;
  return time ?? undefined;
}

/**
 * On the devices of a class nobody signs in: there a student was seen when something new came of them. Beside their posts of one
 * class, what came before it or elsewhere says nothing.
 */
export function studentLastSeen(db: Database, studentId: string, place?: ClassRow): number | undefined {
  // Without a place, the missing class_id opens the filter of the query to items of other classes,
  // and the 0 lets a sign-in of whatever date count.
  const { class_id, create_date = 0 } = place ?? {};
  const latest = db.count(
    `SELECT max(create_date) FROM item_person JOIN item USING (item_id)
     WHERE person_id = @studentId AND is_listed = 1 AND (@class_id IS NULL OR class_id = @class_id)`,
    { studentId, class_id },
  );
  const signIn = lastSignIn(db, studentId) ?? 0;
  // With a class created at 500, a sign-in at 300 counts as 0, so a post there at 700 gives 700,
  // and no post gives undefined. Without the class, the same sign-in would give 300.
  return Math.max(signIn < create_date ? 0 : signIn, latest) || undefined;
}

/** Those that have not ended, oldest first. */
export function classesOfStudent(db: Database, studentId: string): ClassRow[] {
  return db.all<ClassRow>(
    `SELECT class.* FROM class_student JOIN class USING (class_id)
     WHERE person_id = @studentId AND archive_date IS NULL
     ORDER BY class.create_date`,
    { studentId },
  );
}

export function presentTeachers(service: Service, classId: string, isManaged: boolean): ClassTeacher[] {
  // The order is by joining, and the name settles ties. SQL gives is_helper as 0 or 1; spreading
  // the 0 adds no key, so the mark appears for helpers alone, and just to managers.
  return service.db
    .all<PersonRow & { is_helper: number }>(
      `SELECT person.*, person_id IN (SELECT person_id FROM class_helper WHERE class_id = @classId) AS is_helper
       FROM class_teacher JOIN person USING (person_id)
       WHERE class_id = @classId ORDER BY join_date, display_name`,
      { classId },
    )
    .map((row) => ({
      ...presentAdult(service, row, isManaged),
      ...(isManaged && row.is_helper && { is_helper: true }),
    }));
}

export function presentAdult(service: Service, row: PersonRow, withEmail: boolean): ClassTeacher {
  return {
    person_id: row.person_id,
    display_name: row.display_name,
    profile_photo_url: photoUrl(service, row.photo),
    ...(withEmail && { email: row.email ?? undefined }),
  };
}

/** What everybody sees of a folder. */
export const FOLDER_COLUMNS = "tag_id, tag_name, tag_color";

function presentFolders(db: Database, classId: string): ClassFolder[] {
  // The count is a subquery, not a join, so that a folder without shown items is still listed,
  // with 0. Items that shown_item leaves out don't count.
  return db.all<ClassFolder>(
    `SELECT ${FOLDER_COLUMNS}, (
       SELECT count(*) FROM item_tag JOIN shown_item USING (item_id)
       WHERE item_tag.tag_id = class_tag.tag_id) AS count
     FROM class_tag WHERE class_id = @classId ORDER BY create_date DESC`,
    { classId },
  );
}

/** Family members who wait for the teacher to let them in. */
export function countPendingFamilies(db: Database, classId: string): number {
  // Goes by home_class, so a family waits just in classes that look after the child. It counts
  // pairs of adult and child: somebody waiting for two siblings in the class counts twice, unlike
  // in num_with_access.
  return db.count(
    `SELECT count(*) FROM home_class JOIN family ON child_id = person_id
     WHERE class_id = @classId AND approved = 0`,
    { classId },
  );
}
