/*
 * Describes a school's teachers to the bulk update: who is listed, what their cells show and what
 * a row changes. Being listed rests on a teacher role for the school: ids and cells read it, and
 * apply adds it for somebody new. judge puts refusals and warnings on the row first, among them
 * what becomes of the classes of somebody who leaves. apply then saves the person, takes out those
 * who leave and may send an activation mail.
 */
import { mailActivationLink } from "../../../accounts/passwords";
import { classesInNeed, takeTeacherOut } from "../../people/teacher_accounts";
import { isAwaited } from "../../../people/awaited";
import type { PersonRow } from "../../../people/rows";
import { FIRST_COTEACHER, mayBeListed } from "../../people/transfers";
import { ARCHIVED } from "../columns";
import { flagText, type FileRow } from "../file_row";
import { idsOf, type Model, type SchoolWork } from "./model";
import { personCells, savePerson, takeEmail, takeNames } from "./people";

const COLUMNS = ["First Name", "Last Name", "Email", ARCHIVED] as const;

/** Those whom the school lists. Archiving one takes them out of it: their account is their own. */
export const teachers: Model<typeof COLUMNS> = {
  noun: "teacher",
  idKind: "person",
  columns: COLUMNS,
  csvType: "teachers_upload",
  status: { field: "import_status_code", code: "csv_updating_teachers" },
  view: "teachers",

  // Takes no notice of withArchived: who is archived has left the list, so there is nobody more to
  // show.
  ids: ({ service: { db }, orgId }) =>
    idsOf(
      db.all(
        `SELECT person_id AS id FROM person_role JOIN person USING (person_id)
         WHERE scope_id = @orgId AND role = 'teacher'
         ORDER BY folded(first_name), folded(last_name), person_id`,
        { orgId },
      ),
    ),

  cells({ service: { db }, orgId }, id) {
    const row = db.get<PersonRow>(
      `SELECT person.* FROM person_role JOIN person USING (person_id)
       WHERE scope_id = @orgId AND role = 'teacher' AND person_id = @id`,
      { orgId, id },
    );
    // Whoever still has the role counts as not archived, so this cell is the same for all
    // teachers.
    return row && { ...personCells(row), [ARCHIVED]: flagText(false) };
  },

  judge(school, row) {
    const { service, orgId, adminId, mailsTeachers } = school;
    const { db } = service;
    const names = takeNames(school, row);
    // Unlike with students, there is a reason to refuse for any holder, so a row can't take an
    // address from an existing account. The text only differs by what the administrator can do
    // instead.
    const email = takeEmail(
      school,
      row,
      (holderId) =>
        `This address has a Kivora account. ${
          mayBeListed(db, { org_id: orgId }, holderId)
            ? 'To bring a teacher to your school, use "Add Existing Teacher Accounts".'
            : FIRST_COTEACHER
        }`,
    );
    // Looks at the value and not at the change, so a row that leaves a missing address as it is
    // gets refused as well.
    if (!row.value("Email")) row.refuse("Email", "A teacher needs an email address.");
    const leaves = row.takeArchived();
    if (leaves) {
      const classes = classesInNeed(service, orgId, row.id);
      row.warn(
        ARCHIVED,
        `${row.name} will no longer teach at your school.`,
        classes.length
          ? `The codes and family invitations that they have given out there will end. These classes need new ones: ${classes.join(", ")}`
          : "No class needs new codes or family invitations because of it.",
      );
      const orphans = classesAlone(school, row);
      if (orphans.length) {
        row.warn(
          ARCHIVED,
          "An administrator takes over.",
          `Nobody else will teach these classes: ${orphans.join(", ")}`,
        );
      }
    }
    if (!row.before) row.note("", "New teacher");

    row.apply = () => {
      savePerson(service, row, { ...names }, email);
      // The person has to exist before the role, and savePerson has just created them.
      if (!row.before) db.put("person_role", { person_id: row.id, role: "teacher", scope_id: orgId });
      if (leaves) {
        // The classes reported as taken over come from what is found at the time of writing, not
        // from the preview's classesAlone.
        const { orphans } = takeTeacherOut(service, { orgId, teacherId: row.id, adminId });
        row.takenOver.push(...orphans.map(({ class_name }) => class_name));
      }
      // Comes after savePerson, because the mail function gets just the person's id and not the
      // new address. A teacher who leaves in the same row gets no mail.
      if (mailsTeachers && email && !leaves && isAwaited(db, row.id)) mailActivationLink(service, row.id);
    };
  },
};

/** The classes of a teacher who leaves, where all others do so by the same file. */
function classesAlone({ service: { db }, orgId }: SchoolWork, row: FileRow): string[] {
  const classes = db.all<{ class_id: string; class_name: string }>(
    `SELECT class_id, class_name FROM class_teacher JOIN class USING (class_id)
     WHERE person_id = @id AND org_id = @orgId AND archive_date IS NULL ORDER BY counted(folded(class_name))`,
    { id: row.id, orgId },
  );
  // Two teachers share a class: if the file archives one, the class isn't listed. If it archives
  // both, it is listed on both rows, as each finds the other leaving too.
  const isAlone = ({ class_id }: { class_id: string }) =>
    db
      .column("SELECT person_id FROM class_teacher WHERE class_id = @class_id", { class_id })
      .every((id) => id === row.id || row.isArchivedToo(id));
  return classes.filter(isAlone).map(({ class_name }) => class_name);
}
