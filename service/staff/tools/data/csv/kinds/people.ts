import { rolesOf, type PersonRow } from "../../../../../school/presenters";
import { managesStaff } from "../../../../../school/rights";
import {
  personCells,
  savePerson,
  takeEmail,
  takeNames,
} from "../../../../../schools/bulk_update/models/people";
import { refuseNew, type DataKind } from "./kind";

export const people: DataKind = {
  ...{ noun: "person", idKind: "person" },
  columns: ["person_id", "First Name", "Last Name", "Email", "Student ID"],

  cells({ db }, id) {
    const row = db.get<PersonRow>("SELECT * FROM person WHERE person_id = @id", { id });
    return row && { ...personCells(row), "Student ID": row.org_person_id ?? "" };
  },

  judge({ service, db, session }, row) {
    refuseNew(row, "people");
    if (!row.before) return;
    const names = takeNames({ service }, row);
    const studentId = row.take("Student ID");
    const email = takeEmail(
      { service, adminId: session.personId },
      row,
      "This address belongs to somebody else.",
    );
    // Whoever has the address has the account.
    const isOfStaff = rolesOf(db, row.id).some((role) => role === "admin" || role === "support");
    if (email !== undefined && isOfStaff && !managesStaff(db, session.personId)) {
      row.refuse("Email", "This account belongs to Kivora's staff.");
    }
    row.apply = () => {
      const more = studentId === undefined ? {} : { org_person_id: studentId || null };
      savePerson(service, row, names, email, more);
    };
  },
};
