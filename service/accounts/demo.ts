/*
 * Fills the database with accounts for trying out sign-in by roster, by home code, by family code
 * and by invitation. The identifiers and codes are exported constants, so other code can refer to
 * the same people. The classes, the school, the inviting teacher and Felix are only referred to
 * here and not created. Rostered people are written first, because the seen hints are then derived
 * by queries over the tables as they stand.
 */
import { DEMO } from "../people/demo";
import { keepHomeCode } from "../people/home_codes";
import type { Service } from "../service";
import { OUTSIDE_ACCOUNTS } from "./outside_accounts";

/** People whom the school's roster brings, an invited teacher, and codes that never end. */
export const DEMO_ACCOUNTS = {
  cleverTeacher: "person.lena",
  cleverStudent: "person.theo",
  classlinkTeacher: "person.omar",
  classlinkStudent: "person.mia",
  /** Felix signs in with it at home. */
  homeCode: "FELIXHOME2",
  /** A family member scans it and is connected to Felix. */
  familyCode: "FAMILYOFFELIXFAMILYOFFELIX234567",
  invite: { inviteId: "invite.nadia", externalId: "external.nadia" },
};

const { cleverTeacher, cleverStudent, classlinkTeacher, classlinkStudent, homeCode, familyCode, invite } =
  DEMO_ACCOUNTS;

/**
 * Each outsideId must occur in OUTSIDE_ACCOUNTS under its provider: the name and address are taken
 * from there, and a pair that isn't found makes the loop below throw.
 */
const ROSTERED: [
  personId: string,
  provider: "clever" | "classlink",
  outsideId: string,
  role: "teacher" | "student",
][] = [
  [cleverTeacher, "clever", "clever-lena", "teacher"],
  [cleverStudent, "clever", "clever-theo", "student"],
  [classlinkTeacher, "classlink", "classlink-omar", "teacher"],
  [classlinkStudent, "classlink", "classlink-mia", "student"],
];

export function makeDemoAccounts(service: Service): void {
  const { db, now } = service;
  const create_date = now();
  for (const [person_id, provider, outside_id, role] of ROSTERED) {
    const { email, firstName, lastName } = OUTSIDE_ACCOUNTS[provider].find(({ id }) => id === outside_id)!;
    db.put("person", {
      person_id,
      email,
      email_verified: true,
      account_type: provider,
      photo: "leaf",
      create_date,
      first_name: firstName,
      last_name: lastName,
      display_name: `${firstName} ${lastName}`,
    });
    // Ties the provider's identifier to the person, so "clever-lena" leads to "person.lena".
    db.put("outside_id", { provider, outside_id, owner_id: person_id });
    db.put("class_member", { class_id: DEMO.readingClub, person_id, role, join_date: create_date + 1 });
    // A student's role stands in class_member alone, whereas a teacher also gets a person_role for
    // the school.
    if (role === "teacher") db.put("person_role", { person_id, role, scope_id: DEMO.school });
  }
  // They have worked with Kivora for long: no welcome stands between them and what one wants to try out.
  db.run(`INSERT INTO seen_hint (person_id, hint)
    SELECT DISTINCT person_id, 'KIVORA_LIBRARY_AWARENESS' FROM class_member WHERE role = 'teacher'`);
  // Covers everybody who is in the table at this moment, students included; people added
  // afterwards don't get the hint.
  db.run("INSERT INTO seen_hint (person_id, hint) SELECT person_id, 'TEACHER_OFFICE_HOURS' FROM person");
  const felix = { class_id: DEMO.room12, person_id: "person.felix" };
  keepHomeCode(service, felix, homeCode);
  db.put("class_code", { ...felix, code: familyCode, kind: "family", image_id: "code.felix" });
  // The coteacher counts as having sent invites from here on, since teacherDashboard looks for a
  // row with their inviter_id.
  db.put("teacher_invite", {
    invite_id: invite.inviteId,
    external_id: invite.externalId,
    inviter_id: DEMO.coteacher,
    email: "nadia@school.test",
    first_name: "Nadia",
    last_name: "Petrova",
    create_date,
  });
}
