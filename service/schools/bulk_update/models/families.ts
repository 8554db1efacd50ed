import { FamilyInviteStatus } from "../../../../src/core/records/enums";
import { mailActivationLink } from "../../../accounts/passwords";
import { disconnectFamily } from "../../../people/families/invitations";
import { isFamilyOf } from "../../../people/rights";
import { personRow, type PersonRow } from "../../../people/rows";
import { ARCHIVED } from "../columns";
import { flagText } from "../file_row";
import { findStudent, listCell, namesOf, takeList, type Listed } from "./lists_of_people";
import { idsOf, type Model, type SchoolWork } from "./model";
import { personCells, savePerson, takeEmail, takeNames } from "./people";

/** Lists from elsewhere connect nobody who is there already: they don't know what a teacher or the family has ended since. */
const EDIT_FAMILIES = '"EDIT existing families"';

const COLUMNS = ["First Name", "Last Name", "Email", "Students", ARCHIVED] as const;

/** Those who see the journal of a student of the school. Archiving one ends that, and leaves them their account. */
export const families: Model<typeof COLUMNS> = {
  noun: "family member",
  idKind: "person",
  columns: COLUMNS,
  listColumn: "Students",
  csvType: "families_upload",
  status: { field: "import_status_code", code: "csv_updating_families" },
  view: "families",

  ids: ({ service: { db }, orgId }) =>
    idsOf(
      db.all(
        `SELECT person_id AS id FROM person WHERE person_id IN (
           SELECT parent_id FROM org_student JOIN connected_family ON child_id = person_id
           WHERE org_id = @orgId AND archive_date IS NULL)
         ORDER BY folded(first_name), folded(last_name), person_id`,
        { orgId },
      ),
    ),

  cells(school, id) {
    const children = childrenOf(school, id);
    if (!children.length) return undefined;
    const person = school.service.db.get<PersonRow>("SELECT * FROM person WHERE person_id = @id", { id })!;
    return { ...personCells(person), Students: listCell(children), [ARCHIVED]: flagText(false) };
  },

  judge(school, row) {
    const { service } = school;
    const { db, now } = service;
    const names = takeNames(school, row);
    const email = takeEmail(school, row, (holderId) =>
      childrenOf(school, holderId).length
        ? `A family member at your school has this address already. Add further students to them with ${EDIT_FAMILIES}.`
        : "This address has a Kivora account. Please invite them to the journal from the student's class.",
    );
    const known = row.before && personRow(db, row.id)!;
    if (email !== undefined && (known?.password_hash || known?.email_verified)) {
      // It also opens what they have elsewhere, with a password or with Google.
      row.refuse("Email", "They sign in with this address, and change it themselves in their settings.");
    }
    if (!row.before && !row.value("Email")) row.refuse("Email", "Family members need an email address.");
    const children = row.before ? childrenOf(school, row.id) : [];
    const { added, removed } = takeList(
      row,
      "Students",
      children,
      (typed) => findStudent(school, typed),
      row.before ? undefined : `Afterwards add these students with ${EDIT_FAMILIES}.`,
    );
    if (!row.value("Students")) {
      row.refuse(
        "Students",
        "Please name a student. To end the connection, write TRUE into the column Archived.",
      );
    }
    const leaves = row.takeArchived();
    const withCodes = (leaves ? children : removed).filter(({ id }) =>
      db.has("SELECT 1 FROM home_code WHERE person_id = @id", { id }),
    );
    if (withCodes.length) {
      row.warn(
        leaves ? ARCHIVED : "Students",
        "Home Learning Codes stay.",
        `Those of these students still open the journal: ${namesOf(withCodes)}. You can reset them in the student's settings.`,
      );
    }
    if (!row.before) row.note("", "New family member");

    row.apply = () => {
      savePerson(service, row, { ...names }, email);
      for (const { id } of added) {
        // Of a child whom the school has archived meanwhile: their first date says which journals are theirs.
        if (isFamilyOf(db, row.id, id)) continue;
        db.put("family", { parent_id: row.id, child_id: id, approved: true, create_date: now() });
      }
      for (const { id } of leaves ? childrenOf(school, row.id) : removed) {
        disconnectFamily(service, row.id, id, FamilyInviteStatus.REVOKED);
      }
      // Nobody signs in yet with an address that a file may change: the first mail has gone to a mistyped one.
      if (email && !leaves) mailActivationLink(service, row.id);
    };
  },
};

function childrenOf({ service: { db }, orgId }: SchoolWork, parentId: string): Listed[] {
  return db.all<Listed>(
    `SELECT child_id AS id, display_name FROM connected_family JOIN org_student ON person_id = child_id
     WHERE parent_id = @parentId AND org_id = @orgId AND archive_date IS NULL
     ORDER BY connected_family.create_date, display_name`,
    { parentId, orgId },
  );
}
