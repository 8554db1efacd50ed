import { DEMO } from "../../people/demo";
import { personRow } from "../../people/rows";
import { changeSchoolSettings } from "../../people/school_settings";
import type { Service } from "../../service";

/** Teachers who have named the demo school as theirs, with a class of their own each. */
const PENDING: [id: string, first: string, last: string, email: string, className: string, grade: string][] =
  [
    ["person.nadia", "Nadia", "Petrova", "nadia@willowbrook.test", "Chess Club", "4"],
    ["person.leon", "Leon", "Fischer", "leon@kivora.test", "Recorder Group", "3"],
  ];

/** Students in no class: some still count as the school's, others have left. */
const FORMER: [id: string, first: string, last: string, schoolId: string | undefined, isArchived: boolean][] =
  [
    ["person.ottilie", "Ottilie", "Brandt", "W-1041", false],
    ["person.rafael", "Rafael", "Souza", undefined, false],
    ["person.signe", "Signe", "Holm", "W-0987", true],
    ["person.tariq", "Tariq", "Aziz", undefined, true],
  ];

export function makeDemoPeople({ db, now }: Service): void {
  const create_date = now();
  changeSchoolSettings(db, DEMO.school, { valid_domains: ["kivora.test", "willowbrook.test"] });
  const { password_hash } = personRow(db, DEMO.teacher)!;
  for (const [person_id, first_name, last_name, email, class_name, grade_level] of PENDING) {
    db.put("person", {
      person_id,
      first_name,
      last_name,
      display_name: `${first_name} ${last_name}`,
      photo: "cup",
      email,
      email_verified: true,
      password_hash,
      school_record_id: "school.1",
      create_date,
    });
    db.put("person_role", { person_id, role: "teacher" });
    const class_id = person_id.replace("person", "class");
    db.put("class", { class_id, class_name, settings: JSON.stringify({ grade_level }), create_date });
    db.put("class_member", { class_id, person_id, role: "teacher", join_date: create_date });
  }
  for (const [person_id, first_name, last_name, org_person_id, isArchived] of FORMER) {
    const display_name = `${first_name} ${last_name}`;
    db.put("person", {
      person_id,
      first_name,
      last_name,
      display_name,
      org_person_id,
      photo: "leaf",
      create_date,
    });
    const archive_date = isArchived ? create_date : null;
    db.put("org_student", { org_id: DEMO.school, person_id, display_name, archive_date });
  }
}
