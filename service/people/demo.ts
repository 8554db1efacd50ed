/*
 * Fills a database with a small made-up district, in which several kinds of accounts and classes
 * can be tried, and tells how to sign in to it. The lists of accounts, classes, teachers and roles
 * refer to one another by the ids in DEMO, and makeDemoSchool turns them into rows. It reads the
 * clock once, so its dates are that moment, a term before it, or a few thousandths of a second
 * after either. What demoAccounts prints comes from the same lists, but it asks the database which
 * class codes still hold.
 */
import { hashPassword } from "../passwords";
import type { Service } from "../service";

/**
 * Shared by everybody in ACCOUNTS. The students in the two lists of names have no password.
 */
export const DEMO_PASSWORD = "learning-journal";

/** Demo ids are fixed, so that tests and later demo data can name them. */
export const DEMO = {
  district: "district.willowbrook",
  school: "org.willowbrook-primary",
  school2: "org.harbour-lane",
  /** Each student on a device of their own. */
  room12: "class.room-12",
  /** All students share one device. */
  room3: "class.room-3",
  /** Students with accounts of their own. */
  readingClub: "class.reading-club",
  /** At the second school. */
  harbour: "class.harbour-lane-5b",
  archived: "class.room-9",
  teacher: "person.priya",
  coteacher: "person.jonas",
  newTeacher: "person.sofia",
  twoSchools: "person.aiko",
  family: "person.rosa",
  /** Has two children, in two classes. */
  family2: "person.kwame",
  /** Waits for the teacher to be let in. */
  pendingFamily: "person.ben",
  student: "person.mateo",
  schoolAdmin: "person.margaret",
  districtAdmin: "person.tomas",
  staff: "person.ines",
  staffManager: "person.nils",
  support: "person.lucia",
};

/** Codes that hold for ever, unlike those that teachers make. */
export const DEMO_CODES = { room12: "ROOM12", room3: "ROOM3", readingClub: "READING" };

/**
 * "what" is only printed by demoAccounts and never stored, and "icon" is stored as the photo. What
 * somebody may do isn't said here: it follows from ROLES, TEACHERS and the family rows.
 */
const ACCOUNTS: [id: string, email: string, first: string, last: string, what: string, icon: string][] = [
  [DEMO.teacher, "teacher@kivora.test", "Priya", "Raghunathan", "Teacher", "cup"],
  [DEMO.coteacher, "coteacher@kivora.test", "Jonas", "Lindqvist", "Co-teacher", "mountains"],
  [DEMO.newTeacher, "newteacher@kivora.test", "Sofia", "Brandt", "Teacher without a class", "leaf"],
  [DEMO.twoSchools, "twoschools@kivora.test", "Aiko", "Tanaka", "Teacher at two schools", "shell"],
  [DEMO.family, "family@kivora.test", "Rosa", "Marchetti", "Family of Felix", "sun"],
  [DEMO.family2, "family2@kivora.test", "Kwame", "Okonkwo", "Family of Amara and Obi", "boat"],
  [DEMO.pendingFamily, "pending@kivora.test", "Ben", "Baker", "Family of Chloe, not yet let in", "fish"],
  [DEMO.student, "student@kivora.test", "Mateo", "Herrera", "Student with an account", "kite"],
  [DEMO.schoolAdmin, "schooladmin@kivora.test", "Margaret", "Doyle", "School administrator", "pear"],
  [DEMO.districtAdmin, "districtadmin@kivora.test", "Tomas", "Herrera", "District administrator", "moon"],
  [DEMO.staff, "staff@kivora.test", "Ines", "Falk", "Kivora staff", "cloud"],
  [
    DEMO.staffManager,
    "staffmanager@kivora.test",
    "Nils",
    "Aalto",
    "Kivora staff, decides who else is",
    "moon",
  ],
  [DEMO.support, "support@kivora.test", "Lucia", "Moreno", "Kivora support", "shell"],
];

/** The students of Room 12, in the order of the class list; Felix and Amara have a family. */
const DEMO_STUDENTS: [id: string, first: string, last: string, icon: string][] = [
  ["person.felix", "Felix", "Marchetti", "sun"],
  ["person.amara", "Amara", "Okonkwo-Featherstone", "pear"],
  ["person.beatriz", "Beatriz", "Figueiredo dos Santos", "moon"],
  ["person.chloe", "Chloe", "Baker", "fish"],
  ["person.dylan", "Dylan", "Nguyen", "kite"],
  ["person.hana", "Hana", "Sato", "shell"],
  ["person.isaac", "Isaac", "O’Donoghue", "cloud"],
  ["person.noor", "Noor", "van der Velde", "sprout"],
];

/**
 * They go to Room 3. Obi has the same family account as Amara in Room 12, which gives that family
 * children in two classes.
 */
const YOUNGER_STUDENTS: typeof DEMO_STUDENTS = [
  ["person.obi", "Obi", "Okonkwo-Featherstone", "boat"],
  ["person.lotte", "Lotte", "Lindqvist", "leaf"],
  ["person.yusuf", "Yusuf", "Demir", "mountains"],
];

/**
 * The settings hold only what differs from the usual, as classSettings lays them over the usual
 * values: Room 3 names its grade, icon and theme and takes the rest from there. The order counts
 * too, since it decides the dates of creation.
 */
const CLASSES: [id: string, org: string, name: string, settings: object][] = [
  [
    DEMO.room12,
    DEMO.school,
    "Room 12",
    {
      student_sign_in_mode_v2: "class_code_single_student",
      student_editing_enabled: true,
      folder_selection_mode: "teacher_student",
      grade_level: "2",
      icon: "sprout",
    },
  ],
  [DEMO.room3, DEMO.school, "Room 3", { grade_level: "K", icon: "boat", theme_id: "theme.lagoon" }],
  [
    DEMO.readingClub,
    DEMO.school,
    "Reading Club",
    { student_sign_in_mode_v2: "google", grade_level: "5", icon: "moon", theme_id: "theme.berry" },
  ],
  [
    DEMO.harbour,
    DEMO.school2,
    "5B Harbour Lane",
    { grade_level: "5", icon: "shell", theme_id: "theme.lake" },
  ],
  [DEMO.archived, DEMO.school, "Room 9", { grade_level: "1", icon: "leaf" }],
];

/**
 * The order within a row counts, as each teacher joins a thousandth of a second after the one
 * before: in Room 12 the teacher comes first and the co-teacher second.
 */
const TEACHERS: [classId: string, ...teachers: string[]][] = [
  [DEMO.room12, DEMO.teacher, DEMO.coteacher],
  [DEMO.room3, DEMO.coteacher],
  [DEMO.readingClub, DEMO.teacher, DEMO.twoSchools],
  [DEMO.harbour, DEMO.twoSchools],
  [DEMO.archived, DEMO.teacher],
];

/**
 * One row for each role in each place, so the teacher at two schools has two. The scope is a
 * school for teachers and school administrators and a district for district administrators; where
 * none is given, an empty text is stored.
 */
const ROLES: [personId: string, role: string, scopeId?: string][] = [
  [DEMO.teacher, "teacher", DEMO.school],
  [DEMO.coteacher, "teacher", DEMO.school],
  [DEMO.newTeacher, "teacher"],
  [DEMO.twoSchools, "teacher", DEMO.school],
  [DEMO.twoSchools, "teacher", DEMO.school2],
  [DEMO.schoolAdmin, "org_admin", DEMO.school],
  [DEMO.districtAdmin, "district_admin", DEMO.district],
  // Staff sign in as teachers: the staff pages are an addition to an account, not a role of their own.
  [DEMO.staff, "admin"],
  [DEMO.staff, "teacher"],
  [DEMO.staffManager, "admin"],
  [DEMO.staffManager, "admin_manager"],
  [DEMO.staffManager, "teacher"],
  [DEMO.support, "support"],
  [DEMO.support, "teacher"],
];

/** Schools of the directory; the first two have an account at Kivora. */
const SCHOOLS: [name: string, city: string, state: string, country: string, orgId?: string][] = [
  ["Willowbrook Primary", "Willowbrook", "OR", "US", DEMO.school],
  ["Harbour Lane School", "Port Alder", "OR", "US", DEMO.school2],
  ["Oak Elementary", "Austin", "TX", "US"],
  ["Oak Hill Elementary", "Denver", "CO", "US"],
  ["Oak Ridge Elementary", "Madison", "WI", "US"],
  ["Oak Valley Elementary", "Fresno", "CA", "US"],
  ["Oak Grove Elementary", "Tampa", "FL", "US"],
  ["Oak Park Elementary", "Chicago", "IL", "US"],
  ["Oak Street Elementary", "Albany", "NY", "US"],
  ["Oak Creek Elementary", "Boise", "ID", "US"],
  ["Oak View Elementary", "Tulsa", "OK", "US"],
  ["Oak Lane Elementary", "Dayton", "OH", "US"],
  ["Oak Meadow Elementary", "Reno", "NV", "US"],
  ["École des Tilleuls", "Lyon", "", "FR"],
  ["Maple Road Primary", "Leeds", "ENG", "UK"],
];

/**
 * In seconds, like the clock of the service: 120 days are 10,368,000.
 */
const TERM = 120 * 24 * 3600;

/**
 * Rows that others refer to are written first: the district before its schools, people and classes
 * before memberships, groups before their members. Keep to that order when adding something, so
 * that no row names one that isn't there yet.
 */
export function makeDemoSchool({ db, now }: Service): void {
  const create_date = now();
  // Found once for all accounts, because each hash takes long and holds up the thread. They
  // therefore share one salt as well.
  const password_hash = hashPassword(DEMO_PASSWORD);
  db.put("district", { district_id: DEMO.district, name: "Willowbrook District", create_date });
  for (const [org_id, name] of [
    [DEMO.school, "Willowbrook Primary"],
    [DEMO.school2, "Harbour Lane School"],
  ] as const) {
    db.put("org", { org_id, district_id: DEMO.district, name, create_date: create_date - TERM });
  }
  for (const [index, [name, city, state, country, org_id]] of SCHOOLS.entries()) {
    // Numbers start at 1, so "school.1" is Willowbrook Primary, which the update of the two
    // teachers below names. Another school put first in SCHOOLS would move them there. Only the
    // first two entries bring an org_id.
    db.put("school_record", { school_record_id: `school.${index + 1}`, name, city, state, country, org_id });
  }
  for (const [person_id, email, first_name, last_name, , photo] of ACCOUNTS) {
    const display_name = `${first_name} ${last_name}`;
    // A password and a verified email each keep these people from counting as awaited, as
    // IS_AWAITED wants neither.
    db.put("person", {
      person_id,
      email,
      email_verified: true,
      password_hash,
      first_name,
      last_name,
      display_name,
      photo,
      create_date,
    });
  }
  // Has to follow the loop over ACCOUNTS, as an update changes only rows that are already there.
  db.run("UPDATE person SET school_record_id = 'school.1' WHERE person_id IN (@teacher, @coteacher)", {
    teacher: DEMO.teacher,
    coteacher: DEMO.coteacher,
  });
  // A little apart, so that lists by date keep their order.
  for (const [index, [class_id, org_id, class_name, settings]] of CLASSES.entries()) {
    // Archived at the very moment of making, a term after the class began. It keeps its teacher
    // and its student.
    const archive_date = class_id === DEMO.archived ? create_date : null;
    db.put("class", {
      class_id,
      org_id,
      class_name,
      archive_date,
      settings: JSON.stringify(settings),
      // They have had a term, whose work one can look back at.
      create_date: create_date - TERM + index / 1000,
    });
  }
  // Writes the person and the membership together, so a student may stand in one of these lists
  // only. They get no email and no password: a class code is their way in.
  const addStudents = (class_id: string, students: typeof DEMO_STUDENTS) => {
    for (const [person_id, first_name, last_name, photo] of students) {
      const display_name = `${first_name} ${last_name}`;
      db.put("person", { person_id, first_name, last_name, display_name, photo, create_date });
      db.put("class_member", { class_id, person_id, role: "student", join_date: create_date });
    }
  };
  addStudents(DEMO.room12, DEMO_STUDENTS);
  addStudents(DEMO.room3, YOUNGER_STUDENTS);
  // This student is already a person through ACCOUNTS, so only the memberships are added, and
  // addStudents would be wrong here.
  for (const class_id of [DEMO.readingClub, DEMO.archived]) {
    db.put("class_member", { class_id, person_id: DEMO.student, role: "student", join_date: create_date });
  }
  for (const [class_id, ...teachers] of TEACHERS) {
    for (const [index, person_id] of teachers.entries()) {
      // Keeps the order of TEACHERS when members are sorted by the date they joined.
      const join_date = create_date + index / 1000;
      db.put("class_member", { class_id, person_id, role: "teacher", join_date });
    }
  }
  for (const [person_id, role, scope_id = ""] of ROLES) db.put("person_role", { person_id, role, scope_id });
  // The last one isn't approved, so that there is a family waiting for the teacher to let it in.
  for (const [parent_id, child_id, approved] of [
    [DEMO.family, "person.felix", true],
    [DEMO.family2, "person.amara", true],
    [DEMO.family2, "person.obi", true],
    [DEMO.pendingFamily, "person.chloe", false],
  ] as const) {
    db.put("family", { parent_id, child_id, approved, create_date });
  }
  // No expire_date is given, which is what makes them last. Each giver is a teacher of that very
  // class in TEACHERS; keep it so when changing either list.
  for (const [code, class_id, kind, giver_id] of [
    [DEMO_CODES.room12, DEMO.room12, "text", DEMO.teacher],
    [DEMO_CODES.room3, DEMO.room3, "text", DEMO.coteacher],
    [DEMO_CODES.readingClub, DEMO.readingClub, "join", DEMO.teacher],
  ]) {
    db.put("class_code", { code, class_id, kind, giver_id });
  }
  for (const [index, [tag_name, tag_color]] of [
    ["Maths", "#396FBF"],
    ["School garden", "#B0285A"],
    ["Science", "#2C7A4B"],
  ].entries()) {
    // The tags are a thousandth of a second apart, so sorting by date gives them in the order
    // written here.
    const create = create_date + index / 1000;
    db.put("class_tag", {
      tag_id: `tag.${index + 1}`,
      class_id: DEMO.room12,
      tag_name,
      tag_color,
      create_date: create,
    });
  }
  // The eight students of Room 12 fall into two groups of four, and nobody is in both. A ninth
  // would join the second group, whose slice is open at its end.
  for (const [name, icon, members] of [
    ["Garden team", "sprout", DEMO_STUDENTS.slice(0, 4)],
    ["Weather team", "cloud", DEMO_STUDENTS.slice(4)],
  ] as const) {
    // The id is made from the icon, as in "person_group.sprout", so two groups can't have the same
    // icon here.
    const person_group_id = `person_group.${icon}`;
    db.put("student_group", { person_group_id, class_id: DEMO.room12, name, icon });
    for (const [person_id] of members) db.put("student_group_member", { person_group_id, person_id });
  }
}

/** What the start prints, so that a newcomer can sign in at once. */
export function demoAccounts({ db }: Service): string {
  // A code may have been deleted since the demo school was made, and then it isn't printed. The
  // accounts are printed without such a test.
  const holds = (code: string) => db.has("SELECT 1 FROM class_code WHERE code = @code", { code });
  // Only codes of the kind "text", which sign a device in, are listed. The one of the Reading Club
  // is for joining with an account.
  const codes: [string, string][] = [
    [DEMO_CODES.room12, "Room 12, a device for each student"],
    [DEMO_CODES.room3, "Room 3, one device for all"],
  ];
  // The longest email has 25 characters, so a width of 28 leaves at least three blanks before the
  // descriptions and keeps them in one column. A longer one would still be printed whole, but out
  // of line.
  return [
    `Accounts (password "${DEMO_PASSWORD}"):`,
    ...ACCOUNTS.map(([, email, , , what]) => `  ${email.padEnd(28)}${what}`),
    "Class codes, for students:",
    ...codes.filter(([code]) => holds(code)).map(([code, what]) => `  ${code.padEnd(28)}${what}`),
  ].join("\n");
}
