/*
 * Checks how StudentFamily goes from typed inputs to contacts to send, and which inputs remain
 * after the reply.
 */
import { expect, test } from "vitest";
import { InviteFamilyCreateError } from "../../../core/records/enums";
import type { FamilyInvite } from "../../../core/records/family";
import type { StudentRecord } from "../../../core/records/class_info";
import { StudentFamily } from "./student_family";

test("an address typed twice is sent once and leaves both inputs; what was refused stays", () => {
  const family = new StudentFamily({ person_id: "person.1", display_name: "Ana" } as StudentRecord);
  for (const text of ["Pat@mail.test", "pat@mail.test", "sam@mail.test"]) {
    family.addField();
    family.fields.at(-1)!.type(text);
  }
  // The first two differ only in capitals. The Map behind contacts keeps the place of the first
  // but the spelling of the last, hence "pat" in small letters at the front.
  expect(family.contacts).toEqual(["pat@mail.test", "sam@mail.test"]);
  const sent: FamilyInvite = { name_or_contact_info: "pat@mail.test", status: "pending" };
  family.clearSent({
    "pat@mail.test": sent,
    "sam@mail.test": { error: InviteFamilyCreateError.ALREADY_CONNECTED },
  });
  family.take([sent]);
  expect(family.fields.map(({ text }) => text)).toEqual(["sam@mail.test"]);
});
