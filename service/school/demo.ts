/*
 * Fills a database with a small demo school, and tells how to sign in to it. The lists of adults
 * and students provide the people, while makeDemoSchool adds what ties them to the class, the
 * school and the district. Demo ids are constants shared between the lists and those ties, so a
 * changed id has to change in both. demoAccounts reads the class code back from the database, and
 * so belongs after makeDemoSchool.
 */
import { hashPassword } from "../passwords";
import type { Service } from "../service";

export const DEMO_PASSWORD = "learning-journal";
/**
 * Students have no password here: this code is their way in.
 */
const CLASS_CODE = "ROOM12";

/** Demo ids are fixed, so that tests and later demo data can name them. */
export const DEMO = {
  district: "district.willowbrook",
  school: "org.willowbrook-primary",
  room12: "class.room-12",
  teacher: "person.priya",
  coteacher: "person.jonas",
  family: "person.rosa",
  family2: "person.kwame",
  schoolAdmin: "person.margaret",
  districtAdmin: "person.tomas",
  staff: "person.ines",
};

/**
 * The role is just a label for the printed list. What a person may do comes from the rows that
 * makeDemoSchool writes for them.
 */
const ADULTS: [id: string, email: string, first: string, last: string, role: string][] = [
  [DEMO.teacher, "teacher@kivora.test", "Priya", "Raghunathan", "Teacher"],
  [DEMO.coteacher, "coteacher@kivora.test", "Jonas", "Lindqvist", "Co-teacher"],
  [DEMO.family, "family@kivora.test", "Rosa", "Marchetti", "Family of Felix"],
  [DEMO.family2, "family2@kivora.test", "Kwame", "Okonkwo", "Family of Amara"],
  [DEMO.schoolAdmin, "schooladmin@kivora.test", "Margaret", "Doyle", "School administrator"],
  [DEMO.districtAdmin, "districtadmin@kivora.test", "Tomas", "Herrera", "District administrator"],
  [DEMO.staff, "staff@kivora.test", "Ines", "Falk", "Kivora staff"],
];

/** In the order of the class list; Felix and Amara have a family. */
export const DEMO_STUDENTS: [id: string, first: string, last: string][] = [
  ["person.felix", "Felix", "Marchetti"],
  ["person.amara", "Amara", "Okonkwo-Featherstone"],
  ["person.beatriz", "Beatriz", "Figueiredo dos Santos"],
  ["person.chloe", "Chloe", "Baker"],
  ["person.dylan", "Dylan", "Nguyen"],
  ["person.hana", "Hana", "Sato"],
  ["person.isaac", "Isaac", "O’Donoghue"],
  ["person.noor", "Noor", "van der Velde"],
];

/**
 * Writes from the outside in: district, school, class, people, and then what links them. A row
 * names only ids that have been written before it, and a new one should keep to that order.
 */
export function makeDemoSchool({ db, now }: Service): void {
  const create_date = now();
  // Hashed once, as the adults share the password.
  const password_hash = hashPassword(DEMO_PASSWORD);
  db.put("district", { district_id: DEMO.district, name: "Willowbrook District", create_date });
  db.put("org", {
    org_id: DEMO.school,
    district_id: DEMO.district,
    name: "Willowbrook Primary",
    create_date,
  });
  // Settings are kept as JSON text in a single column, so they have to be turned into a string
  // here.
  db.put("class", {
    class_id: DEMO.room12,
    org_id: DEMO.school,
    class_name: "Room 12",
    settings: JSON.stringify({
      student_sign_in_mode_v2: "class_code_single_student",
      student_editing_enabled: true,
    }),
    create_date,
  });
  db.put("class_code", { code: CLASS_CODE, class_id: DEMO.room12, kind: "text" });
  for (const [person_id, email, first_name, last_name] of ADULTS) {
    const display_name = `${first_name} ${last_name}`;
    db.put("person", { person_id, email, password_hash, first_name, last_name, display_name, create_date });
  }
  // Without an email or a password, unlike the adults. Membership is written along with the
  // person, so the whole list belongs to this class.
  for (const [person_id, first_name, last_name] of DEMO_STUDENTS) {
    const display_name = `${first_name} ${last_name}`;
    db.put("person", { person_id, first_name, last_name, display_name, create_date });
    db.put("class_member", { class_id: DEMO.room12, person_id, role: "student", join_date: create_date });
  }
  // Both have the same role in the class. "Co-teacher" is a word in the printed list, not a lesser
  // right.
  for (const person_id of [DEMO.teacher, DEMO.coteacher]) {
    db.put("class_member", { class_id: DEMO.room12, person_id, role: "teacher", join_date: create_date });
  }
  // Ties each parent to one child. These pairs have to agree with the "Family of" labels in
  // ADULTS.
  db.put("family", { parent_id: DEMO.family, child_id: "person.felix", create_date });
  db.put("family", { parent_id: DEMO.family2, child_id: "person.amara", create_date });
  // scope_id says where a role holds: a school for the first, a district for the second. The staff
  // role below is written without one.
  db.put("person_role", { person_id: DEMO.schoolAdmin, role: "org_admin", scope_id: DEMO.school });
  db.put("person_role", { person_id: DEMO.districtAdmin, role: "district_admin", scope_id: DEMO.district });
  db.put("person_role", { person_id: DEMO.staff, role: "admin" });
}

/** What the start prints, so that a newcomer can sign in at once. */
export function demoAccounts({ db }: Service): string {
  // Asks the database instead of using CLASS_CODE, so the printed code is the one that is stored.
  // If the class has none, the line about students stays empty.
  const code = db.get<{ code: string }>(
    "SELECT code FROM class_code WHERE class_id = @id AND kind = 'text'",
    {
      id: DEMO.room12,
    },
  );
  // Emails are padded to 28 characters to line up the roles. The longest has 25, which leaves
  // three spaces, and a longer one needs a wider column.
  return [
    `Demo accounts (password "${DEMO_PASSWORD}"):`,
    ...ADULTS.map(([, email, , , role]) => `  ${email.padEnd(28)}${role}`),
    code ? `Students of Room 12 sign in with the class code ${code.code}` : "",
  ].join("\n");
}
