/*
 * Exports accounts and changes their names, addresses and student IDs, but creates none. judge
 * collects the changes and the refusals, and row.apply saves them together through savePerson.
 */
import type { Database } from "../../../../../database/database";
import type { FileRow } from "../../../../../schools/bulk_update/file_row";
import type { PersonRow } from "../../../../../people/rows";
import {
  personCells,
  savePerson,
  takeEmail,
  takeNames,
} from "../../../../../schools/bulk_update/models/people";
import { holderOfStudentId } from "../../../../../people/student_ids";
import { refuseEmptied, refuseNew, type DataKind } from "./kind";

export const people: DataKind = {
  noun: "person",
  idKind: "person",
  columns: ["person_id", "First Name", "Last Name", "Email", "Student ID"],

  cells({ db }, id) {
    const row = db.get<PersonRow>("SELECT * FROM person WHERE person_id = @id", { id });
    return row && { ...personCells(row), "Student ID": row.org_person_id ?? "" };
  },

  judge({ service, session }, row) {
    refuseNew(row, "people");
    if (!row.before) return;
    refuseEmptied(row, "Email");
    const names = takeNames({ service }, row);
    const studentId = row.take("Student ID");
    // An empty ID is about to be cleared, so it can't clash with anybody's.
    if (studentId) refuseTaken(service.db, row, studentId);
    const email = takeEmail(
      { service, adminId: session.personId },
      row,
      () => "This address belongs to somebody else.",
    );
    row.apply = () => {
      // If the column brought nothing, this is false, and spreading false adds no field. An empty
      // text becomes null and clears the number.
      const number = studentId !== undefined && { org_person_id: studentId || null };
      savePerson(service, row, { ...names, ...number }, email);
    };
  },
};

/** Two students of one school never share a number. */
function refuseTaken(db: Database, row: FileRow, studentId: string): void {
  const orgIds = db.column("SELECT org_id FROM org_student WHERE person_id = @id", {
    id: row.id,
  });
  // A person can be a student of several schools, so the number has to be free in each of them.
  // Without any school there is nothing to compare.
  for (const orgId of orgIds) {
    const holder = holderOfStudentId(db, orgId, studentId, row.id);
    if (holder) row.refuse("Student ID", `${holder} has this ID already.`);
  }
}
