/*
 * Answers two questions of support about a parent's account: which children are in it, and which
 * of them still wait for approval. Both look the account up by what was typed and then read the
 * `family` table.
 */
import type { FamilyAccount, PendingParent } from "../../../src/core/records/support_tools";
import type { StaffRequest } from "../rights";
import { foundPerson } from "../people/found_person";

/** Everybody who stands in the account as a child, those whom no teacher has confirmed yet, too. */
export function familyAccount(request: StaffRequest): FamilyAccount {
  const { db } = request;
  const { person_id, display_name, email } = foundPerson(request, "parent_email");
  // There is no condition on `approved`, so children who wait are listed with the others, the
  // earliest added first.
  const children = db.all<{ id: string; name: string }>(
    `SELECT person_id AS id, display_name AS name FROM family JOIN person ON person_id = child_id
     WHERE parent_id = @person_id ORDER BY family.create_date, display_name`,
    { person_id },
  );
  // An account without an address shows its id instead. A child who is in no class stays in the
  // list with an empty `class_list`.
  return {
    parent: { id: person_id, name: display_name, email: email ?? person_id },
    children: children.map((child) => ({
      ...child,
      class_list: db.all(
        `SELECT class_name FROM class_student JOIN class USING (class_id)
         WHERE person_id = @id ORDER BY counted(folded(class_name))`,
        { id: child.id },
      ),
    })),
  };
}

export function pendingParent(request: StaffRequest): PendingParent {
  const { person_id, display_name, email } = foundPerson(request, "person_id_or_email");
  // Gives one entry for each class of a waiting child: a child in two classes appears twice, and
  // one in no class doesn't appear, as the joins find no row.
  return {
    parent_obj: { person_id, display_name, email: email ?? undefined },
    pending_list: request.db.all(
      `SELECT class_id, class_name, child_id AS sign_up_child_id, child.display_name AS sign_up_child_name
       FROM family JOIN person AS child ON child.person_id = child_id
       JOIN class_student ON class_student.person_id = child_id
       JOIN class USING (class_id)
       WHERE parent_id = @person_id AND approved = 0 ORDER BY family.create_date, counted(folded(class_name))`,
      { person_id },
    ),
  };
}
