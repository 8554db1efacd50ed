import type { ClassSettings } from "../../../src/core/records/school";
import type { RosterClass, RosterDryRunReport } from "../../../src/core/records/school_imports";
import { nameParts, tidyName } from "../../classes/students/new_students";
import { inSlices } from "../../core/slices";
import { newId } from "../../ids";
import { isPassword } from "../../passwords";
import { GRADE_LEVELS } from "../../school/class_settings";
import type { Service } from "../../service";
import { ARE_OLD } from "../people/old_students";
import { taughtClasses } from "../people/school_teachers";
import { schoolOf } from "../people/transfers";
import { checkAccount, matchStudent, matchTeacher, note, type Matched } from "./match_people";
import type { FileClass, FileStudent, FileTeacher, RosterFile } from "./roster_file";
import { inLanes } from "./roster_passwords";
import type { Step } from "./roster_steps";

const MOST = { students: 100, teachers: 20, classes: 1000, classesOfTeacher: 50 };

interface Choices {
  orgId: string;
  /** For classes that say nothing else. */
  defaults: Partial<ClassSettings>;
  mailsTeachers: boolean;
  archivesOthers: boolean;
}

export interface RosterPlan {
  report: RosterDryRunReport;
  steps: Step[];
  /** Students whom the file gives a password, beside the one that they have. */
  newPasswords: { key: string; password: string; hash: string }[];
}

/** Compares a roster with the school, and writes nothing. */
export async function planRoster(
  service: Service,
  { classes, teachers, students }: RosterFile,
  { orgId, defaults, mailsTeachers, archivesOthers }: Choices,
): Promise<RosterPlan> {
  const { db } = service;
  const school = schoolOf(db, orgId);
  const report = emptyReport();
  const [people, others, newPasswords]: [Step[], Step[], RosterPlan["newPasswords"]] = [[], [], []];
  const matched = new Map<FileTeacher | FileStudent, Matched>();
  const keysOfKnown = new Map<string, string>();
  const modes = modesOfStudents(classes.values());

  await inSlices(teachers.values(), (teacher) => {
    const { joins, bringsClasses = false, ...match } = matchTeacher(service, school, teacher, report);
    const { personId: person_id, known } = match;
    matched.set(teacher, match);
    const { email, classCount } = teacher;
    const [first_name, last_name] = [tidyName(teacher.first_name), tidyName(teacher.last_name)];
    const presentCount = known ? taughtClasses(db, person_id).length : 0;
    if (classCount + presentCount > MOST.classesOfTeacher)
      note(report, "teachers_with_too_many_classes", email);
    report[known ? "existing_teachers" : "new_teachers"] += 1;
    if (!known)
      people.push({ type: "teacher", person_id, email, first_name: first_name || email, last_name });
    else if (joins) others.push({ type: "joins", person_id, bringsClasses });
  });

  await inSlices(students.values(), (student) => {
    const match = matchStudent(service, school, student, report);
    const { personId: person_id, known } = match;
    matched.set(student, match);
    // One row may mean them by their ID, another by their address.
    const earlier = known && keysOfKnown.get(person_id);
    if (earlier) (report.errors.students_with_same_email ??= {})[known.email!] = [earlier, student.key];
    if (known) keysOfKnown.set(person_id, student.key);
    checkAccount(service, student, modes.get(student)!, known, report);
    report[known ? "existing_students" : "new_students"] += 1;
    const [[name], [email], [password]] = [[...student.names], [...student.emails], [...student.passwords]];
    const account = { person_id, email, org_person_id: student.studentId, password };
    if (!known) {
      people.push({ type: "student", ...nameParts(name!), ...account });
      return;
    }
    if (password && known.password_hash) {
      newPasswords.push({ key: student.key, password, hash: known.password_hash });
    }
    const hasNewId = student.studentId !== undefined && student.studentId !== known.org_person_id;
    if (hasNewId || (email && !known.email) || password) others.push({ type: "changes", ...account });
  });

  for (const [email, keys] of keysByEmail(students.values())) {
    if (keys.length > 1 || teachers.has(email)) (report.errors.students_with_same_email ??= {})[email] = keys;
  }
  if (classes.size > MOST.classes) report.errors.too_many_classes = true;
  const taught = new Map<FileTeacher, string[]>();
  await inSlices(classes.values(), (row) => {
    const classId = newId("class");
    const idsOf = (members: Iterable<FileTeacher | FileStudent>) =>
      Array.from(members, (member) => matched.get(member)!.personId);
    const members = { teachers: idsOf(row.teachers), students: idsOf(row.students) };
    checkClass(row, members, report);
    report.new_classes += 1;
    const mode = [...row.modes][0] ?? defaults.student_sign_in_mode_v2;
    report.class_data[classId] = presentClass(row, mode ?? "class_code", matched);
    const grade_level = GRADE_LEVELS.find((level) => level.toLowerCase() === row.grade.toLowerCase());
    const settings = {
      ...defaults,
      ...(mode && { student_sign_in_mode_v2: mode }),
      ...(grade_level && { grade_level }),
    };
    people.push({ type: "class", class_id: classId, class_name: row.name, settings, ...members });
    for (const teacher of row.teachers) taught.set(teacher, [...(taught.get(teacher) ?? []), row.name]);
  });

  const present = new Set(Array.from(matched.values(), ({ personId }) => personId));
  const old = db.all<{ person_id: string }>(`SELECT person_id FROM org_student WHERE ${ARE_OLD}`, { orgId });
  report.warnings.num_students_to_archive = old.filter(({ person_id }) => !present.has(person_id)).length;
  if (archivesOthers) others.push({ type: "archive" });
  if (mailsTeachers) {
    for (const [teacher, classNames] of taught) {
      others.push({ type: "mail", person_id: matched.get(teacher)!.personId, classNames });
    }
  }
  return { report, steps: [...people, ...others], newPasswords };
}

/** Takes long: each comparison costs as much as a sign-in. */
export async function checkReusedPasswords({ report, newPasswords }: RosterPlan): Promise<void> {
  await inLanes(newPasswords, async ({ key, password, hash }) => {
    if (await isPassword(password, hash)) note(report, "students_with_reused_password", key);
  });
}

function emptyReport(): RosterDryRunReport {
  return {
    ...{ new_classes: 0, new_teachers: 0, existing_teachers: 0, new_students: 0, existing_students: 0 },
    ...{ class_data: {}, errors: {} },
    warnings: {
      ...{ existing_teachers_in_different_org: [], new_teachers_to_be_added_warnings: [] },
      ...{ students_with_multiple_names: {}, students_reusing_email_and_overwriting_id: [] },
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

function modesOfStudents(classes: Iterable<FileClass>): Map<FileStudent, Set<string>> {
  const modes = new Map<FileStudent, Set<string>>();
  for (const row of classes) {
    for (const student of row.students) {
      const known = modes.get(student) ?? new Set();
      for (const mode of row.modes) known.add(mode);
      modes.set(student, known);
    }
  }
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
    ...{ class_name: name, student_sign_in_mode },
    teachers: Array.from(teachers, ({ first_name, last_name, email }) =>
      first_name || last_name ? `${`${first_name} ${last_name}`.trim()} (${email})` : email,
    ),
    students: Array.from(students, (student) => ({
      name: [...student.names][0]!,
      status: matched.get(student)!.known ? "Existing student" : "New student",
    })),
    errors: { repeated_student_ids: [...repeatedIds] },
  };
}
