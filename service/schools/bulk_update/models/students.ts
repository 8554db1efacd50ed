/*
 * Describes a school's students to the bulk update: who is listed, what their cells show, whom a
 * row without an ID means and what a row changes. judge goes through names, student ID, address
 * and archiving, and puts refusals, warnings and notes on the row. The writing is left to two
 * functions that it sets on the row: giveUp frees an old student ID, and apply saves the person,
 * their place at the school and their archiving. Student IDs and addresses may pass from one
 * student to another within the same file.
 */
import { folded } from "../../../../src/core/shared/search_text";
import { wholeName } from "../../../../src/core/shared/names";
import type { Tables } from "../../../database/tables";
import { othersWithStudentId } from "../../../people/student_ids";
import { rolesOf } from "../../../people/roles";
import { personRow, type PersonRow } from "../../../people/rows";
import { isUntouchedStudent } from "../../../people/untouched_account";
import { activateSchoolStudent, archiveSchoolStudent, classesToReturnTo } from "../../tables/archiving";
import { studentsCalled, studentWithNumber } from "../../known_students";
import { ARCHIVED, HOW_TO_BRING_BACK } from "../columns";
import { flagText } from "../file_row";
import { idsOf, type Model, type SchoolWork } from "./model";
import { personCells, savePerson, takeEmail, takeNames } from "./people";

const COLUMNS = ["First Name", "Last Name", "Student ID", "Email", ARCHIVED] as const;

export const students: Model<typeof COLUMNS> = {
  noun: "student",
  idKind: "person",
  columns: COLUMNS,
  csvType: "students_upload",
  status: { field: "import_status_code", code: "csv_updating_students" },
  view: "studentList",

  ids: ({ service: { db }, orgId }, withArchived) =>
    idsOf(
      db.all(
        `SELECT person_id AS id FROM home_school WHERE org_id = @orgId AND (archive_date IS NULL OR @withArchived)
         ORDER BY folded(display_name), person_id`,
        { orgId, withArchived },
      ),
    ),

  cells({ service: { db }, orgId }, id, isNamed = false) {
    const row = db.get<PersonRow & Pick<Tables["org_student"], "archive_date" | "former_archive_date">>(
      `SELECT person.*, own.archive_date, own.former_archive_date
       FROM home_school JOIN org_student AS own USING (org_id, person_id) JOIN person USING (person_id)
       WHERE org_id = @orgId AND person_id = @id`,
      { orgId, id },
    );
    if (!row) return undefined;
    // A student with no archive date but a former one counts as archived when isNamed is set, and
    // as active otherwise.
    const archiveDate = row.archive_date ?? (isNamed ? row.former_archive_date : null);
    return {
      ...personCells(row),
      "Student ID": row.org_person_id ?? "",
      [ARCHIVED]: flagText(archiveDate !== null),
    };
  },

  /** Lists from elsewhere know the school's number or the address. Another name there is another child, or a slip. */
  find({ service: { db }, orgId }, cells) {
    const number = cells["Student ID"];
    // The student ID comes first; the address is tried where the ID is missing or finds nobody. Of
    // several people with that address, one with is_present set comes first.
    const known =
      (number && studentWithNumber(db, orgId, number, () => false)) ||
      db.get<PersonRow>(
        `SELECT person.* FROM known_address JOIN person USING (person_id) JOIN home_school USING (person_id)
         WHERE known_address.email = @email AND org_id = @orgId ORDER BY is_present DESC`,
        { email: cells.Email, orgId },
      );
    if (!known) return undefined;
    const typed = folded(
      wholeName({ first_name: cells["First Name"] ?? "", last_name: cells["Last Name"] ?? "" }),
    );
    const names = [known.display_name, wholeName(known)].map(folded);
    // A row without a name accepts whoever was found. Otherwise the folded name must equal the
    // display name or the whole name: "Ana Garcia" with the ID of Ben Cole finds nobody.
    return !typed || names.includes(typed) ? known.person_id : undefined;
  },

  namesakes: ({ service, orgId }, { name }) => studentsCalled(service.db, orgId, name),

  judge(school, row) {
    const { service, orgId } = school;
    const { db } = service;
    const names = takeNames(school, row);
    const studentId = row.take("Student ID");
    // An emptied ID can clash with nobody, so it skips these checks, and apply stores null for it.
    if (studentId) {
      // Holders who give up this ID in the same file don't count, so two students can swap theirs.
      const holder = othersWithStudentId(db, orgId, studentId, row.id).find(
        ({ person_id }) => !row.isGivenUp("Student ID", studentId, person_id),
      );
      if (holder) row.refuse("Student ID", takenBy(school, holder.person_id, "ID"));
      else row.claim("Student ID", studentId);
      // Filling an empty ID is ordinary. Replacing one may mean that the row is about another
      // child, hence the warning.
      if (row.before?.["Student ID"]) {
        row.warn("Student ID", "Changed ID.", "Check that it is the same student.");
      }
    }
    // Also true of somebody without any role, since `every` holds for an empty list.
    const isOnlyStudent = (id: string) => rolesOf(db, id).every((role) => role === "student");
    // Returning undefined lets the row take the address from its holder, and savePerson then
    // removes it from them. So this happens only for an untouched account outside the school, or
    // for somebody who is only a student and gives the address up in this file.
    const email = takeEmail(school, row, (holderId) => {
      const holder = students.cells(school, holderId);
      if (!holder) {
        return isUntouchedStudent(db, holderId) ? undefined : "This address belongs to somebody else.";
      }
      if (row.isGivenUp("Email", holder.Email!, holderId) && isOnlyStudent(holderId)) return undefined;
      return takenBy(school, holderId, "address");
    });
    if (email !== undefined && row.before && !isOnlyStudent(row.id)) {
      row.refuse("Email", "This account isn't only a student's. Its owner changes the address.");
    }
    const isArchived = row.takeArchived();
    // Only bringing a student back looks at classes. An undefined isArchived means no change and
    // must not be treated like false.
    for (const { class_name, is_full } of isArchived === false ? classesToReturnTo(db, orgId, row.id) : []) {
      if (is_full) row.refuse(ARCHIVED, `They would come back to ${class_name}, which is full.`);
      else row.note(ARCHIVED, `Comes back to ${class_name}`);
    }
    if (!row.before) row.note("", "New student");

    // Clears the old student ID if the row changes it and somebody else is found with the same one
    // at the time of the call. It must not run after apply of the same row, as it would wipe out
    // the new ID.
    row.giveUp = () => {
      const number = row.before?.["Student ID"];
      if (!number || studentId === undefined || !othersWithStudentId(db, orgId, number, row.id).length)
        return;
      db.change("person", { person_id: row.id, org_person_id: null });
    };
    row.apply = () => {
      const number = studentId !== undefined && { org_person_id: studentId || null };
      savePerson(service, row, { ...names, ...number }, email);
      // Comes after savePerson, which creates the person. Without this record, cells wouldn't find
      // the new student, as it joins org_student.
      if (!row.before) db.put("org_student", { org_id: orgId, person_id: row.id, display_name: row.name });
      if (isArchived === true) archiveSchoolStudent(service, orgId, row.id);
      if (isArchived === false) activateSchoolStudent(db, orgId, row.id);
    };
  },
};

function takenBy(school: SchoolWork, holderId: string, what: string): string {
  const { display_name } = personRow(school.service.db, holderId)!;
  // Asks cells, so that "archived" means here what the file shows. Somebody who isn't at the
  // school has no cells and counts as not archived.
  const isArchived = students.cells(school, holderId)?.[ARCHIVED] === flagText(true);
  return isArchived
    ? `${display_name}, who is archived, has this ${what} already. ${HOW_TO_BRING_BACK}`
    : `${display_name} has this ${what} already.`;
}
