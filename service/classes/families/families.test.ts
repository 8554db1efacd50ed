/*
 * Tries the ways in which families get access to a child's journal, and lose it again, through the
 * routes of a running test service. The tests share one database and one outbox and run in order,
 * so rows left by one are there for the next, and several tests put back what they changed. Links
 * and tokens are mostly taken from the mails in the outbox, as a family would do it.
 */
import { expect, test } from "vitest";
import { InviteFamilyCreateError } from "../../../src/core/records/enums";
import type { FamilyInvitesOfClass } from "../../../src/core/records/family";
import { SIGN_IN_ERRORS } from "../../../src/core/records/sign_in";
import { classCode, familySignupUrl } from "../../people/class_codes";
import { DEMO, DEMO_PASSWORD } from "../../people/demo";
import type { InvitationRow } from "../../people/families/invitations";
import { addStudents, MOST_STUDENTS } from "../../people/membership";
import { personRow } from "../../people/rows";
import { startTestService, type Caller } from "../../test_service";
import { DEMO_FAMILY_CLASSES } from "./demo";

const kivora = await startTestService();
const { service, visitor } = kivora;
const { db, outbox } = service;
const teacher = kivora.as(DEMO.teacher);
const room12 = { class_id: DEMO.room12 };

/**
 * Gives one result for each contact, in the order they were passed: the error if it was refused,
 * else the status of its invitation.
 */
async function invite(student: string, ...contacts: string[]) {
  const reply = await teacher.post("/api/invite/family/create", {
    ...room12,
    invites_json: { [student]: contacts },
  });
  return Object.values(reply.response[student] as object).map(({ error, status }) => error ?? status);
}

/**
 * This is the token from the mail. The visitors' routes take it as family_invite_id, while the
 * teachers' routes expect the row's own id under that name.
 */
const idIn = (email: string) => outbox.to(email)!.link!.split("/").at(-1)!;

/**
 * Everybody who signs up gets the same name, so the tests tell them apart by address or id.
 */
const newPerson = (email: string) => ({
  email,
  first_name: "Ada",
  last_name: "Byron",
  password: "long enough",
});

/**
 * The first of each pair is the contact while an invitation is open, and the person's name once
 * they are connected.
 */
async function invitesOf(student: string): Promise<[string, string][]> {
  const { response } = await teacher.get<FamilyInvitesOfClass>(
    "/api/invite/family/get_invites_for_class",
    room12,
  );
  return response.connected_family_members[student]!.map((entry) => [
    entry.name_or_contact_info,
    entry.status,
  ]);
}

/**
 * Rests on the rights check of childClasses alone, so it is also true where none of the child's
 * classes is open to families.
 */
const seesChild = async (caller: Caller, child_id: string) =>
  (await caller.get("/api/person/parent/child_classes", { child_id })).outcome === "OK";

test("an invitation by mail connects whoever signs up with it, once, and ends with a removal", async () => {
  // Typed with a capital letter on purpose: the page shows the address as it was typed, but mail
  // and sign-up work with it in lower case.
  expect(await invite("person.noor", "Ada@mail.test")).toEqual(["pending"]);
  const family_invite_id = idIn("ada@mail.test");
  const get = async () => (await visitor.get("/api/invite/family/get", { family_invite_id })).response;
  expect(await get()).toMatchObject({
    status: "pending",
    email: "Ada@mail.test",
    is_completed_account: false,
    student: { first_name: "Noor" },
  });

  const accept = (email: string) =>
    visitor.post("/api/invite/family/accept", { ...newPerson(email), family_invite_id });
  // No approval is needed, since the teacher chose the address by inviting it.
  const { response } = await accept("ada@mail.test");
  expect(response).toMatchObject({ need_approval: false, person: { children_ids: ["person.noor"] } });
  expect((await get()).status).toBe("new_account_completed");
  expect(await invitesOf("person.noor")).toEqual([["Ada Byron", "already_connected"]]);
  // Somebody to whom the mail was passed on gets neither access nor an account.
  expect((await accept("other@mail.test")).outcome).toBe(400);
  // The refusal has to come before the account is made, or a stranger would be left with one that
  // has no child.
  expect(db.has("SELECT 1 FROM person WHERE email = 'other@mail.test'")).toBe(false);

  const ada = kivora.as(response.person.person_id);
  expect(await seesChild(ada, "person.noor")).toBe(true);
  // Kept from before the removal, to compare it below: the child's code has to change, or the
  // removed person could come back with the printed sheet.
  const paper = classCode(service, "family", DEMO.room12, { person_id: "person.noor" }).code;
  const remove = (parent_id: string) =>
    teacher.post("/api/class/remove_parent", { ...room12, student_id: "person.noor", parent_id });
  await remove(response.person.person_id);
  expect(await seesChild(ada, "person.noor")).toBe(false);
  expect(classCode(service, "family", DEMO.room12, { person_id: "person.noor" }).code).not.toBe(paper);
  // A page opened earlier may still show somebody whose account is gone.
  expect((await remove("person.gone")).outcome).toBe("OK");
  // Address and password are right, so the 404 can only be about the invitation, which the removal
  // has ended.
  const again = { email: "ada@mail.test", password: "long enough", family_invite_id };
  expect((await visitor.post("/api/invite/family/login", again)).outcome).toBe(404);
});

test("whoever has an account accepts by signing in to it, at either address", async () => {
  // Both sign-in routes have to take the invitation along, so each is tried with a student of its
  // own.
  for (const [student, path] of [
    ["person.hana", "/api/invite/family/login"],
    ["person.chloe", "/api/auth/login"],
  ] as const) {
    await invite(student, "family@kivora.test");
    const signIn = (password: string) =>
      visitor.post(path, {
        email: "family@kivora.test",
        password,
        role: "parent",
        family_invite_id: idIn("family@kivora.test"),
      });
    // A wrong password is answered as such and doesn't use up the invitation, as the next sign-in
    // shows.
    expect((await signIn("wrong")).outcome).toBe(900);
    expect((await signIn(DEMO_PASSWORD)).response.person.children_ids).toContain(student);
    // The link in the mail goes on signing in the same person.
    expect((await signIn(DEMO_PASSWORD)).outcome).toBe("OK");
  }
});

test("whoever is family already keeps their first date with another invitation: it says which former journals are theirs", async () => {
  const link = { parent_id: DEMO.family, child_id: "person.felix" };
  // A date that no new row would get, so that it can be recognised afterwards.
  db.change("family", { ...link, create_date: 7 });
  // Sent to an address that isn't the account's: it is whoever signs in with the invitation that
  // counts.
  await invite("person.felix", "rosa@work.test");
  const signIn = { email: "family@kivora.test", password: DEMO_PASSWORD };
  const family_invite_id = idIn("rosa@work.test");
  const reply = await visitor.post("/api/invite/family/login", { ...signIn, family_invite_id });
  expect(reply.outcome).toBe("OK");
  // Had accepting written the row anew, its date would be today's and nothing would be found.
  expect(db.has("SELECT 1 FROM family WHERE child_id = @child_id AND create_date = 7", link)).toBe(true);
});

test("a child's own account is nobody's family, though it has a parent's address", async () => {
  await invite("person.chloe", "student@kivora.test");
  const family_invite_id = idIn("student@kivora.test");
  // The same child is offered by mail and on paper, so that every entrance below can be tried with
  // the student's account.
  const { code: qr_code } = classCode(service, "family", DEMO.room12, { person_id: "person.chloe" });
  const handout = { ...room12, child_id: "person.chloe", qr_code };
  const { response } = await visitor.get("/api/invite/family/get", { family_invite_id });
  // An account does exist, but as a student's it doesn't count, so the page won't take the visitor
  // for a family member who can sign in.
  expect(response.is_completed_account).toBe(false);
  const own = { ...newPerson("student@kivora.test"), password: DEMO_PASSWORD };
  const mateo = kivora.as(DEMO.student);
  // Four ways in: adding a child while signed in, signing up with the handout, accepting the mail,
  // and signing in from it. They must all refuse with the same words.
  for (const reply of [
    await mateo.post("/api/class/add_parent", handout),
    await visitor.post("/api/person/parent/create", { ...own, ...handout }),
    await visitor.post("/api/invite/family/accept", { ...own, family_invite_id }),
    await visitor.post("/api/invite/family/login", { ...own, family_invite_id }),
  ]) {
    expect(reply.error).toMatchObject({ error_title: "This is a student's account" });
  }
  // DEMO is passed whole, as the statement picks out its student entry by name.
  expect(db.has("SELECT 1 FROM family WHERE parent_id = @student", DEMO)).toBe(false);

  // A mother who came in by the students' entrance.
  db.run("UPDATE person SET email = 'mum@mail.test' WHERE person_id = @student", DEMO);
  // Copies the student's row, so the demo password works for her too. The student was given
  // another address just before, which leaves this one to her.
  db.put("person", {
    ...personRow(db, DEMO.student)!,
    person_id: "person.mother",
    email: "student@kivora.test",
  });
  db.put("person_role", { person_id: "person.mother", role: "student" });
  const mother = kivora.as("person.mother");
  // With a student's role the handout alone isn't enough, even though this account belongs to an
  // adult.
  expect((await mother.post("/api/class/add_parent", handout)).outcome).toBe(400);
  // Had she done so with Google, she would be asked to sign in with that: then she is family from the start.
  const { password_hash } = personRow(db, "person.mother")!;
  db.change("person", { person_id: "person.mother", password_hash: null });
  // The password is right, yet without a stored hash it can't be compared, so the address is
  // reported as in use.
  const signUp = await visitor.post("/api/person/parent/create", { ...own, ...handout });
  expect(signUp.outcome).toBe(SIGN_IN_ERRORS.emailInUse);
  db.change("person", { person_id: "person.mother", password_hash });
  // With the hash back in place, signing in from the mail makes her family in spite of her role.
  expect((await visitor.post("/api/invite/family/login", { ...own, family_invite_id })).outcome).toBe("OK");
  expect(await seesChild(mother, "person.chloe")).toBe(true);
});

test("each contact is answered by itself", async () => {
  const { ALREADY_CONNECTED, ALREADY_INVITED, NOT_AN_EMAIL_ADDRESS, MAX_FAMILY_MEMBERS_REACHED } =
    InviteFamilyCreateError;
  // In turn: somebody who is connected already, spelled in capitals; a new phone number; the same
  // number written differently; an address without a full domain; and one under .invalid, where no
  // mail can arrive.
  expect(
    await invite(
      "person.amara",
      ...["FAMILY2@kivora.test", "555-123-4567", "(555) 123-4567", "ana@mail", "gone@mail.invalid"],
    ),
  ).toEqual([ALREADY_CONNECTED, "pending", ALREADY_INVITED, NOT_AN_EMAIL_ADDRESS, "failed_to_deliver"]);
  expect(outbox.to("555-123-4567")!.link).toContain("/family_invite/");
  // This student belongs to another class. The request as a whole succeeds, and the error stands
  // in the place of the contact.
  expect(await invite("person.obi", "a@mail.test")).toEqual([InviteFamilyCreateError.STUDENT_NOT_IN_CLASS]);

  // Ten with the one who is connected; what was declined or not delivered leaves its place to others.
  const many = Array.from({ length: 10 }, (_, index) => `relative${index}@mail.test`);
  // One is connected and one phone number is pending from above, so eight of these ten fit. The
  // last three results are therefore the eighth, which is pending, and two refusals.
  expect((await invite("person.amara", ...many)).slice(-3)).toEqual([
    ...["pending", MAX_FAMILY_MEMBERS_REACHED, MAX_FAMILY_MEMBERS_REACHED],
  ]);
});

test("an invitation is sent again, deleted by its teacher, and ends with the class", async () => {
  // Read from the database because the test needs both keys: the id that teachers use and the
  // token that opens the page.
  const { family_invite_id, token } = db.get<InvitationRow>(
    "SELECT * FROM family_invite WHERE student_id = 'person.isaac'",
  )!;
  const open = async (id: string) => visitor.get("/api/invite/family/get", { family_invite_id: id });
  const status = async (id: string) => (await open(id)).response.status;
  expect(await status(token)).toBe("invite_declined");
  // What teachers know of an invitation doesn't open it.
  expect((await open(family_invite_id)).outcome).toBe(404);
  // Sending it again also takes back the family's refusal, so the same link works once more.
  await teacher.post("/api/invite/family/resend", { family_invite_id });
  expect(await status(token)).toBe("pending");
  // The outbox has the newest mail first, so this is the one just sent.
  const { to } = outbox.mails[0]!;
  for (let press = 0; press < 4; press++) {
    expect((await teacher.post("/api/invite/family/resend", { family_invite_id })).outcome).toBe("OK");
  }
  // Five presses in all were answered with OK, but only three mails went out: the limit is kept
  // without an error.
  expect(outbox.mails.filter((mail) => mail.to === to)).toHaveLength(3);
  // It holds, too, when a teacher of another class of theirs has sent it.
  const elsewhere = {
    class_id: DEMO.readingClub,
    person_id: "person.isaac",
    role: "student",
    join_date: 0,
  } as const;
  // Brings the student into a class of another teacher, who may then send the invitation again
  // although it was made in this one.
  db.put("class_member", elsewhere);
  await kivora.as(DEMO.twoSchools).post("/api/invite/family/resend", { family_invite_id });
  expect(await status(token)).toBe("pending");
  const stranger = kivora.as(DEMO.newTeacher);
  // A teacher who has nothing to do with the student is refused, whereas the one above was let
  // through.
  expect((await stranger.post("/api/invite/family/revoke", { family_invite_id })).outcome).toBe(403);
  await teacher.post("/api/invite/family/revoke", { family_invite_id });
  expect(await status(token)).toBe("revoked");
  // A revoked invitation leaves the teacher's list, though its link still tells the family what
  // happened.
  expect(await invitesOf("person.isaac")).toEqual([]);

  await invite("person.isaac", "late@mail.test");
  // Touches memberships only, in all classes of the student. That the status follows it there and
  // back shows that it is worked out on reading and not stored.
  const leave = (date: number | null) =>
    db.run("UPDATE class_member SET leave_date = @date WHERE person_id = 'person.isaac'", { date });
  leave(1);
  expect(await status(idIn("late@mail.test"))).toBe("revoked");
  leave(null);
  expect(await status(idIn("late@mail.test"))).toBe("pending");
  // Who was faster than the teacher keeps the access, and the teacher hears of it.
  const link = { family_invite_id: idIn("late@mail.test") };
  await visitor.post("/api/invite/family/accept", { ...newPerson("late@mail.test"), ...link });
  // Found by contact_key, as the test needs the row's id here and not the token from the mail.
  const late = db.get<InvitationRow>("SELECT * FROM family_invite WHERE contact_key = 'late@mail.test'")!;
  const revoked = await teacher.post("/api/invite/family/revoke", {
    family_invite_id: late.family_invite_id,
  });
  // Has to fail openly: a quiet success would let the teacher believe that the access was gone.
  expect(revoked.outcome).toBe(400);
});

// The wait places the student's start in the other class after the invitation (60) or before it
// (-60). Only a class that came later, in the same school and still running, keeps the invitation
// alive.
test.each<[where: string, status: string, org_id: string, wait: number, archive_date?: number]>([
  ["has gone on to another class of the school", "pending", DEMO.school, 60],
  ["is only where they were all along", "revoked", DEMO.school, -60],
  ["has gone to another school", "revoked", DEMO.school2, 60],
  ["has gone to a class that has ended", "revoked", DEMO.school, 60, 1],
])("the invitation of a student who %s: %s", async (where, status, org_id, wait, archive_date) => {
  // Ids made from the case's own words keep the cases apart in the shared database.
  const [class_id, student_id] = [`class.${where}`, `person.${where}`];
  const email = `${where.replaceAll(" ", "-")}@mail.test`;
  db.put("class", { class_id, org_id, class_name: "Owls", archive_date, create_date: 0 });
  db.put("class_member", { class_id, person_id: DEMO.twoSchools, role: "teacher", join_date: 0 });
  db.put("person", { person_id: student_id, first_name: "Kit", display_name: "Kit", create_date: 0 });
  addStudents(service, DEMO.room12, [student_id]);
  await invite(student_id, email);
  // Only the clock differs in this copy of the service, so the student joins the other class at
  // the shifted time.
  addStudents({ ...service, now: () => service.now() + wait }, class_id, [student_id]);
  // From here on the invitation can only live on through the other class.
  await teacher.post("/api/class/remove_student", { ...room12, student_id });
  const link = { family_invite_id: idIn(email) };
  const held = async () => (await visitor.get("/api/invite/family/get", link)).response.status;
  expect(await held()).toBe(status);
  // The rest is about an invitation that has moved along, which is true of the first case alone.
  if (status !== "pending") return;
  // But not into the next school year.
  db.change("class", { ...room12, archive_date: 1 });
  expect(await held()).toBe("revoked");
  // Put back, since the other cases and later tests use this class too.
  db.change("class", { ...room12, archive_date: null });
  // The next teacher sees it, and may send it again.
  const next = kivora.as(DEMO.twoSchools);
  // Asks for the new class, not for the one that sent the invitation: the open one has to show up
  // there under the student.
  const { response } = await next.get<FamilyInvitesOfClass>("/api/invite/family/get_invites_for_class", {
    class_id,
  });
  const { family_invite_id } = response.connected_family_members[student_id]![0]!;
  // Also where the student has come to somebody else's class since.
  db.put("class", { class_id: "class.choir", org_id, class_name: "Choir", create_date: 0 });
  db.put("class_member", {
    class_id: "class.choir",
    person_id: DEMO.coteacher,
    role: "teacher",
    join_date: 0,
  });
  // At twice the wait the choir is the student's latest class, and this teacher doesn't teach it.
  // They can still send the invitation again, as the student is in their own class as well.
  addStudents({ ...service, now: () => service.now() + 2 * wait }, "class.choir", [student_id]);
  expect((await next.post("/api/invite/family/resend", { family_invite_id })).response.status).toBe(
    "pending",
  );
  expect(await held()).toBe("pending");
});

test("one press declines every open invitation to an address, and ends what came of its own", async () => {
  const students = ["person.beatriz", "person.noor", "person.dylan"];
  for (const student of students) await invite(student, "busy@mail.test");
  // The newest mail comes first, so the order is the reverse of the inviting; the one in the
  // middle isn't needed.
  const [dylan, , beatriz] = outbox.mails
    .filter(({ to }) => to === "busy@mail.test")
    .map(({ link }) => link!.split("/").at(-1)!);
  // One of the three is accepted, so that declining can be tried on open invitations and on access
  // that exists.
  const { response } = await visitor.post("/api/invite/family/accept", {
    ...newPerson("busy@mail.test"),
    family_invite_id: beatriz,
  });
  const busy = kivora.as(response.person.person_id);
  // Gives back the names of the children whose invitations were declined, which shows how far one
  // press reached.
  const decline = async (decline_all: string, family_invite_id = dylan) => {
    const params = { family_invite_id, decline_all };
    return (await visitor.post("/api/invite/family/decline", params)).response.studentNames;
  };
  // Teachers know the id, but not the mail.
  expect(await decline("all")).toBe("Dylan");
  // Without proof from the mail only the invitation that was opened is declined, and the access
  // through another one stays.
  expect(await seesChild(busy, "person.beatriz")).toBe(true);
  const { below } = outbox.mails.find(({ to, link }) => to === "busy@mail.test" && link?.endsWith(dylan!))!;
  // The mail has a second link below the first, whose last part proves that somebody has read it.
  const proof = below!.split("/").at(-1)!;
  // Dylan's was declined already and Beatriz's has been accepted, so the proof finds just one more
  // open invitation.
  expect(await decline(proof)).toBe("Noor");
  expect(await seesChild(busy, "person.beatriz")).toBe(true);
  // Access ends only when its own invitation is declined, together with the proof.
  expect(await decline(proof, beatriz)).toBe("Beatriz");
  expect(await seesChild(busy, "person.beatriz")).toBe(false);
  expect(await invitesOf("person.beatriz")).toContainEqual(["busy@mail.test", "invite_declined"]);
});

test("with the class's link families choose their child, and a teacher lets them in from the mail", async () => {
  // The token is the last part of the address that the class hands out to families.
  const class_signup_token = familySignupUrl(service, DEMO.room12).split("/").at(-1)!;
  const link = { ...room12, class_signup_token };
  const shown = (await visitor.get("/api/class/parent_class_info", link)).response;
  expect(shown.teacher_names).toEqual(["Priya Raghunathan", "Jonas Lindqvist"]);
  expect(shown.students).toContainEqual({ student_id: "person.dylan", name: "Dylan Nguyen" });
  // The class is right and only the token is wrong. Neither the names of the class nor a sign-up
  // may be had with it.
  const wrong = { ...room12, class_signup_token: "wrong" };
  expect((await visitor.get("/api/class/parent_class_info", wrong)).outcome).toBe(404);

  const signUp = (email: string, params: object) =>
    visitor.post("/api/person/parent/create", { ...newPerson(email), child_id: "person.dylan", ...params });
  expect((await signUp("linh@mail.test", wrong)).outcome).toBe(404);
  // Who was invited by mail, too, may come by the other link.
  await invite("person.dylan", "Linh@mail.test");
  const { response } = await signUp("linh@mail.test", link);
  // A class link is the same for all families and proves nothing about one child, so a teacher has
  // to agree first, and no child is listed until then.
  expect(response).toMatchObject({ need_approval: true, person: { children_ids: [] } });
  const linh = kivora.as(response.person.person_id);
  await linh.post("/api/class/add_parent", { ...link, child_id: "person.dylan" });

  // The same child was asked for twice, at sign-up and by adding, yet each teacher has a single
  // mail.
  const mails = outbox.mails.filter(({ subject }) => subject.startsWith("Ada Byron wants to see Dylan"));
  expect(mails.map(({ to }) => to).sort()).toEqual(["coteacher@kivora.test", "teacher@kivora.test"]);
  // The page knows by it that somebody else is signed in.
  for (const { to, link } of mails) expect(link).toContain(`&nc_email=${encodeURIComponent(to)}`);
  // Takes the link apart into class, parent, student, decision and token, which are the values the
  // page would send back.
  const [, classId, , parent_id, student_id, approval_param, token] =
    /#\/class\/(.+)\/(approve_parent)\/(.+)\/(.+)\/(\d)\?token=([^&]+)/.exec(mails[0]!.link!)!;
  const request = { class_id: classId, parent_id, student_id, approval_param };
  const approve = (params: object, caller = teacher) =>
    caller.post("/api/class/approve_parent", { ...request, ...params });
  // The token is right, but it doesn't stand in for the rights of a teacher, which are checked
  // before it.
  expect((await approve({ token }, linh)).outcome).toBe(403);
  expect((await approve({ token: "made up" })).outcome).toBe(404);
  // The token depends on class, parent and student only, so either teacher can use the link,
  // whichever of them it was mailed to.
  const first = (await approve({ token }, kivora.as(DEMO.coteacher))).response;
  expect([first.succeed, first.message]).toEqual([true, "Ada Byron can now see Dylan Nguyen's journal."]);
  expect(await seesChild(linh, "person.dylan")).toBe(true);
  expect(outbox.to("linh@mail.test")).toMatchObject({
    subject: "You can now see Dylan Nguyen's journal",
    link: expect.stringContaining("?nc_email=linh%40mail.test"),
  });
  // The second teacher declines after the first has approved. They hear why nothing happened, and
  // the family keeps its access.
  const late = (await approve({ approval_param: 0 })).response;
  expect([late.succeed, late.message]).toEqual([false, expect.stringContaining('under "Family Members"')]);
  expect(await seesChild(linh, "person.dylan")).toBe(true);
  // Approval also settles the open invitation to the same address, so the teacher sees the person
  // once and not twice.
  const entries = (await invitesOf("person.dylan")).map(([name]) => name);
  expect([entries.includes("Ada Byron"), entries.includes("Linh@mail.test")]).toEqual([true, false]);
  const dylan = { ...room12, person_id: "person.dylan" };
  db.change("class_member", { ...dylan, leave_date: 1 });
  // The right token doesn't help once the student has left, and the message says so instead of
  // naming a fault in the link.
  expect((await approve({ token })).error?.error_title).toBe("This student isn't in your class any more.");
  db.change("class_member", { ...dylan, leave_date: null });
});

test("families of a guest find their child in a club, too, and the teachers of the child's own class decide", async () => {
  const { response } = await kivora
    .as(DEMO.newTeacher)
    .post("/api/class/create_class_v2", { class_name: "Chess" });
  const { class_id } = response.class;
  // The student is already in a class of a school, which makes them a guest in this one.
  addStudents(service, class_id, ["person.felix"]);
  const sheets = await kivora
    .as(DEMO.newTeacher)
    .fetch(`/api/class/download_parent_printable?class_id=${class_id}&view=1`);
  // The club's sheet has this notice for the guest, since its teacher can't decide about their
  // family.
  expect(await sheets.text()).toMatch(/Felix Marchetti<\/bdi>: Their school looks after them/);
  const link = {
    class_id,
    class_signup_token: familySignupUrl(service, class_id).split("/").at(-1)!,
    child_id: "person.felix",
  };
  const shown = (await visitor.get("/api/class/parent_class_info", link)).response.students;
  // asks_others lets the page say beforehand that other teachers will answer.
  expect(shown).toMatchObject([{ student_id: "person.felix", asks_others: true }]);
  const asked = await visitor.post("/api/person/parent/create", { ...newPerson("nonna@mail.test"), ...link });
  expect(asked.response.need_approval).toBe(true);
  const mails = outbox.mails.filter(({ subject }) => subject.startsWith("Ada Byron wants to see Felix"));
  // The club's own teacher gets no such mail, although the request came through their link.
  expect(mails.map(({ to }) => to).sort()).toEqual(["coteacher@kivora.test", "teacher@kivora.test"]);
  // The page knows by it that somebody else is signed in.
  for (const { to, link } of mails) expect(link).toContain(`&nc_email=${encodeURIComponent(to)}`);
  // The link leads to the child's own class, where the request waits and can be answered.
  expect(mails[0]!.link).toContain(DEMO.room12);
  const answer = {
    parent_id: asked.response.person.person_id,
    student_id: "person.felix",
    approval_param: 0,
  };
  // Sent for the child's own class and without a token, as a teacher would do from its settings.
  expect((await teacher.post("/api/class/approve_parent", { ...room12, ...answer })).response.succeed).toBe(
    true,
  );
});

test("families on their way in can tell two children of one name apart, and learn no other name", async () => {
  const owner = kivora.as(DEMO.newTeacher);
  const { class_id } = (await owner.post("/api/class/create_class_v2", { class_name: "Names" })).response
    .class;
  // Each group is alike in another way: Anna only when accents and case are ignored, Kim with last
  // names that begin alike, Lou in everything but photo and school number, and Le in all but an
  // accent. Ben is like nobody.
  const people = {
    berg: { first_name: "Anna", last_name: "Berg", display_name: "Anna" },
    meier: { first_name: "ÁNNA", last_name: "Meier", display_name: "Ánna" },
    ben: { first_name: "Ben", last_name: "Cole", display_name: "Ben Cole" },
    first: { first_name: "Lou", last_name: "Lee", display_name: "Lou Lee", photo: "kite" },
    second: { first_name: "Lou", last_name: "Lee", display_name: "Lou Lee", org_person_id: "4711" },
    long: { first_name: "Kim", last_name: "Berger", display_name: "Kim B." },
    short: { first_name: "Kim", last_name: "Berg", display_name: "Kim B." },
    birk: { first_name: "Kim", last_name: "Birk", display_name: "Kim B." },
    le: { first_name: "Le", last_name: "Hồng", display_name: "Le Hồng" },
    otherLe: { first_name: "Le", last_name: "Hông", display_name: "Le Hông" },
  };
  for (const [id, person] of Object.entries(people)) {
    db.put("person", { person_id: id, create_date: 0, ...person });
  }
  addStudents(service, class_id, Object.keys(people));

  // Follows one invitation through mail, page and refusal, and returns the names that page and
  // refusal show, since all of them have to tell the child apart in the same way.
  const invited = async (student: string) => {
    const contact = `${student}@names.test`;
    await owner.post("/api/invite/family/create", { class_id, invites_json: { [student]: [contact] } });
    const { subject, text } = outbox.to(contact)!;
    const family_invite_id = idIn(contact);
    const page = (await visitor.get("/api/invite/family/get", { family_invite_id })).response;
    const left = (await visitor.post("/api/invite/family/decline", { family_invite_id })).response;
    expect(subject).toBe(`Sofia Brandt invites you to ${left.studentNames}'s journal`);
    expect(text).toContain(`See what ${left.studentNames} makes`);
    return [page.student.first_name, left.studentNames];
  };
  expect(await invited("berg")).toEqual(["Anna Berg", "Anna Berg"]);
  expect(await invited("meier")).toEqual(["ÁNNA Meier", "ÁNNA Meier"]);
  // Nobody shares this first name, so the last name isn't given away at all.
  expect(await invited("ben")).toEqual(["Ben", "Ben"]);

  const class_signup_token = familySignupUrl(service, class_id).split("/").at(-1)!;
  // A last name is cut where it differs from the others: beside Berg, Birk needs two letters and
  // Berger five, while Berg has to stand in full as it is the start of Berger. No length would
  // help with the two Lous, so they stay at one letter.
  const { students } = (await visitor.get("/api/class/parent_class_info", { class_id, class_signup_token }))
    .response;
  // Whoever sees the poster learns no more of their last names than it takes.
  expect(students.map(({ name }: { name: string }) => name).sort()).toEqual([
    ...["Anna B.", "Ben Cole", "Kim Berg", "Kim Berge.", "Kim Bi."],
    ...["Le Hông", "Le Hồng", "Lou L.", "Lou L.", "ÁNNA M."],
  ]);
  // A code belongs to one child, and whoever holds it is shown the full name, not the shortened
  // one of the poster.
  const { code } = classCode(service, "family", class_id, { person_id: "berg" });
  const scanned = (await visitor.get("/api/qr_code/scan", { qr_code: code })).response;
  expect(scanned.student).toEqual({ person_id: "berg", display_name: "Anna Berg" });

  const asked = { class_id, class_signup_token, child_id: "birk" };
  const { person } = (
    await visitor.post("/api/person/parent/create", { ...newPerson("mum@names.test"), ...asked })
  ).response;
  // The teacher's own name for this child, "Kim B.", fits three children here, so the mail gives
  // the last name in full.
  expect(outbox.to("newteacher@kivora.test")!.subject).toBe("Ada Byron wants to see Kim Birk's journal");
  const waiting = (await owner.get("/api/class/pending_parent_approval_requests", { class_id })).response;
  // The list, the answer and the mail to the parent have to use the same name as the request did.
  expect(waiting.pending_parent_approvals.objects).toMatchObject([{ student: { display_name: "Kim Birk" } }]);
  const approval = { class_id, parent_id: person.person_id, student_id: "birk", approval_param: 1 };
  expect((await owner.post("/api/class/approve_parent", approval)).response.message).toBe(
    "Ada Byron can now see Kim Birk's journal.",
  );
  expect(outbox.to("mum@names.test")!.subject).toBe("You can now see Kim Birk's journal");

  const sheets = await owner.fetch(`/api/class/download_parent_printable?class_id=${class_id}&view=1`);
  // Cuts the page into sheets at their headings; the piece before the first heading is no sheet.
  // Beside the name it picks up a school number or an icon where one is printed, the only things
  // that tell the two Lous apart.
  const printed = (await sheets.text())
    .split("<h1")
    .slice(1)
    .map((sheet) => /See what (.+) learns/.exec(sheet)![1] + (/ · 4711|\/icons\/\w+/.exec(sheet)?.[0] ?? ""));
  expect(printed.sort()).toEqual([
    ...["Anna Berg", "Ben Cole", "Kim Berg", "Kim Berger", "Kim Birk"],
    ...["Le Hông", "Le Hồng", "Lou Lee · 4711", "Lou Lee/icons/kite", "ÁNNA Meier"],
  ]);
});

test("both parents of a full class are invited at once, by its teacher or its school", async () => {
  const owner = kivora.as(DEMO.newTeacher);
  const { class_id } = (await owner.post("/api/class/create_class_v2", { class_name: "Choir" })).response
    .class;
  // Moves the class into the school, so that the school's administrator may invite for it as well.
  db.change("class", { class_id, org_id: DEMO.school });
  const singers = Array.from({ length: MOST_STUDENTS }, (_, index) => `singer.${index}`);
  for (const person_id of singers) db.put("person", { person_id, display_name: person_id, create_date: 0 });
  addStudents(service, class_id, singers);
  for (const [caller, host] of [
    [owner, "mail.test"],
    [kivora.as(DEMO.schoolAdmin), "post.test"],
  ] as const) {
    // Two contacts for every student in a single request. With both callers that makes four for
    // each, well below the ten that one student can have.
    const both = singers.map((id) => [id, [`${id}.one@${host}`, `${id}.two@${host}`]]);
    const invited = { class_id, invites_json: Object.fromEntries(both) };
    expect((await caller.post("/api/invite/family/create", invited)).outcome).toBe("OK");
  }
});

test("a child who was taken out and added again stands once in the family's list", async () => {
  // Two records of the same name in one class, both connected to the same family member.
  for (const person_id of ["person.first-ana", "person.second-ana"]) {
    db.put("person", { person_id, display_name: "Ana Lee", create_date: 0 });
    addStudents(service, DEMO.room12, [person_id]);
    db.put("family", { parent_id: DEMO.family2, child_id: person_id, create_date: 0 });
  }
  const children = async () =>
    (await kivora.as(DEMO.family2).get("/api/person/parent/info")).response.children.objects
      .filter(({ display_name }: { display_name: string }) => display_name === "Ana Lee")
      .map(({ person_id }: { person_id: string }) => person_id);
  // They may be twins.
  expect(await children()).toHaveLength(2);
  await teacher.post("/api/class/remove_student", { ...room12, student_id: "person.first-ana" });
  // One of them is still in the class, so the other is taken for what was left from before and
  // isn't shown.
  expect(await children()).toEqual(["person.second-ana"]);
  await teacher.post("/api/class/remove_student", { ...room12, student_id: "person.second-ana" });
  // With neither in the class both are listed again, which also shows that taking a student out
  // leaves the family's link in place.
  expect(await children()).toHaveLength(2);
});

test("a teacher finds who waits in the class, and may decline", async () => {
  const ask = () => teacher.get("/api/class/pending_parent_approval_requests", room12);
  const waiting = (await ask()).response;
  // This request comes with the demo data; those made by the tests above have been answered or
  // belong to other classes.
  expect(waiting.pending_parent_approvals.objects).toMatchObject([
    { parent: { display_name: "Ben Baker" }, student: { display_name: "Chloe Baker" } },
  ]);
  const info = (await teacher.get("/api/class/parent_info", room12)).response;
  const names = (list: { objects: { display_name: string }[] }) =>
    list.objects.map(({ display_name }) => display_name);
  expect(names(info.students_with_parents)).toContain("Chloe Baker");
  // The child is in both lists at once: an earlier test connected a family member, while this one
  // still waits.
  expect(
    info.students_with_pending_parents.objects.find(
      ({ person_id }: { person_id: string }) => person_id === "person.chloe",
    ),
  ).toMatchObject({ has_connected_family: true, parents: { objects: [{ display_name: "Ben Baker" }] } });

  // There is no token, since the teacher answers from the list and not from a mail.
  const { response } = await teacher.post("/api/class/approve_parent", {
    ...room12,
    parent_id: DEMO.pendingFamily,
    student_id: "person.chloe",
    approval_param: 0,
  });
  // The class in the reply is read after the decision, so the page can drop its count without
  // asking again.
  expect([response.succeed, response.class.pending_parent_signup_count]).toEqual([true, 0]);
  expect((await ask()).response.pending_parent_approvals.objects).toEqual([]);
});

test("who is let in to a class that is closed to families hears when they see it", async () => {
  db.change("class", { ...room12, settings: { parent_access: false } });
  const pair = { parent_id: DEMO.pendingFamily, student_id: "person.hana" };
  // Written straight into the table as a waiting request, because only the answer to it is of
  // interest here.
  db.put("family", { parent_id: pair.parent_id, child_id: pair.student_id, approved: false, create_date: 0 });
  const { response } = await teacher.post("/api/class/approve_parent", {
    ...room12,
    ...pair,
    approval_param: 1,
  });
  // Put back before anything is compared, so that a failure here doesn't leave the class closed
  // for the later tests.
  db.change("class", { ...room12, settings: { parent_access: null } });
  const { subject, text } = outbox.to("pending@kivora.test")!;
  expect([response.message, subject, text]).toEqual([
    "Ben Baker sees Hana Sato's journal as soon as the class is open to families.",
    "A teacher has let you in to Hana Sato's journal",
    "You see it as soon as the class is open to families.",
  ]);
});

test("a school decides for all classes, or leaves each as its teachers had it", async () => {
  const admin = kivora.as(DEMO.schoolAdmin);
  const family = kivora.as(DEMO.family2);
  // Called without a value it takes the school's decision back, and the choice of each class
  // counts again.
  const decide = (parent_access_enabled?: boolean) =>
    admin.post("/api/org/default_class_settings", { org_id: DEMO.school, parent_access_enabled });
  const openClasses = async () =>
    (await family.get("/api/person/parent/child_classes", { child_id: "person.amara" })).response.objects
      .length;
  expect((await decide(false)).response.org.default_class_settings.parent_access_enabled).toBe(false);
  // The class itself wasn't changed; the school's decision outweighs it for as long as it lasts.
  expect(await openClasses()).toBe(0);
  const { children } = (await family.get("/api/person/parent/info")).response;
  const amara = children.objects.find(({ person_id }: any) => person_id === "person.amara");
  // The child stays in the list, only without classes or a date, so the family doesn't lose the
  // connection.
  expect([amara.attends.objects, amara.attends_ids, amara.sort_date]).toEqual([[], [], undefined]);
  expect((await teacher.get("/api/class/info_v2", room12)).response.parent_access).toBe(false);
  // What teachers choose meanwhile would change nothing, and mustn't look as if it did.
  expect((await teacher.post("/api/class/edit", { ...room12, parent_access: "1" })).outcome).toBe(400);
  // A class that comes meanwhile stays closed until its teacher is ready.
  const wanted = { org_id: DEMO.school, class_name: "Room 21", grade_level: "2", teacher_ids: DEMO.teacher };
  // Created while the school keeps families out, to see below what becomes of it afterwards.
  const { class_id } = (await admin.post("/api/org/create_org_class", wanted)).response.class;
  expect((await decide()).response.org.default_class_settings).not.toHaveProperty("parent_access_enabled");
  // The class that was open before is open again, without anybody having to do it by hand.
  expect(await openClasses()).toBe(1);
  expect((await teacher.get("/api/class/info_v2", { class_id })).response.parent_access).toBe(false);
  const { closed } = DEMO_FAMILY_CLASSES;
  const chess = await kivora.as(DEMO.twoSchools).get("/api/class/info_v2", { class_id: closed });
  // Closed by its own teacher, and in another school, so the decision and its end must both have
  // passed it by.
  expect(chess.response.parent_access).toBe(false);
  expect((await teacher.post("/api/org/default_class_settings", { org_id: DEMO.school })).outcome).toBe(403);
});

test("a school's invitation links come by mail, once and for who asked, in a table that runs no formula", async () => {
  // A name that a spreadsheet would run as a formula if it got into the table unchanged.
  db.run("UPDATE person SET display_name = '=HYPERLINK(\"x\")' WHERE person_id = 'person.lotte'");
  const admin = kivora.as(DEMO.schoolAdmin);
  await admin.get("/api/org/bulk_family_invite_links/", { format: "csv", org_id: DEMO.school });
  const link = outbox.to("schooladmin@kivora.test")!.link!;
  // Fetched first without a session and then by an administrator who didn't ask for it. Neither
  // attempt may use up the link, which still has to work for the right one.
  expect((await fetch(link)).status).toBe(400);
  expect((await kivora.as(DEMO.districtAdmin).fetch(link)).status).toBe(403);
  const table = await (await admin.fetch(link)).text();
  // The same person, a second time: the link is spent after one download.
  expect((await admin.fetch(link)).status).toBe(400);
  const { code } = classCode(service, "family", DEMO.room3, { person_id: "person.obi" });
  expect(table).toContain(`Room 3,Obi Okonkwo-Featherstone,Kwame Okonkwo,${service.pageOrigin}/#/`);
  expect(table).toContain(`class_code_signup?data=${code}`);
  // The apostrophe in front makes a spreadsheet take the cell as text; the doubled quotes are how
  // CSV writes a quote within a quoted cell.
  expect(table).toContain(`,"'=HYPERLINK(""x"")",`);
});

test("paper invitations carry a code for each student, in the chosen language", async () => {
  const print = async (language: string, caller = teacher) =>
    (
      await caller.fetch(
        `/api/class/download_parent_printable?class_id=${DEMO.room12}&view=1&language=${language}`,
      )
    ).text();
  const sheets = await print("german");
  expect(sheets.match(/<section class="sheet">/g)).toHaveLength(8);
  expect(sheets).toContain("Isaac O’Donoghue in der Schule");
  // People copy this address from paper by hand, so it has to stay short.
  const [typed] = /[^/<>]+\/a\/family\/\w+/.exec(sheets)!;
  expect(typed.length).toBeLessThan(50);
  const open = (address: string) => fetch(`http://${address}`, { redirect: "manual" });
  // Redirects aren't followed, so that the target can be read. In lower case the address has to
  // work just as well, since it is typed.
  const { headers } = await open(typed.toLowerCase());
  expect(headers.get("location")).toBe(familySignupUrl(service, DEMO.room12));
  // Nobody finds the names of a class by trying.
  for (let guesses = 0; guesses < 20; guesses++) expect((await open(`${typed}X`)).status).toBe(302);
  // After twenty wrong tries even the right address is held back, so going on guessing would not
  // show a hit.
  expect(await (await open(typed)).text()).toContain("Too many attempts");
  // Every plain object has this key, so a careless lookup would find something that is no
  // language; it has to fall back to English.
  expect(await print("__proto__")).toContain('lang="en"');
  expect(await print("german", kivora.as(DEMO.family))).toContain("Your account has no access to this.");
});

test("a class that has ended lets nobody in: whatever it sent, shared or printed would open nothing", async () => {
  const lastYear = { class_id: DEMO.archived };
  // Both are tried because they get their rights in different ways: one teaches the class, the
  // other runs its school.
  for (const caller of [teacher, kivora.as(DEMO.schoolAdmin)]) {
    const get = (path: string) => caller.get(path, lastYear);
    // An empty address and not an error, unlike the requests below, which are refused outright.
    expect((await get("/api/invite/family/get_class_invite_link")).response).toEqual({ invite_url: "" });
    const invites_json = { "person.felix": ["late@mail.test"] };
    const invited = await caller.post("/api/invite/family/create", { ...lastYear, invites_json });
    expect(invited.error).toMatchObject({ error_title: "This class has been archived." });
    const codes = ["/api/class/new_short_code_v2", "/api/class/join_code_v2"];
    for (const path of codes) {
      expect((await get(path)).error).toMatchObject({ error_title: "This class has been archived." });
    }
    // The class can still be looked at, but without a code that would lead nowhere.
    expect((await get("/api/class/info_v2")).response.qr_code_url).toBeUndefined();
    for (const sheet of [
      "class/download_parent_printable",
      "class/download_rozoruviv_printable",
      "auth/home_student_login_codes/class",
    ]) {
      // A PDF was asked for, yet the answer has to be a message that can be read.
      const printed = await caller.fetch(`/api/${sheet}?format=pdf&class_id=${DEMO.archived}`);
      expect(await printed.text()).toContain("This class has been archived.");
    }
  }
});

test("a family member leaves a child's journal; their school can end it, too", async () => {
  const family = kivora.as(DEMO.family2);
  await family.post("/api/person/parent/remove_child_from_parent", { child_id: "person.obi" });
  expect(await seesChild(family, "person.obi")).toBe(false);
  const remove = (caller: Caller) =>
    caller.post("/api/org/remove_child_tool", { parent_id: DEMO.family2, child_id: "person.amara" });
  // Teaching the child isn't enough for this route, which belongs to those who run the school.
  expect((await remove(teacher)).outcome).toBe(403);
  // It still lists a child who is in no class just now.
  db.run("UPDATE class_member SET leave_date = 1 WHERE person_id = 'person.amara'");
  // Access hangs on the family link and not on a class, so leaving the last class doesn't end it.
  expect(await seesChild(family, "person.amara")).toBe(true);
  await remove(kivora.as(DEMO.schoolAdmin));
  expect(await seesChild(family, "person.amara")).toBe(false);
});

test("a new password leads back to the open invitation of the same address, and into nobody else's", async () => {
  // Capitals here and in the first request below, to show that spelling doesn't keep address and
  // invitation apart.
  await invite("person.isaac", "Family2@Kivora.test");
  const family_invite_id = idIn("family2@kivora.test");
  const askFor = async (email: string) => {
    await visitor.post("/api/auth/reset_password", { email, family_invite_id });
    // The last part of the link may carry a query after the token. It is there only when the
    // invitation goes with the address, hence the empty default.
    const [password_token, search = ""] = idIn(email).split("?");
    return { password_token, search };
  };
  const change = async ({ password_token }: { password_token?: string }) => {
    // The invitation is sent along each time, even where it doesn't belong, so it is the service
    // that has to sort it out.
    const params = { password_token, family_invite_id, new_password: "long enough" };
    return (await visitor.post("/api/auth/change_password", params)).response;
  };

  const own = await askFor("FAMILY2@kivora.test");
  expect(own.search).toBe(`family_invite_id=${family_invite_id}`);
  // The reply names the invitation, so the page can lead straight back to it.
  expect(await change(own)).toEqual({ email: "family2@kivora.test", family_invite_id });

  // Asked for by a stranger, or with a link that was changed by hand.
  const others = await askFor("family@kivora.test");
  expect(others.search).toBe("");
  expect(await change(others)).toEqual({ email: "family@kivora.test" });

  // Asked for while the invitation is still open and used after it was declined: what counts is
  // its state when the password is changed.
  const late = await askFor("family2@kivora.test");
  await visitor.post("/api/invite/family/decline", { family_invite_id });
  expect(await change(late)).toEqual({ email: "family2@kivora.test" });
  expect((await askFor("family2@kivora.test")).search).toBe("");
});
