/*
 * Works out what importing a roster would do to a school, as a report to show and as steps to
 * carry out. planRoster matches teachers and students with the people who are there, then builds
 * classes from those matches, so the order of its calls matters. Steps for new people and classes
 * gather in one list; changes to existing people, archiving and mails in another. Matches are kept
 * under the row objects themselves, so a class has to hold the very objects that were matched
 * before. Comparing new passwords with present ones is left to a separate call.
 */
import type { ClassSettings } from "../../../src/core/records/class_settings";
import { ClassSignInMode } from "../../../src/core/records/enums";
import type { RosterClass, RosterDryRunReport } from "../../../src/core/records/school_imports";
import { tidyName, wholeName } from "../../../src/core/shared/names";
import { inSlices } from "../../core/slices";
import { newId } from "../../ids";
import { isPassword } from "../../passwords";
import { nextTurn } from "../../pauses";
import { GRADE_LEVELS } from "../../people/class_settings";
import type { Service } from "../../service";
import { taughtClasses } from "../../people/listed_teachers";
import { schoolOf } from "../people/transfers";
import { checkAccount, matchStudent, matchTeacher, note, type Matched } from "./match_people";
import type { FileClass, FileStudent, FileTeacher, RosterFile } from "./roster_file";
import type { Step } from "./import_step";
import { ARE_LEFT_OUT } from "./roster_steps";

/**
 * Going past one of these is noted in the report and doesn't stop the plan; exactly the limit
 * still passes.
 */
const MOST = { students: 100, teachers: 20, classes: 1000, classesOfTeacher: 50 };

/**
 * The size of a page, and the test for the end: a page with fewer ids is the last.
 */
const READ_AT_ONCE = 2000;

interface Choices {
  orgId: string;
  /** For classes that say nothing else. */
  defaults: Partial<ClassSettings>;
  mailsTeachers: boolean;
  archivesOthers: boolean;
}

/** Compares a roster with the school, and writes nothing. */
export async function planRoster(
  service: Service,
  { classes, teachers, students }: RosterFile,
  { orgId, defaults, mailsTeachers, archivesOthers }: Choices,
): Promise<RosterPlan> {
  const plan = new RosterPlan(service, orgId, students);
  // Gathered before the students are added, since checkAccount gets the modes of all classes that
  // a student is in. Whoever is in none has no entry here, so each student needs a class.
  const modes = await modesOfStudents(classes.values());
  await inSlices(teachers.values(), (teacher) => plan.addTeacher(teacher));
  await inSlices(students.values(), (student) => plan.addStudent(student, modes.get(student)!));
  await nextTurn();
  // Two rows with one address clash, and so does a student with the address of a teacher.
  for (const [email, keys] of keysByEmail(students.values())) {
    if (keys.length > 1 || teachers.has(email)) plan.refuseSharedEmail(email, keys);
  }
  await inSlices(classes.values(), (row) => plan.addClass(row, defaults));
  if (classes.size > MOST.classes) plan.report.errors.too_many_classes = true;
  await plan.countOthers();
  // Follows the changes to known students in the list, and carries no ids: who is archived is
  // decided when the step is taken.
  if (archivesOthers) plan.later.push({ type: "archive", byAddress: plan.byAddress });
  if (mailsTeachers) plan.mailTeachers();
  // Reads the finished counts, so it can't move above the calls that raise them.
  plan.noteKey();
  return plan;
}

export class RosterPlan {
  readonly report = emptyReport();
  /** New people and their classes, and what happens to those who are there already. */
  readonly first: Step[] = [];
  readonly later: Step[] = [];
  /** For students who have a password. */
  readonly newPasswords: { key: string; password: string; hash: string }[] = [];
  readonly #matched = new Map<FileTeacher | FileStudent, Matched>();
  /**
   * From the id of a student who is there already to the key of the row that last matched them. It
   * reveals a second row for the same person, and tells countOthers whom to pass over.
   */
  readonly #keysOfKnown = new Map<string, string>();
  /**
   * The class names from the file. A teacher without a class has no entry, and so gets no mail.
   */
  readonly #taught = new Map<FileTeacher, string[]>();
  /** The names of the classes that a teacher has now. */
  readonly #present = new Map<FileTeacher, Set<string>>();
  readonly #school: ReturnType<typeof schoolOf>;

  constructor(
    private readonly service: Service,
    private readonly orgId: string,
    private readonly students: ReadonlyMap<string, FileStudent>,
  ) {
    this.#school = schoolOf(service.db, orgId);
  }

  /** Files without a column for IDs tell students apart by their addresses. */
  get byAddress(): boolean {
    // The first student speaks for the whole file; a roster without students counts as one by
    // address.
    const [student] = this.students.values();
    return student?.studentId === undefined;
  }

  addTeacher(teacher: FileTeacher): void {
    const { service, report } = this;
    const { joins, bringsClasses = false, ...match } = matchTeacher(service, this.#school, teacher, report);
    this.#matched.set(teacher, match);
    const { personId: person_id, known } = match;
    const { email, classCount } = teacher;
    const present = known ? taughtClasses(service.db, person_id) : [];
    this.#present.set(teacher, new Set(present.map(({ class_name }) => class_name.toLowerCase())));
    // Classes in the file add to those that the teacher has: 45 there and 6 new ones make 51,
    // which is noted.
    if (classCount + present.length > MOST.classesOfTeacher) {
      note(report, "teachers_with_too_many_classes", email);
    }
    report[known ? "existing_teachers" : "new_teachers"] += 1;
    if (known) {
      if (joins) this.later.push({ type: "joins", person_id, bringsClasses });
      return;
    }
    const [first_name, last_name] = [tidyName(teacher.first_name) || email, tidyName(teacher.last_name)];
    this.first.push({ type: "teacher", person_id, email, first_name, last_name });
  }

  addStudent(student: FileStudent, modes: ReadonlySet<string>): void {
    const { service, report } = this;
    const match = matchStudent(service, this.#school, student, this.students, report);
    this.#matched.set(student, match);
    checkAccount(service, student, modes, match.known, report);
    const { personId: person_id, known, studentId, email } = match;
    const { key } = student;
    const [name] = student.names.values();
    // Without an address nobody signs in by it.
    const [password] = email || known?.email ? student.passwords : [];
    // The password is still plain text here, while takeStep reads password_hash, so the hash has
    // to be put in between.
    const account = { person_id, email, org_person_id: studentId, password };
    report[known ? "existing_students" : "new_students"] += 1;
    if (!known) {
      this.first.push({ type: "student", ...name!, ...account });
      return;
    }
    // One row may mean them by their ID, another by their address.
    const earlier = this.#keysOfKnown.get(person_id);
    if (earlier !== undefined) this.refuseSharedEmail(known.email ?? email ?? key, [earlier, key]);
    this.#keysOfKnown.set(person_id, key);
    if (password && known.password_hash) {
      this.newPasswords.push({ key, password, hash: known.password_hash });
    }
    const hasNewId = studentId !== undefined && studentId !== known.org_person_id;
    // A row that repeats what is known makes no step. An address counts as a change just for a
    // student who has none, since changeStudent keeps a present one.
    if (hasNewId || (email && !known.email) || password) this.later.push({ type: "changes", ...account });
  }

  refuseSharedEmail(email: string, keys: string[]): void {
    // A later call for the same address replaces the keys, so the full list from keysByEmail takes
    // the place of a pair noted in addStudent.
    (this.report.errors.students_with_same_email ??= {})[email] = keys;
  }

  addClass(row: FileClass, defaults: Partial<ClassSettings>): void {
    const { report } = this;
    const class_id = newId("class");
    const idsOf = (members: Iterable<FileTeacher | FileStudent>) =>
      Array.from(members, (member) => this.#matched.get(member)!.personId);
    const members = { teachers: idsOf(row.teachers), students: idsOf(row.students) };
    checkClass(row, members, report);
    const mode = [...row.modes][0] ?? defaults.student_sign_in_mode_v2;
    const grade_level = GRADE_LEVELS.find((level) => level.toLowerCase() === row.grade.toLowerCase());
    // Later spreads win: first the defaults, then what the row says. A missing mode or an unknown
    // grade spreads nothing and leaves the default.
    const settings = {
      ...defaults,
      // Whoever has an account signs in to it alike.
      ...(mode && { student_sign_in_mode_v2: mode === "email" ? ClassSignInMode.ACCOUNT_SIGN_IN : mode }),
      ...(grade_level && { grade_level }),
    };
    report.new_classes += 1;
    // A class whose name one of its teachers has already is marked, but still planned and counted
    // as new. Case makes no difference: "Math 4A" meets "math 4a". An empty grade isn't reported
    // as unknown.
    report.class_data[class_id] = {
      ...presentClass(row, mode ?? "class_code", this.#matched),
      exists_already: [...row.teachers].some((teacher) =>
        this.#present.get(teacher)!.has(row.name.toLowerCase()),
      ),
      unknown_grade: grade_level ? undefined : row.grade || undefined,
    };
    this.first.push({ type: "class", class_id, class_name: row.name, settings, ...members });
    for (const teacher of row.teachers) {
      this.#taught.set(teacher, [...(this.#taught.get(teacher) ?? []), row.name]);
    }
  }

  /** Those whom the roster leaves without a class. */
  async countOthers(): Promise<void> {
    const { warnings } = this.report;
    // The new classes aren't in the database yet, so students of the roster may still look left
    // out there. Those matched to a row are passed over for that reason.
    await inSlices(this.#studentsWithoutClass(), (personId) => {
      if (!this.#keysOfKnown.has(personId)) warnings.num_students_to_archive += 1;
    });
  }

  /** After some years a school may have more of them than students. */
  *#studentsWithoutClass(): Generator<string> {
    // Each page goes on from the last id read, so no query stays open between slices. With 4500
    // students the pages hold 2000, 2000 and 500; the third has no 2000th id, which ends the loop.
    // With exactly 2000, an empty second page ends it.
    for (let after: string | undefined = ""; after !== undefined;) {
      const ids: string[] = this.service.db.column(
        `SELECT person_id FROM org_student WHERE ${ARE_LEFT_OUT} AND person_id > @after
         ORDER BY person_id LIMIT @count`,
        { orgId: this.orgId, byAddress: this.byAddress, after, count: READ_AT_ONCE },
      );
      yield* ids;
      after = ids[READ_AT_ONCE - 1];
    }
  }

  /** A colleague who has imported the same file meanwhile leaves fewer new people, and more classes that are there. */
  noteKey(): void {
    const { new_teachers, new_students, class_data } = this.report;
    const repeated = Object.values(class_data).filter(({ exists_already }) => exists_already);
    // Two new teachers, 40 new students and 3 classes that are there already give "2-40-3".
    this.report.report_key = [new_teachers, new_students, repeated.length].join("-");
  }

  mailTeachers(): void {
    // One mail for each teacher names all their classes, whether the account is new or not, so
    // addClass has to be done with all rows.
    for (const [teacher, classNames] of this.#taught) {
      this.later.push({ type: "mail", person_id: this.#matched.get(teacher)!.personId, classNames });
    }
  }
}

/** Takes long: each comparison costs as much as a sign-in. */
export async function checkReusedPasswords({ report, newPasswords }: RosterPlan): Promise<void> {
  // The comparisons begin together and their results keep the order of newPasswords, so the index
  // finds the key again. One that throws fails the whole check.
  const areReused = await Promise.all(newPasswords.map(({ password, hash }) => isPassword(password, hash)));
  for (const [index, { key }] of newPasswords.entries()) {
    if (areReused[index]) note(report, "students_with_reused_password", key);
  }
}

function emptyReport(): RosterDryRunReport {
  return {
    new_classes: 0,
    new_teachers: 0,
    existing_teachers: 0,
    new_students: 0,
    existing_students: 0,
    class_data: {},
    report_key: "",
    errors: {},
    warnings: {
      existing_teachers_in_different_org: [],
      new_teachers_to_be_added_warnings: [],
      students_with_multiple_names: {},
      students_reusing_email_and_overwriting_id: [],
      students_with_emails_of_others: [],
      students_with_other_names: [],
      new_students_with_known_names: [],
      num_students_to_archive: 0,
    },
  };
}

function keysByEmail(students: Iterable<FileStudent>): Map<string, string[]> {
  const keys = new Map<string, string[]>();
  for (const { key, emails } of students) {
    for (const email of emails) keys.set(email, [...(keys.get(email) ?? []), key]);
  }
  return keys;
}

async function modesOfStudents(classes: Iterable<FileClass>): Promise<Map<FileStudent, Set<string>>> {
  const modes = new Map<FileStudent, Set<string>>();
  await inSlices(classes, (row) => {
    for (const student of row.students) {
      const known = modes.get(student) ?? new Set();
      for (const mode of row.modes) known.add(mode);
      modes.set(student, known);
    }
  });
  return modes;
}

function checkClass(
  { name, teachers, students, modes }: FileClass,
  ids: Record<"teachers" | "students", string[]>,
  report: RosterDryRunReport,
): void {
  if (students.size > MOST.students) note(report, "classes_with_too_many_students", name);
  if (teachers.size > MOST.teachers) note(report, "classes_with_too_many_teachers", name);
  if (modes.size > 1) note(report, "classes_with_too_many_sign_in_modes", name);
  const addresses = new Set(Array.from(teachers, ({ email }) => email.toLowerCase()));
  // Ids meet when both rows were matched to one person; addresses also catch a student who was
  // given a different id.
  const isBoth =
    ids.students.some((id) => ids.teachers.includes(id)) ||
    [...students].some(({ emails }) => [...emails].some((email) => addresses.has(email)));
  if (isBoth) note(report, "classes_where_teacher_is_student", name);
}

function presentClass(
  { name, teachers, students, repeatedIds }: FileClass,
  student_sign_in_mode: string,
  matched: Map<FileTeacher | FileStudent, Matched>,
): RosterClass {
  return {
    class_name: name,
    student_sign_in_mode,
    teachers: Array.from(teachers, (teacher) => {
      const called = wholeName(teacher);
      return called ? `${called} (${teacher.email})` : teacher.email;
    }),
    students: Array.from(students, (student) => {
      const { known } = matched.get(student)!;
      return known
        ? { name: known.display_name, status: "Existing student" }
        : { name: [...student.names.keys()][0]!, status: "New student" };
    }),
    errors: { repeated_student_ids: [...repeatedIds] },
  };
}
