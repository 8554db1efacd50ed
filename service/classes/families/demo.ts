/*
 * Fills the demo data with family invitations in different states and with two more classes, one
 * with only a sample student and one closed to families. The invitations all belong to one class,
 * and those that were accepted name the family member they led to.
 */
import { FamilyInviteStatus } from "../../../src/core/records/enums";
import { DEMO } from "../../people/demo";
import { contactKey, newInvitationToken } from "../../people/families/invitations";
import type { Service } from "../../service";

export const DEMO_FAMILY_CLASSES = {
  /** Has nobody but the sample student. */
  empty: "class.tide-pools",
  /** Its teacher has not opened it to families. */
  closed: "class.chess-club",
};

/** One in each state. Who accepted has access since. */
const INVITATIONS: [
  studentId: string,
  contact: string,
  status: FamilyInviteStatus,
  familyMemberId?: string,
][] = [
  ["person.beatriz", "ana.figueiredo@mail.test", FamilyInviteStatus.PENDING],
  ["person.dylan", "linh.nguyen@mail.invalid", FamilyInviteStatus.FAILED_TO_DELIVER],
  ["person.isaac", "(555) 014-2266", FamilyInviteStatus.INVITE_DECLINED],
  ["person.hana", "hana@mail.test", FamilyInviteStatus.REVOKED],
  ["person.felix", "family@kivora.test", FamilyInviteStatus.NEW_ACCOUNT_COMPLETED, DEMO.family],
  ["person.amara", "family2@kivora.test", FamilyInviteStatus.EXISTING_ACCOUNT_LINKED, DEMO.family2],
  ["person.amara", "k.okonkwo@mail.test", FamilyInviteStatus.DUPLICATE_ACCOUNT_LINKED, DEMO.family2],
];

export function makeDemoFamilies({ db, now }: Service): void {
  const create_date = now();
  // Each invitation is dated a thousandth after the one before, so sorting by date keeps the order
  // of the list: index 5 gets create_date + 0.005.
  for (const [index, [student_id, contact, status, family_member_id]] of INVITATIONS.entries()) {
    // The id can be foreseen, unlike the token, which is what opens an invitation. The contact
    // stays as it was typed; contact_key is derived from it for comparing.
    db.put("family_invite", {
      student_id,
      contact,
      status,
      family_member_id,
      class_id: DEMO.room12,
      family_invite_id: `invite.${index}`,
      token: newInvitationToken(),
      contact_key: contactKey(contact),
      create_date: create_date + index / 1000,
    });
  }
  const { empty, closed } = DEMO_FAMILY_CLASSES;
  for (const [class_id, class_name, settings, students] of [
    [empty, "Tide Pools", { icon: "shell", sample_student_enabled: true }, ["Sample Student"]],
    [closed, "Chess Club", { icon: "mountains", parent_access: false }, ["Ida Falk", "Leo Tanaka"]],
  ] as const) {
    db.put("class", {
      class_id,
      class_name,
      org_id: DEMO.school2,
      settings: JSON.stringify(settings),
      create_date: create_date + 1,
    });
    db.put("class_member", { class_id, person_id: DEMO.twoSchools, role: "teacher", join_date: create_date });
    for (const display_name of students) {
      // Takes names of exactly two words: "Ida Falk" becomes person.ida-falk, while a single word
      // would fail at the missing last name.
      const [first_name, last_name] = display_name.split(" ");
      const person_id = `person.${first_name!.toLowerCase()}-${last_name!.toLowerCase()}`;
      const is_sample = class_id === empty;
      db.put("person", {
        person_id,
        display_name,
        first_name,
        last_name,
        is_sample,
        photo: "leaf",
        create_date,
      });
      db.put("class_member", { class_id, person_id, role: "student", join_date: create_date });
    }
  }
}
