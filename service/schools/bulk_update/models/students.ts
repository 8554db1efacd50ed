import { holderOfStudentId } from "../../../people/student_ids";
import { rolesOf } from "../../../people/roles";
import type { PersonRow } from "../../../people/rows";
import { activateSchoolStudent, archiveSchoolStudent } from "../../tables/archiving";
import { studentsCalled } from "../../known_students";
import { ARCHIVED } from "../columns";
import { flagText } from "../file_row";
import { idsOf, type Model } from "./model";
import { personCells, savePerson, takeEmail, takeNames } from "./people";

export const students: Model = {
  noun: "student",
  idKind: "person",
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

  cells({ service: { db }, orgId }, id) {
    const row = db.get<PersonRow & { archive_date: number | null }>(
      `SELECT person.*, archive_date FROM home_school JOIN person USING (person_id)
       WHERE org_id = @orgId AND person_id = @id`,
      { orgId, id },
    );
    return (
      row && {
        ...personCells(row),
        "Student ID": row.org_person_id ?? "",
        [ARCHIVED]: flagText(row.archive_date !== null),
      }
    );
  },

  namesakes: ({ service, orgId }, { name }) => studentsCalled(service.db, orgId, name),

  judge(school, row) {
    const { service, orgId } = school;
    const { db } = service;
    const names = takeNames(school, row);
    const studentId = row.take("Student ID");
    if (studentId) {
      const holder = holderOfStudentId(db, orgId, studentId, row.id);
      if (holder) row.refuse("Student ID", `${holder} has this ID already.`);
      else row.claim("Student ID", studentId);
      if (row.before?.["Student ID"]) {
        row.warn("Student ID", "Changed ID.", "Check that it is the same student.");
      }
    }
    const email = takeEmail(school, row, () => "This address belongs to somebody else.");
    if (email !== undefined && row.before && rolesOf(db, row.id).some((role) => role !== "student")) {
      row.refuse("Email", "This account isn't only a student's. Its owner changes the address.");
    }
    const isArchived = row.takeArchived();
    if (!row.before) row.note("", "New student");

    row.apply = () => {
      const number = studentId !== undefined && { org_person_id: studentId || null };
      savePerson(service, row, { ...names, ...number }, email);
      if (!row.before) db.put("org_student", { org_id: orgId, person_id: row.id, display_name: row.name });
      if (isArchived === true) archiveSchoolStudent(service, orgId, row.id);
      if (isArchived === false) activateSchoolStudent(db, orgId, row.id);
    };
  },
};
