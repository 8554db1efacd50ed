import type { PersonRow } from "../../../../../school/presenters";
import {
  personCells,
  savePerson,
  takeEmail,
  takeNames,
} from "../../../../../schools/bulk_update/models/people";
import { refuseNew, type DataKind } from "./kind";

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
    const names = takeNames({ service }, row);
    const studentId = row.take("Student ID");
    const email = takeEmail(
      { service, adminId: session.personId },
      row,
      "This address belongs to somebody else.",
    );
    row.apply = () => {
      const more = studentId === undefined ? {} : { org_person_id: studentId || null };
      savePerson(service, row, names, email, more);
    };
  },
};
