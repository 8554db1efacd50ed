/*
 * Lets a school add, change and archive classes by file. It supplies the present cells of each
 * class, against which a row is judged. Judging doesn't write to the database: it leaves errors,
 * warnings and notes on the row, and a function in row.apply that makes the changes later. That
 * function uses the lists of added and removed people worked out while judging, and the limits are
 * checked on the class as it would be afterwards.
 */
import { bringClassBack } from "../../../classes/settings/archive";
import { signOutDevices } from "../../../classes/settings/sign_out_students";
import { takeStudentOut } from "../../../classes/students/roster";
import { classSettings, GRADE_LEVELS } from "../../../people/class_settings";
import { addStudents, MOST_STUDENTS, removeTeacherOf } from "../../../people/membership";
import { isHelperIn } from "../../../people/rights";
import type { ClassRow } from "../../../people/rows";
import { settingsOfNewClass } from "../../../people/school_choices";
import { ARCHIVED } from "../columns";
import { flagText, type FileRow } from "../file_row";
import { findStudent, findTeacher, listCell, namesOf, takeList, type Listed } from "./lists_of_people";
import { idsOf, type Model, type SchoolWork } from "./model";

const COLUMNS = ["Class Name", "Grade Level", "Teachers", "Students", ARCHIVED] as const;

export const classes: Model<typeof COLUMNS> = {
  noun: "class",
  idKind: "class",
  columns: COLUMNS,
  csvType: "classes_upload",
  status: { field: "import_status_code", code: "csv_updating_classes" },
  view: "classList",

  // Archived classes come only on request. The ID settles the order of classes with the same name.
  ids: ({ service: { db }, orgId }, withArchived) =>
    idsOf(
      db.all(
        `SELECT class_id AS id FROM class WHERE org_id = @orgId AND (archive_date IS NULL OR @withArchived)
         ORDER BY counted(folded(class_name)), class_id`,
        { orgId, withArchived },
      ),
    ),

  // Finds archived classes, too, so a row with FALSE under Archived can bring one back.
  cells(school, id) {
    const row = classOf(school, id);
    return (
      row && {
        "Class Name": row.class_name,
        "Grade Level": classSettings(row.settings).grade_level,
        Teachers: listCell(members(school, id, "teacher")),
        Students: listCell(members(school, id, "student")),
        [ARCHIVED]: flagText(row.archive_date !== null),
      }
    );
  },

  namesakes: ({ service: { db }, orgId }, { name }) =>
    db.column(
      "SELECT class_id FROM class WHERE org_id = @orgId AND archive_date IS NULL AND folded(class_name) = folded(@name)",
      { orgId, name },
    ),

  judge(school, row) {
    const { service, orgId, adminId } = school;
    const { db, now } = service;
    // Undefined where the name stays as it was, and apply then leaves it alone. The preview notes
    // the text before it is cut to 200 characters.
    const name = row.take("Class Name")?.slice(0, 200);
    row.name = row.present("Class Name");
    // A file without this column keeps the old name, so this refuses an emptied cell, or a new
    // class without a name.
    if (!row.value("Class Name")) row.refuse("Class Name", "Please enter a name.");
    const grade = takeGrade(row);
    const current = (role: "teacher" | "student") => (row.before ? members(school, row.id, role) : []);
    const [formerTeachers, formerStudents] = [current("teacher"), current("student")];
    // An ID of somebody who teaches the class already is answered from its own list, without
    // findTeacher.
    const teachers = takeList(row, "Teachers", formerTeachers, (typed) => {
      const own = formerTeachers.find(({ id }) => id === typed);
      return own ? [own] : findTeacher(school, typed);
    });
    const students = takeList(row, "Students", formerStudents, (typed) => findStudent(school, typed));
    // An existing class that has no teacher anyway may keep the cell empty, so its other columns
    // can still be changed.
    if (!row.value("Teachers") && (teachers.removed.length || !row.before)) {
      row.refuse("Teachers", "A class needs a teacher.");
    }
    // Counts the class as it will be: 30 students, 3 added and 5 removed make 28.
    if (formerStudents.length + students.added.length - students.removed.length > MOST_STUDENTS) {
      row.refuse("Students", `A class has room for ${MOST_STUDENTS} students.`);
    }
    // As both lists are those after the change, a student can become a teacher of the class if the
    // same row takes them out of the students.
    const teacherIds = idsAfter(formerTeachers, teachers);
    if ([...idsAfter(formerStudents, students)].some((id) => teacherIds.has(id))) {
      row.refuse("Students", "Teachers can't be students of their own class.");
    }
    for (const { id, display_name } of teachers.removed) {
      if (!isHelperIn(db, id, row.id)) continue;
      row.warn(
        "Teachers",
        `A co-teacher had added ${display_name}.`,
        "All codes and family invitations that they have given out in this class will end. It needs new ones.",
      );
    }
    if (students.removed.length) {
      row.warn(
        "Students",
        `${namesOf(lastFirst(school, row.id, students.removed))} will leave ${row.name}.`,
        "They and any connected parents will lose access to all of their Kivora data from this class. They get it back when you add them to the class again. Check that nobody has joined since you downloaded the file: who joined last is named first.",
      );
    }
    for (const { id } of [...teachers.added, ...teachers.removed]) row.reassigned.teachers.add(id);
    for (const { id } of [...students.added, ...students.removed]) row.reassigned.students.add(id);
    const isArchived = row.takeArchived();
    // For a new record take notes nothing. Without this note the row would have no outcome, and
    // problemOf would skip it.
    if (!row.before) row.note("", "New class");

    row.apply = () => {
      if (!row.before) {
        // The name is there: a new class without one was refused above, and the import doesn't
        // apply rows with errors.
        db.put("class", {
          class_id: row.id,
          org_id: orgId,
          class_name: name!,
          settings: settingsOfNewClass(db, orgId, grade ? { grade_level: grade } : {}),
          create_date: now(),
        });
      } else {
        db.change("class", {
          class_id: row.id,
          ...(name !== undefined && { class_name: name }),
          ...(grade && { settings: { grade_level: grade } }),
        });
      }
      for (const { id } of teachers.added) {
        db.put("class_member", {
          class_id: row.id,
          person_id: id,
          role: "teacher",
          join_date: now(),
          leave_date: null,
          is_guest: null,
        });
      }
      const place = { class_id: row.id, org_id: orgId };
      // New teachers are in by now, so a class whose only teacher is replaced isn't without one in
      // between.
      for (const { id } of teachers.removed) removeTeacherOf(service, place, id, adminId);
      // Students leave before others join, so that an exchange in a full class doesn't exceed the
      // limit on the way.
      for (const { id } of students.removed) takeStudentOut(service, row.id, id);
      if (students.added.length) addStudents(service, row.id, idsOf(students.added));
      // There are three cases: true archives, false brings the class back, and undefined, where
      // the row says nothing new, does neither.
      if (isArchived) {
        signOutDevices(service, row.id);
        db.change("class", { class_id: row.id, archive_date: now() });
      } else if (isArchived === false) bringClassBack(db, row.id);
    };
  },
};

/**
 * Who is in the class once the row is applied. With A and B before, C added and A removed, it
 * gives B and C. Somebody in both lists counts as removed.
 */
function idsAfter(former: Listed[], { added, removed }: Record<"added" | "removed", Listed[]>): Set<string> {
  const gone = new Set(idsOf(removed));
  return new Set(idsOf([...former, ...added]).filter((id) => !gone.has(id)));
}

/**
 * Gives the level as GRADE_LEVELS spells it, whatever the case of the typed letters. An empty or
 * unchanged cell gives nothing and is no error; an unknown level gives nothing and is refused.
 */
function takeGrade(row: FileRow): string | undefined {
  const typed = row.take("Grade Level");
  if (!typed) return undefined;
  const grade = GRADE_LEVELS.find((level) => level.toLowerCase() === typed.toLowerCase());
  if (!grade) row.refuse("Grade Level", `Please write one of these: ${GRADE_LEVELS.join(", ")}.`);
  return grade;
}

/**
 * The school is part of the condition, so the ID of another school's class finds nothing.
 */
function classOf({ service: { db }, orgId }: SchoolWork, id: string): ClassRow | undefined {
  return db.get<ClassRow>("SELECT * FROM class WHERE class_id = @id AND org_id = @orgId", { id, orgId });
}

/** Somebody who has joined since the file was made stands nowhere in it. */
function lastFirst({ service: { db } }: SchoolWork, classId: string, students: Listed[]): Listed[] {
  // The IDs travel as one JSON list, as their number varies. Those without a row in class_student
  // drop out of the answer.
  return db.all(
    `SELECT person_id AS id, display_name FROM class_student JOIN person USING (person_id)
     WHERE class_id = @classId AND person_id IN (SELECT value FROM json_each(@ids)) ORDER BY join_date DESC`,
    { classId, ids: JSON.stringify(idsOf(students)) },
  );
}

/** Without the made-up student. */
function members({ service: { db } }: SchoolWork, classId: string, role: "teacher" | "student"): Listed[] {
  // Name and then ID fix the order, so the cell reads the same as long as the members and their
  // names do.
  return db.all<Listed>(
    `SELECT person_id AS id, display_name FROM present_member JOIN person USING (person_id)
     WHERE class_id = @classId AND role = @role AND NOT is_sample
     ORDER BY folded(display_name), person_id`,
    { classId, role },
  );
}
