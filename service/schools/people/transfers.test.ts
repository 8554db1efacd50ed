/*
 * Calls the API that finds and moves teachers into a school against a running test service, then
 * checks its replies, the stored roles and the mails. People for the table-driven test are stored
 * while the module loads, each made to fall into one list of the summary, and that test looks them
 * up, tries to move them and looks again. The tests share one service and database, so later ones
 * start from what earlier ones have moved and their order counts.
 */
import { expect, test } from "vitest";
import { TEACHER_SEPARATOR, type TransferSummary } from "../../../src/core/records/school_people";
import { DEMO } from "../../people/demo";
import { startTestService } from "../../test_service";

const kivora = await startTestService();
const { db } = kivora.service;
const admin = kivora.as(DEMO.schoolAdmin);
const SCHOOL = { org_id: DEMO.school };

db.put("district", { district_id: "district.far", name: "Far", create_date: 0 });
// Two schools outside the administrator's district: one belongs to another district, the other to
// none. Teachers listed at either must come out as blocked, since a school without a district
// shares it with nobody.
for (const [org_id, district_id] of [
  ["org.far", "district.far"],
  ["org.alone", null],
]) {
  db.put("org", { org_id: org_id!, district_id, name: org_id!, create_date: 0 });
}

/** One domain is the school's. Its record in the directory is "school.1". */
const CASES: [
  who: string,
  email: string,
  situation: { schools?: string[]; hasNamedSchool?: boolean; role?: string },
  listed: keyof TransferSummary,
  isMoved: boolean,
][] = [
  ["own", "own@willowbrook.test", {}, "teachers_to_be_added_to_first_org", true],
  ["capitals", "Capitals@WILLOWBROOK.test", {}, "teachers_to_be_added_to_first_org", true],
  ["stranger", "stranger@home.test", {}, "teachers_without_valid_domain", false],
  ["subdomain", "subdomain@x.willowbrook.test", {}, "teachers_without_valid_domain", false],
  ["trick", "trick@notwillowbrook.test", {}, "teachers_without_valid_domain", false],
  ["pending", "pending@home.test", { hasNamedSchool: true }, "teachers_to_be_added_to_first_org", true],
  [
    "colleague",
    "colleague@willowbrook.test",
    { schools: [DEMO.school2] },
    "teachers_to_be_added_to_subsequent_org",
    true,
  ],
  [
    "far",
    "far@willowbrook.test",
    { schools: ["org.far"] },
    "teachers_to_be_added_to_subsequent_org_blocked",
    false,
  ],
  [
    "both",
    "both@willowbrook.test",
    { schools: [DEMO.school2, "org.far"] },
    "teachers_to_be_added_to_subsequent_org_blocked",
    false,
  ],
  [
    "alone",
    "alone@willowbrook.test",
    { schools: ["org.alone"], hasNamedSchool: true },
    "teachers_to_be_added_to_subsequent_org_blocked",
    false,
  ],
  ["here", "here@home.test", { schools: [DEMO.school] }, "teachers_with_valid_domain_already_in_org", true],
  ["unconfirmed", "unconfirmed@willowbrook.test", {}, "unconfirmed_emails", false],
  ["parent", "parent@willowbrook.test", { role: "parent" }, "emails_of_others", false],
  ["staff", "staff@willowbrook.test", { role: "admin" }, "emails_of_others", false],
  [
    "principal",
    "principal@willowbrook.test",
    { schools: [DEMO.school], role: "org_admin" },
    "teachers_to_be_added_to_first_org",
    true,
  ],
];

// One role row is stored for each school, so "both" is listed at two schools of which only one is
// in the district, and that one outsider is enough to block the move. Who has no `schools` gets a
// single row with an empty scope.
for (const [who, email, { schools = [""], hasNamedSchool, role = "teacher" }] of CASES) {
  const person_id = `person.${who}`;
  const school_record_id = hasNamedSchool ? "school.1" : null;
  db.put("person", {
    person_id,
    email,
    first_name: who,
    display_name: who,
    email_verified: who !== "unconfirmed",
    password_hash: "their own",
    school_record_id,
    create_date: 0,
  });
  for (const scope_id of schools) db.put("person_role", { person_id, role, scope_id });
}

// The title takes the first four entries of a row; `isMoved` is used in the body alone.
test.each(CASES)("%s (%s): %o is in %s", async (who, email, _, expected, isMoved) => {
  const summary = async () => {
    const params = { ...SCHOOL, teacher_emails: ` ${email.toLowerCase()} ::: :::` };
    const { response } = await admin.get<TransferSummary>(
      "/api/org/get_bulk_teacher_transfer_summary",
      params,
    );
    // Keeping the lists that aren't empty lets the comparison below prove two things: the address
    // is in the expected list, and in no other.
    return Object.entries(response).filter(([, found]) => found.length);
  };
  const before = await summary();
  expect(before.map(([list]) => list)).toEqual([expected]);
  // The address may be a guess.
  expect(JSON.stringify(before)).not.toContain("display_name");
  const move = { ...SCHOOL, teacher_ids: `person.${who}` };
  const { outcome } = await admin.post("/api/org/bulk_transfer_teachers_into_org", move);
  // For "here" a move counts as done although nothing changes: who is listed already is passed
  // over without an error. A refusal has a number as its outcome instead of "OK".
  expect(outcome === "OK").toBe(isMoved);
  expect((await summary()).map(([list]) => list)).toEqual([
    isMoved ? "teachers_with_valid_domain_already_in_org" : expected,
  ]);
});

test("whom the school has let go before they ever came is added again, and no account that somebody has used", async () => {
  const email = "ida@willowbrook.test";
  const { response } = await admin.post("/api/org/create_org_teacher", {
    ...SCHOOL,
    ...{ first_name: "Ida", last_name: "Holm", email },
  });
  const teacher_id = response.teacher_obj.person_id as string;
  // Each round lets her go and then adds her by id, so what the transfer makes of her account
  // depends only on what was changed between rounds.
  const addAgain = async () => {
    await admin.post("/api/org/remove_teacher_from_school_and_classes", { ...SCHOOL, teacher_id });
    const move = { ...SCHOOL, teacher_ids: teacher_id };
    return (await admin.post("/api/org/bulk_transfer_teachers_into_org", move)).outcome;
  };
  const mails = () => kivora.service.outbox.mails.filter(({ to }) => to === email).length;
  // Of the two mails, one is older than the transfer and one is the activation link that it sends.
  expect([await addAgain(), mails()]).toEqual(["OK", 2]);
  expect(kivora.service.outbox.to("schooladmin@kivora.test")!.text).toMatch(/never signed in.*\nIda Holm/);
  // Another school of the district has written to her, too.
  const other = { person_id: teacher_id, role: "teacher", scope_id: DEMO.school2 };
  // With this row she has two schools after the transfer, so no further link goes out and the
  // count stays at two. The move itself succeeds, as both schools are in one district.
  db.put("person_role", other);
  expect([await addAgain(), mails()]).toEqual(["OK", 2]);
  db.remove("person_role", other);
  // By a way that says nothing about the address.
  kivora.as(teacher_id);
  // Her domain is the school's and no other school lists her, so the 409 comes from the address:
  // once the account is in use, it no longer passes as proven.
  expect([await addAgain(), mails()]).toEqual([409, 2]);
});

test("a whole school's teachers who wait and never came are added at once, and each has a mail", async () => {
  const ids = Array.from({ length: 300 }, (_, index) => `awaited.${index}`);
  const emails = ids.map((id) => `${id}@willowbrook.test`);
  for (const [index, person_id] of ids.entries()) {
    const named = { school_record_id: "school.1", display_name: person_id };
    // Neither a password nor a confirmed address is stored, unlike for the people of the table
    // above. They have named the school, which makes them pending.
    db.put("person", { person_id, email: emails[index], ...named, create_date: 0 });
    db.put("person_role", { person_id, role: "teacher" });
  }
  const pending = await admin.get("/api/org/get_associated_teachers", SCHOOL);
  const offered = pending.response.teachers.map(({ person_id }: { person_id: string }) => person_id);
  expect(offered).toEqual(expect.arrayContaining(ids));
  const listed = { ...SCHOOL, teacher_emails: emails.join(TEACHER_SEPARATOR) };
  const summary = await admin.get<TransferSummary>("/api/org/get_bulk_teacher_transfer_summary", listed);
  expect(summary.response.teachers_to_be_added_to_first_org).toHaveLength(ids.length);
  const move = { ...SCHOOL, teacher_ids: ids.join(TEACHER_SEPARATOR) };
  expect((await admin.post("/api/org/bulk_transfer_teachers_into_org", move)).outcome).toBe("OK");
  const { outbox } = kivora.service;
  // Comparing the addresses left without a mail, not a count, makes a failure name them.
  expect(emails.filter((email) => !outbox.to(email))).toEqual([]);
});

test("one teacher who may not be moved keeps the others where they are", async () => {
  // The table's test has moved this teacher into the school. Without taking that back, they would
  // be skipped as listed and the test would prove nothing.
  db.run("DELETE FROM person_role WHERE person_id = 'person.own' AND scope_id = @school", {
    school: DEMO.school,
  });
  db.put("person_role", { person_id: "person.own", role: "teacher" });
  // The order matters: the movable teacher comes first and is listed before the second one is
  // refused, so the check of the roles shows that the transaction was rolled back.
  const move = { ...SCHOOL, teacher_ids: "person.own:::person.stranger" };
  expect((await admin.post("/api/org/bulk_transfer_teachers_into_org", move)).outcome).toBe(409);
  expect(db.has("SELECT 1 FROM person_role WHERE person_id = 'person.own' AND scope_id != ''")).toBe(false);
});

test("pending teachers are offered until they are added, and hidden ones stay known", async () => {
  const names = async () => {
    const { response } = await admin.get("/api/org/get_associated_teachers", SCHOOL);
    return response.teachers.map(({ display_name }: { display_name: string }) => display_name);
  };
  // These two remain only because of the tests before: "pending" has been added by now, as have
  // the three hundred, and "alone" is blocked by a school outside the district.
  expect(await names()).toEqual(["Leon Fischer", "Nadia Petrova"]);
  // The second id isn't pending, so it is dropped without an error and doesn't appear among the
  // hidden ones below.
  const teacher_ids = "person.nadia:::person.own";
  await admin.post("/api/org/bulk_hide_pending_teachers", { ...SCHOOL, teacher_ids });
  const org = async () => (await admin.get("/api/org/info", SCHOOL)).response;
  expect(await org()).toMatchObject({
    hidden_pending_teacher_ids: ["person.nadia"],
    valid_domains: ["kivora.test", "willowbrook.test"],
  });
  const move = { ...SCHOOL, teacher_ids: "person.leon" };
  // Read before the move, as the reply is expected to count the new teacher already.
  const { teacher_count } = await org();
  const { response } = await admin.post("/api/org/bulk_transfer_teachers_into_org", move);
  expect(response.org.teacher_count).toBe(teacher_count + 1);
  expect(kivora.service.outbox.to("schooladmin@kivora.test")!.text).toContain("leon@kivora.test");
  // She was hidden above and is still in the reply: hiding only records her id with the school.
  expect(await names()).toEqual(["Nadia Petrova"]);
});
