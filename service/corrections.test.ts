/*
 * Tests what the service does when a page repeats a request under the same idempotency key,
 * because the answer got lost, and has changed its mind meanwhile. The last words must hold, and
 * nothing may be stored twice. One test service starts as the module loads and all tests share its
 * database, so several compare with a list read just before instead of a fixed count. CASES and
 * UNDONE feed two tests that run once per path; the others follow a single story each. No two
 * tests use the same key.
 */
import { expect, test } from "vitest";
import { STUDENT_SEPARATOR } from "../src/core/records/class_students";
import { PUSH_CONFIRMATION } from "../src/core/records/library_approval";
import { demoActivityId } from "./activities/demo";
import { newId } from "./ids";
import { familySignupUrl } from "./people/class_codes";
import { DEMO, DEMO_CODES } from "./people/demo";
import { startTestService } from "./test_service";

/**
 * Awaited at the top, since the constants below already read the database and the outbox while the
 * tests are being collected.
 */
const kivora = await startTestService();
const { db } = kivora.service;
const [teacher, administrator, staff] = [DEMO.teacher, DEMO.schoolAdmin, DEMO.staff].map((id) =>
  kivora.as(id),
);
const ROOM = { class_id: DEMO.room12 };
const SCHOOL = { org_id: DEMO.school };
/**
 * The first listed and approved item of the room. The comment cases write on it, and the later
 * test about dates moves it.
 */
const [item_id] = db.column(
  "SELECT item_id FROM item WHERE class_id = @class_id AND is_listed = 1 AND approval_status = 1",
  ROOM,
);

type Fields = Record<string, string>;

interface Case {
  /**
   * The teacher, when it is left out.
   */
  by?: typeof teacher;
  /**
   * Goes along with both requests: what the person had right from the start.
   */
  place: object;
  /** What was sent first, without an answer, and what somebody wants then. */
  first: Fields;
  wanted: Fields;
  /** Everything of that kind. */
  stored: string;
}

/**
 * A record that no school has taken yet, for the case that creates a school. It is read before any
 * case adds records of its own.
 */
const [school_record_id] = db.column("SELECT school_record_id FROM school_record WHERE org_id IS NULL");
const ADDRESSES = "SELECT email FROM person WHERE email IS NOT NULL";
const ACCOUNT = { first_name: "Gil", last_name: "Amos", password: "long enough" };
/**
 * The list travels as JSON text inside one form field, so a correction replaces the whole text,
 * not just the address.
 */
const admin = (admin_email: string) => ({
  admin_list_json: JSON.stringify({ admins: [{ admin_email, admin_first_name: "Ivo" }] }),
});
/**
 * Finds the addresses of everybody with the role, also those from the demo data, which is why
 * cases count from what was there before.
 */
const adminsOf = (role: string) =>
  `SELECT email FROM person_role JOIN person USING (person_id) WHERE role = '${role}'`;

const FAMILY_MEMBERS = "SELECT email FROM family JOIN person ON person_id = parent_id";
// Must come before CASES: the case for accepting an invite takes its id from this mail as soon as
// the object is built.
await teacher.post("/api/invite/family/create", {
  ...ROOM,
  invites_json: { "person.noor": ["kim@mail.test"] },
});
/**
 * Tokens and invite ids stand at the end of the links: "a/b/c" gives "c".
 */
const lastPartOf = (link: string) => link.split("/").at(-1)!;

const names = (...all: string[]) => ({ student_names: all.join(STUDENT_SEPARATOR) });

/**
 * The paths are the keys, so each has one case. They run in this order on one database, and what a
 * case leaves behind belongs to the next one's starting list. In create_class_copies nothing was
 * misspelt: the first request merely lacks the folder, so its new row reads "no folder" and, once
 * corrected, "tag.1".
 */
const CASES: Record<string, Case> = {
  "/api/class/tags/add": {
    place: ROOM,
    first: { tag_name: "Atr" },
    wanted: { tag_name: "Art" },
    stored: "SELECT tag_name FROM class_tag",
  },
  "/api/class/student_group/edit": {
    place: ROOM,
    first: { name: "Foxs" },
    wanted: { name: "Foxes" },
    stored: "SELECT name FROM student_group",
  },
  "/api/skills/create_skill_v2": {
    place: {},
    first: { name: "Cuonting", code: "C1" },
    wanted: { name: "Counting", code: "C1" },
    stored: "SELECT name FROM skill",
  },
  "/api/class/bulk_add_students": {
    place: ROOM,
    first: names("Ada Byron", "Bne Okoro"),
    wanted: names("Ada Byron", "Ben Okoro", "Cleo Park"),
    stored:
      "SELECT display_name FROM person JOIN class_student USING (person_id) WHERE class_id = 'class.room-12'",
  },
  "/api/class/add_student_v2": {
    place: ROOM,
    first: { student_name: "Din" },
    wanted: { student_name: "Dina" },
    stored: "SELECT display_name FROM person",
  },
  "/api/org/create_org_student": {
    by: administrator,
    place: SCHOOL,
    first: { first_name: "Elli", student_org_id: "E-1", email: "elli@school.test" },
    wanted: { first_name: "Ellie", student_org_id: "E-1", email: "elli@school.test" },
    stored: "SELECT first_name FROM person",
  },
  "/api/org/create_org_teacher": {
    by: administrator,
    place: { ...SCHOOL, first_name: "Fay", last_name: "Wu" },
    first: { email: "fay@shcool.test" },
    wanted: { email: "fay@school.test" },
    stored: ADDRESSES,
  },
  "/api/person/teacher/create": {
    by: kivora.visitor,
    place: ACCOUNT,
    first: { email: "gil@shcool.test" },
    wanted: { email: "gil@school.test" },
    stored: ADDRESSES,
  },
  "/api/person/student/create": {
    by: kivora.visitor,
    place: { ...ACCOUNT, email: "hal@school.test", join_code: DEMO_CODES.readingClub },
    first: { first_name: "Hla" },
    wanted: { first_name: "Hal" },
    stored: "SELECT first_name FROM person",
  },
  "/api/person/parent/create": {
    by: kivora.visitor,
    place: {
      ...ACCOUNT,
      ...ROOM,
      child_id: "person.noor",
      class_signup_token: lastPartOf(familySignupUrl(kivora.service, DEMO.room12)),
    },
    first: { email: "ida@mial.test" },
    wanted: { email: "ida@mail.test" },
    stored: FAMILY_MEMBERS,
  },
  "/api/invite/family/accept": {
    by: kivora.visitor,
    place: {
      ...ACCOUNT,
      family_invite_id: lastPartOf(kivora.service.outbox.to("kim@mail.test")!.link!),
    },
    first: { email: "kim@mial.test" },
    wanted: { email: "kim@mail.test" },
    stored: FAMILY_MEMBERS,
  },
  "/api/district/create_district": {
    by: staff,
    place: { name: "Elm" },
    first: admin("ivo@shcool.test"),
    wanted: admin("ivo@school.test"),
    stored: adminsOf("district_admin"),
  },
  "/api/org/create_org": {
    by: staff,
    place: { org_name: "Elm School", domains: "school.test", school_record_id },
    first: admin("jo@shcool.test"),
    wanted: admin("jo@school.test"),
    stored: adminsOf("org_admin"),
  },
  "/api/school/create_school_record": {
    by: staff,
    place: { city: "Austin", state: "TX", country: "US" },
    first: { school_name: "Ohk School" },
    wanted: { school_name: "Oak School" },
    stored: "SELECT name FROM school_record",
  },
  "/api/admin/create_or_edit_school": {
    by: staff,
    place: { city: "Austin", state: "TX", country: "US" },
    first: { name: "Asch School" },
    wanted: { name: "Ash School" },
    stored: "SELECT name FROM school_record",
  },
  "/api/org/send_invite_coadmin_email": {
    by: administrator,
    place: SCHOOL,
    first: { to_address: "kai@shcool.test" },
    wanted: { to_address: "kai@school.test" },
    stored: "SELECT email FROM admin_invite",
  },
  "/api/lti/register_district": {
    by: kivora.as(DEMO.districtAdmin),
    place: { district_id: DEMO.district, domain_url: "https://platform.test" },
    first: { client_id: "10007" },
    wanted: { client_id: "1007" },
    stored: "SELECT client_id FROM lms_registration",
  },
  "/api/class/create_class_v2": {
    place: {},
    first: { class_name: "Rom 14" },
    wanted: { class_name: "Room 14" },
    stored: "SELECT class_name FROM class",
  },
  "/api/org/create_org_class": {
    by: administrator,
    place: { ...SCHOOL, class_name: "Choir" },
    first: { teacher_ids: DEMO.teacher },
    wanted: { teacher_ids: DEMO.coteacher },
    stored: "SELECT person_id FROM class_teacher JOIN class USING (class_id) WHERE class_name = 'Choir'",
  },
  "/api/item/add_comment": {
    place: { item_id },
    first: { comment_text: "Wel done" },
    wanted: { comment_text: "Well done" },
    stored: "SELECT text FROM item_comment",
  },
  "/api/item/private_notes/add": {
    place: { item_id },
    first: { comment_text: "Ask Ana" },
    wanted: { comment_text: "Ask Anna" },
    stored: "SELECT text FROM private_note",
  },
  "/api/prompt/add": {
    place: ROOM,
    first: { name: "Draw a tere" },
    wanted: { name: "Draw a tree" },
    stored: "SELECT name FROM activity",
  },
  "/api/prompt/collection/new": {
    place: {},
    first: { name: "Sping" },
    wanted: { name: "Spring" },
    stored: "SELECT name FROM activity_collection",
  },
  "/api/prompt/create_user_copy": {
    place: { prompt_id: demoActivityId("weather"), save_immediately: "1" },
    first: { name: "Wether" },
    wanted: { name: "Weather at home" },
    stored: "SELECT name FROM activity",
  },
  "/api/prompt/create_class_copies": {
    place: {
      prompt_id: demoActivityId("weather"),
      assignee_ids_map: JSON.stringify({ [DEMO.room12]: true }),
    },
    first: {},
    wanted: { tag_ids_map: JSON.stringify({ [DEMO.room12]: ["tag.1"] }) },
    stored: `SELECT coalesce(tag_id, 'no folder') FROM activity LEFT JOIN activity_tag USING (prompt_id)
       WHERE class_id = 'class.room-12'`,
  },
};

/**
 * Sorted, because the queries name no order and the lists are compared as a whole. Duplicates stay
 * in, so a thing stored twice shows.
 */
const listOf = (stored: string) => db.column(stored).map(String).toSorted();

test.each(Object.entries(CASES))(
  "%s: who corrects something after a lost answer finds it once, as it was said last",
  async (path, { by = teacher, place, first, wanted, stored }) => {
    // One key for all five requests of a case. The path in it keeps the cases apart.
    const headers = { "idempotency-key": `corrected ${path}` };
    const send = async (fields: Fields) => {
      // The fields come last and win over the place: the student's case has "Gil" from ACCOUNT,
      // but sends "Hla" and then "Hal".
      const body = new URLSearchParams({ ...(place as Fields), ...fields });
      const reply = await by.fetch(path, { method: "POST", body, headers });
      expect(await reply.json()).toMatchObject({ status: "OK" });
    };
    const before = listOf(stored);
    await send(first);
    const afterFirst = listOf(stored);
    await send(wanted);
    const corrected = listOf(stored);
    // Neither list may equal the one from the start, or a request that stores nothing would pass
    // for a correction.
    expect([afterFirst, corrected]).not.toContainEqual(before);
    // Values that were right both times, such as the code "C1", don't fail here, as the query
    // reads only the column that was corrected.
    for (const text of Object.values(first)) expect(corrected).not.toContain(text);
    // Its own answer may get lost, and they may change their mind again.
    for (const [fields, expected] of [
      [wanted, corrected],
      [first, afterFirst],
      [wanted, corrected],
    ] as const) {
      // First the same words again, which must change nothing, then back to the mistake, then the
      // right words once more. Each time the list must be exactly the one that these words gave
      // before.
      await send(fields);
      expect(listOf(stored)).toEqual(expected);
    }
    // Counted from the start, the correction adds a single row, as it takes the place of the
    // mistake. The bulk case ends with three: Ada and Ben, where "Bne" was, and Cleo, who was only
    // in the second list.
    expect(corrected).toHaveLength(before.length + (path.includes("bulk_add") ? 3 : 1));
  },
);

test("a teacher doesn't approve other words than those before them", async () => {
  const student = kivora.as("person.chloe");
  const say = (comment_text: string) =>
    student.fetch("/api/item/add_comment", {
      method: "POST",
      headers: { "idempotency-key": "said twice" },
      body: new URLSearchParams({ item_id: String(item_id), comment_text }),
    });
  const { response } = (await (await say("Nice")).json()) as { response: { comment_id: string } };
  // The same key as for "Nice", so this rewrites that comment instead of adding another.
  await say("Silly");
  // The version as it was before the rewriting. The teacher's approval is for "Nice", and 409
  // keeps it from covering "Silly".
  const entries = [{ obj_id: response.comment_id, version: 1 }];
  const params = { ...ROOM, item_approval_info: { item_approval_info: entries } };
  expect((await teacher.post("/api/class/bulk_approve_items_v3", params)).outcome).toBe(409);
});

/** Sends one thing under one key, as a page does until it has an answer. */
const tries = (by: typeof teacher, path: string, place: object) => async (fields: Fields) => {
  // Depends on the path alone, not on the fields or on who sends: two calls of tries with one path
  // carry on the same request.
  const headers = { "idempotency-key": `tried ${path}` };
  const body = new URLSearchParams({ ...(place as Fields), ...fields });
  const reply = await by.fetch(path, { method: "POST", body, headers });
  // A refusal makes the promise reject with this assertion's message, which the test about
  // passwords relies on.
  expect(await reply.json()).toMatchObject({ status: "OK" });
};

test.each([
  ["/api/prompt/add", ROOM, { name: "Never mind" }],
  [
    "/api/prompt/create_class_copies",
    { prompt_id: demoActivityId("weather") },
    { assignee_ids_map: JSON.stringify({ [DEMO.readingClub]: true }) },
  ],
])("%s: what somebody gives up after a lost answer is gone", async (path, place, fields) => {
  const send = tries(teacher, path, place);
  const activities = () => listOf("SELECT prompt_id FROM activity");
  const before = activities();
  await send(fields);
  expect(activities()).toHaveLength(before.length + 1);
  // Twice, as the answer to giving up may get lost too. Only the place goes along, without the
  // fields, so the key has to tell what is to vanish.
  for (let count = 0; count < 2; count++) await send({ is_given_up: "1" });
  // Compares the ids, not just their number: an older activity must not have gone in place of the
  // new one.
  expect(activities()).toEqual(before);
});

test("who gives up a date after a lost answer leaves the one that a colleague has set since", async () => {
  const date = () =>
    Number(db.column("SELECT create_date FROM item WHERE item_id = @item_id", { item_id })[0]);
  const path = "/api/item/update_create_date";
  const send = tries(teacher, path, { item_id });
  // Giving up sends the old date along. In the first round the date goes from first to wrong and
  // back to first. In the second the colleague sets 1,600,000,000 after the wrong one, and giving
  // up must not touch that.
  const [first, wrong, colleagues] = [date(), 1_500_000_000, 1_600_000_000];
  await send({ create_date: String(wrong) });
  await send({ create_date: String(first), is_given_up: "1" });
  expect(date()).toBe(first);
  await send({ create_date: String(wrong) });
  await kivora.as(DEMO.coteacher).post(path, { item_id, create_date: colleagues });
  await send({ create_date: String(first), is_given_up: "1" });
  expect(date()).toBe(colleagues);
});

const newRecord = async () => {
  const place = { name: "Yew School", city: "Austin", state: "TX", country: "US" };
  const { response } = await staff.post("/api/admin/create_or_edit_school", place);
  return response.school.school_record_id as string;
};

test("of two school records the one stays that was chosen last", async () => {
  const [one, other] = [await newRecord(), await newRecord()];
  // Only this record has a zip, which shows at the end whether it came through the changes of
  // mind.
  db.change("school_record", { school_record_id: one, zip: "111" });
  const send = tries(staff, "/api/admin/merge_schools", { city: "Austin", country: "US" });
  // Three choices under one key: one stays, then the other, then the first again. The last sends
  // no zip, yet "111" is expected, so the empty zip of the first choice must leave no trace. Nor
  // may the record that lost in between be missing when it is chosen again.
  await send({ new_school_id: one, old_school_id: other, name: "Yw", zip: "" });
  await send({ new_school_id: other, old_school_id: one, name: "Yew" });
  await send({ new_school_id: one, old_school_id: other, name: "Yew" });
  expect(
    db.all("SELECT school_record_id, name, zip FROM school_record WHERE school_record_id IN (@one, @other)", {
      one,
      other,
    }),
  ).toEqual([{ school_record_id: one, name: "Yew", zip: "111" }]);
});

test("the password that was typed last holds, until somebody has come in", async () => {
  const email = "family2@kivora.test";
  const signIn = async (password: string) =>
    (await kivora.visitor.post("/api/auth/login", { email, password })).outcome;
  await kivora.visitor.post("/api/auth/reset_password", { email });
  // The link of the mail carries the token, and all three changes of the password use this same
  // one.
  const password_token = lastPartOf(kivora.service.outbox.to(email)!.link!);
  const path = "/api/auth/change_password";
  const send = tries(kivora.visitor, path, { password_token });
  await send({ new_password: "mistpyed one" });
  await send({ new_password: "the right one" });
  // More than a check: this sign-in is what ends the time in which the password can still be
  // corrected.
  expect(await signIn("the right one")).toBe("OK");
  // The text is from the assertion inside tries, which fails because the reply isn't "OK".
  await expect(send({ new_password: "somebody else's" })).rejects.toThrow("to match object");
  expect(await signIn("the right one")).toBe("OK");
});

test("a family member who has corrected the child waits for that one alone, also after another sign-in", async () => {
  const class_signup_token = lastPartOf(familySignupUrl(kivora.service, DEMO.room12));
  // Signs in anew on each call while the key stays the same, so the correction must be recognised
  // by the person, not by the session.
  const ask = (child_id: string) =>
    tries(kivora.as(DEMO.family2), "/api/class/add_parent", { ...ROOM, class_signup_token })({ child_id });
  // Leaves out approved children, so those that the person already has don't get into the
  // comparison.
  const waiting = () =>
    listOf(`SELECT child_id FROM family WHERE parent_id = '${DEMO.family2}' AND NOT approved`);
  await ask("person.dylan");
  expect(waiting()).toEqual(["person.dylan"]);
  await ask("person.hana");
  expect(waiting()).toEqual(["person.hana"]);
});

/**
 * For requests that bring about a state instead of adding a thing. Here undo sets up what the
 * request has to clear away, and left is a query that finds a row as long as it isn't cleared.
 */
const UNDONE: Record<string, { by: typeof teacher; fields?: Fields; undo: () => unknown; left: string }> = {
  "/api/sessions/delete_others": {
    by: teacher,
    // Gives the teacher one more session. The query skips one row, so it finds something only
    // while there are at least two: the caller's own may stay.
    undo: () => kivora.as(DEMO.teacher),
    left: `SELECT 1 FROM session WHERE person_id = '${DEMO.teacher}' LIMIT 1 OFFSET 1`,
  },
  "/api/person/disable_two_factor_authentication": {
    by: teacher,
    fields: { method: "email" },
    undo: () => db.put("two_factor", { person_id: DEMO.teacher, is_email_enabled: true }),
    left: "SELECT 1 FROM two_factor WHERE is_email_enabled",
  },
  "/api/admin/prompt_library/push_beta_to_prod": {
    by: staff,
    fields: { confirmation: PUSH_CONFIRMATION },
    // A new id each time makes beta differ from prod again. With a fixed text the second round
    // would find both equal already and prove nothing.
    undo: () =>
      db.put("library_page", { environment: "beta", page_id: "community", configuration: newId("") }),
    left: `SELECT 1 FROM library_page AS beta JOIN library_page AS prod USING (page_id)
      WHERE beta.environment = 'beta' AND prod.environment = 'prod' AND beta.configuration != prod.configuration`,
  },
};

test.each(Object.entries(UNDONE))(
  "%s: what was undone elsewhere since its answer got lost is done anew",
  async (path, { by, fields, undo, left }) => {
    // The second round sends the same key after the state was undone. If the service merely
    // repeated its first answer, the reply would be "OK" as well, but the query would still find a
    // row.
    for (let count = 0; count < 2; count++) {
      undo();
      const headers = { "idempotency-key": `undone ${path}` };
      // Without fields the body is simply empty.
      const reply = await by.fetch(path, { method: "POST", body: new URLSearchParams(fields), headers });
      expect(await reply.json()).toMatchObject({ status: "OK" });
      expect(db.has(left)).toBe(false);
    }
  },
);
