/*
 * Exercises accounts from sign-up to deletion by sending requests to one running test service and
 * reading its database and outbox. The tests share that service and run from top to bottom, so
 * changed passwords, addresses and memberships stay for those that follow, and some tests undo
 * their changes for that reason. Codes and links are taken from the mails the service would have
 * sent, and lapse of time is simulated by moving its clock. Sign-ins with Google, Clever and
 * ClassLink go through local pages that the service itself offers.
 */
import { expect, test } from "vitest";
import { SIGN_IN_ERRORS, type SignedInPerson } from "../../src/core/records/sign_in";
import { setFeatureFlag } from "../core/feature_flags";
import { classCode, familySignupUrl, findClassCode } from "../people/class_codes";
import { hashPassword } from "../passwords";
import { DEMO, DEMO_CODES, DEMO_PASSWORD } from "../people/demo";
import { addStudents } from "../people/membership";
import { changePersonSettings } from "../people/person_settings";
import { personByEmail, personRow } from "../people/rows";
import { forgetFailures } from "../slow_down";
import { startTestService, type Caller } from "../test_service";
import { DEMO_ACCOUNTS } from "./demo";
import { guessPassword, mailActivationLink } from "./passwords";
import { newRecaptchaToken } from "./recaptcha";
import { appCode, currentStep } from "./totp";

const kivora = await startTestService();
const { service, visitor } = kivora;

/**
 * The extra parameters are spread last, so they can replace the demo password as well as add
 * fields: `{ password: "wrong" }` sends "wrong" and nothing of the default.
 */
const signIn = (email: string, params: Record<string, string> = {}) =>
  visitor.post("/api/auth/login", { email, password: DEMO_PASSWORD, ...params });

/** Runs at another time. */
async function after<Result>(seconds: number, work: () => Promise<Result>): Promise<Result> {
  // The clock belongs to the shared service, so two shifted pieces of work must not overlap;
  // callers await one before they start the next. The shift is added at each reading, so time
  // still passes while the work runs.
  const { now } = service;
  service.now = () => now() + seconds;
  try {
    // The `await` matters: without it `finally` would put the clock back as soon as the work had
    // started, and the rest of it would run in the present.
    return await work();
  } finally {
    // Restored even if an expectation inside the work fails, so that later tests don't run at the
    // wrong time.
    service.now = now;
  }
}

/**
 * Reads the newest mail to the address, so a code that a later mail will replace has to be read
 * before that one is sent. The word boundaries keep six digits out of a longer number from
 * matching.
 */
const codeIn = (email: string) => /\b\d{6}\b/.exec(service.outbox.to(email)!.text)![0];
/**
 * Takes the token from the mail's link, not from its text, and like `codeIn` from the newest mail.
 * It throws if no mail has gone to the address, which fails the test at that place.
 */
const tokenIn = (email: string) => /[0-9a-f]{64}/.exec(service.outbox.to(email)!.link!)![0];

/**
 * Valid for each of the sign-up forms used here. A test replaces a single field to see what that
 * one does, or adds those that only its own form has.
 */
function newPerson(email: string, params: Record<string, string> = {}) {
  return { email, first_name: "Ada", last_name: "Byron", password: "long enough", ...params };
}

test("a password signs in whom it belongs to, whatever role the page names", async () => {
  // The address is written with capitals and the role is more than the person has. Neither changes
  // who is signed in: the answer carries the stored role.
  const { response } = await signIn("Family@Kivora.test", { role: "org_admin" });
  expect(response.person).toMatchObject({ person_id: DEMO.family, roles: ["parent"] });
  expect(response.account_settings_config.theme).toBe("editable");
  expect((await signIn("family@kivora.test", { password: "wrong" })).outcome).toBe(
    SIGN_IN_ERRORS.wrongPassword,
  );
  expect((await signIn("nobody@kivora.test")).outcome).toBe(SIGN_IN_ERRORS.unknownEmail);
});

test("guessing passwords takes a person at the page, then patience", async () => {
  const guess = (params: Record<string, string> = {}) =>
    signIn("twoschools@kivora.test", { password: "guess", ...params });
  // Three wrong guesses are answered as such. From the fourth on the password isn't judged until a
  // token comes with it.
  for (let count = 0; count < 3; count++) expect((await guess()).outcome).toBe(SIGN_IN_ERRORS.wrongPassword);
  expect((await guess()).response).toEqual({ recaptcha_required: true });
  // A made-up token counts as none, so the same demand comes back instead of a verdict on the
  // password.
  expect((await guess({ g_recaptcha_response: "1e12.a.b" })).response).toEqual({ recaptcha_required: true });
  // One token pays for one guess.
  const g_recaptcha_response = newRecaptchaToken(service);
  expect((await guess({ g_recaptcha_response })).outcome).toBe(SIGN_IN_ERRORS.wrongPassword);
  expect((await guess({ g_recaptcha_response })).response).toEqual({ recaptcha_required: true });
  // Three guesses without a token, one with a token and these six make ten that came with what was
  // asked for. After them even the right password is refused for a while.
  for (let count = 0; count < 6; count++) await guess({ g_recaptcha_response: newRecaptchaToken(service) });
  // A function and not a stored request, since each call needs a token of its own: a spent one
  // would bring back the demand for a reCAPTCHA instead of the answer that is tested.
  const right = () => signIn("twoschools@kivora.test", { g_recaptcha_response: newRecaptchaToken(service) });
  const refused = await right();
  expect([refused.outcome, refused.error!.error_message]).toEqual([
    SIGN_IN_ERRORS.tooManyAttempts,
    "To keep your account safe, please wait a minute and try again.",
  ]);
  expect((await after(31, right)).outcome).toBe("OK");
  // No token is sent here, and the clock is back in the present. The success just before has
  // cleared the count, or this would ask for a reCAPTCHA.
  expect((await signIn("twoschools@kivora.test")).outcome).toBe("OK");
});

test("many guesses at once are no more than many in a row", async () => {
  const guess = () => signIn("student@kivora.test", { password: "guess" });
  // All twelve requests start before the first is answered. If a failure were counted only after
  // the slow check of its password, each would still find a count of zero and all twelve would be
  // judged; just three may be.
  const outcomes = (await Promise.all(Array.from({ length: 12 }, guess))).map(({ outcome }) => outcome);
  expect(outcomes.filter((outcome) => outcome === SIGN_IN_ERRORS.wrongPassword)).toHaveLength(3);
  // Clears the count under its own key, made of the kind of secret and the address, so that this
  // account starts without failures in the tests below.
  forgetFailures(service, "password student@kivora.test");
});

test("a mailed code is the second step, and counts once", async () => {
  const email = "coteacher@kivora.test";
  const teacher = kivora.as(DEMO.coteacher);
  // Asking for this mails a code. Two-step sign-in begins only when that code is confirmed, which
  // proves that the person can read mail sent to the address.
  await teacher.get("/api/person/get_two_factor_email");
  const confirm = (auth_code: string) =>
    teacher.post("/api/person/verify_two_factor_authentication_code", { auth_code, method: "email" });
  expect((await confirm("000000")).response.verified).toBe(false);
  expect((await confirm(codeIn(email))).response.verified).toBe(true);

  // The password is right, but the answer holds no person, only the method and a shortened
  // address: "coteacher" keeps its first two letters.
  const demand = (await signIn(email)).response;
  expect(demand).toMatchObject({
    two_factor_authentication_method: "email",
    redacted_email: "co…@kivora.test",
  });
  // The password goes along again with the code, so one request carries both steps and the first
  // answer leaves nobody half signed in.
  const withCode = (two_factor_authentication_code: string) =>
    signIn(email, { two_factor_authentication_code });
  // The first code has to be read before the next sign-in mails another. That one replaces it, and
  // the older code is refused from then on.
  const first = codeIn(email);
  await signIn(email);
  const second = codeIn(email);
  expect((await withCode(first)).outcome).toBe(SIGN_IN_ERRORS.wrongCode);
  // Tried 601 seconds later, the code has run out. The attempt doesn't use it up, so the next line
  // can still sign in with it in the present, once.
  expect((await after(601, () => withCode(second))).outcome).toBe(SIGN_IN_ERRORS.wrongCode);
  expect((await withCode(second)).response.person.person_id).toBe(DEMO.coteacher);
  expect((await withCode(second)).outcome).toBe(SIGN_IN_ERRORS.wrongCode);
  // New codes don't bring new guesses.
  for (let count = 0; count < 4; count++) await withCode("000000");
  // The used code sent again and the four wrong ones make five failures since the last success.
  // This sign-in mails a fresh code, and although that is right it is refused, because failures
  // are counted for the person and not for each code.
  await signIn(email);
  expect((await withCode(codeIn(email))).outcome).toBe(SIGN_IN_ERRORS.tooManyAttempts);
});

test("an authenticator app signs in with the secret that was made for this person", async () => {
  const admin = kivora.as(DEMO.schoolAdmin);
  // The service makes the secret and gives it out both as text and inside the address for the QR
  // code, so an app that scans and one that is typed into get the same.
  const { secret, qr_uri } = (await admin.get("/api/person/get_two_factor_qr_code")).response;
  expect(qr_uri).toContain(`secret=${secret}`);
  const confirm = (chosen: string) =>
    admin.post("/api/person/verify_two_factor_authentication_code", {
      method: "app",
      secret: chosen,
      auth_code: appCode(chosen, currentStep(service.now())),
    });
  // The code sent here does fit the secret sent with it. It is refused because that secret isn't
  // the one made for this person; otherwise a page could set up whatever secret it liked.
  expect((await confirm("A".repeat(32))).response.verified).toBe(false);
  expect((await confirm(secret)).response.verified).toBe(true);
  // What is stored must not show the secret in readable form, neither in the column meant for it
  // nor in another of the same table.
  expect(JSON.stringify(service.db.all("SELECT * FROM two_factor"))).not.toContain(secret);

  const email = "schooladmin@kivora.test";
  expect((await signIn(email)).response.two_factor_authentication_method).toBe("app");
  // The code is computed at the time of the call, so under a shifted clock it is the one an app
  // would show then.
  const enter = () =>
    signIn(email, { two_factor_authentication_code: appCode(secret, currentStep(service.now())) });
  // The code that set it up doesn't sign in as well.
  expect((await enter()).outcome).toBe(SIGN_IN_ERRORS.wrongCode);
  // Thirty seconds are one step of an authenticator, so this is exactly the next code, and the
  // first that hasn't been used.
  expect((await after(30, enter)).outcome).toBe("OK");
  expect((await admin.post("/api/person/disable_two_factor_authentication", { method: "app" })).outcome).toBe(
    "OK",
  );
  expect((await signIn(email)).response.person.person_id).toBe(DEMO.schoolAdmin);
});

test("authenticator codes are those of the standard", () => {
  const secret = "GEZDGNBVGY3TQOJQGEZDGNBVGY3TQOJQ";
  // A step is thirty seconds long and counted from zero: time 59 lies in step 1, for 59 / 30 is
  // 1.97 and is rounded down. The second code begins with a zero, which has to be kept, so codes
  // are compared as text.
  expect([59, 1111111109, 20000000000].map((time) => appCode(secret, currentStep(time)))).toEqual([
    ...["287082", "081804", "353130"],
  ]);
});

test("what the box for codes takes", async () => {
  const enter = (class_code: string) => visitor.post("/api/auth/join_class/class_code", { class_code });
  // The spaces around and within the typed code don't matter. The answer brings the class with its
  // students, from whom a child picks their own name.
  const room = (await enter(" room 12 ")).response;
  expect([room.class.class_id, room.class.students.objects.length]).toEqual([DEMO.room12, 8]);
  // A join code typed into the wrong box gets an error of its own instead of 404, so that the page
  // can say where it belongs.
  expect((await enter(DEMO_CODES.readingClub)).outcome).toBe(SIGN_IN_ERRORS.joinCodeInClassCodeBox);
  // The same box also takes a home code. That opens the session of one child, marked as home
  // learning, and not that of a whole class.
  const home = (await enter(DEMO_ACCOUNTS.homeCode)).response;
  expect(home.person).toMatchObject({ person_id: "person.felix", is_home_learning_session: true });
  // A code made for typing holds for an hour at most: the same one is refused 3601 seconds later.
  const { code } = classCode(service, "text", DEMO.harbour);
  expect((await enter(code)).outcome).toBe("OK");
  expect((await after(3601, () => enter(code))).outcome).toBe(404);

  // Typed and scanned codes are separate kinds. The typed code of Room 3 is unknown here, although
  // the scanned one opens the same class.
  const scan = (qr_code: string) => visitor.post("/api/auth/join_class/qr_code", { qr_code });
  expect((await scan(classCode(service, "qr", DEMO.room3).code)).response.class.class_id).toBe(DEMO.room3);
  expect((await scan(DEMO_CODES.room3)).outcome).toBe(404);
  // Its students have accounts of their own, and perhaps an old poster on the wall.
  expect((await scan(classCode(service, "qr", DEMO.readingClub).code)).outcome).toBe(404);
  expect((await enter(classCode(service, "text", DEMO.readingClub).code)).outcome).toBe(404);
  // A whole class mistypes; then each guess costs a reCAPTCHA.
  for (let count = 0; count < 9; count++) expect((await enter("GUESS1")).outcome).toBe(404);
  // This code is right, yet it gets the same demand as a wrong one would. Without a token nobody
  // learns whether they have hit on a class.
  expect((await enter(DEMO_CODES.room3)).response).toEqual({ recaptcha_required: true });
});

test("the browser opens a class's poster with the cookie, which counts nowhere else", async () => {
  const open = async (path: string, token: string) => {
    // The cookie holds the token as JSON, quotation marks included, and encoded for a header: a
    // token `ab` becomes `%22ab%22`. Sent without the quotation marks it would not be what the
    // browser sends.
    const cookie = `authToken=${encodeURIComponent(JSON.stringify(token))}`;
    const reply = await visitor.fetch(path, { headers: { cookie } });
    return [reply.status, await reply.text()] as const;
  };
  const poster = `/api/class/download_rozoruviv_printable?view=1&class_id=${DEMO.room12}`;
  const teacher = kivora.as(DEMO.teacher).token!;
  // It also says where Kivora is: children at a new device know no address.
  expect(await open(poster, teacher)).toEqual([200, expect.stringContaining(`>${service.pageOrigin}<`)]);
  // Three ways to fail or pass: a teacher of the class gets the page, somebody signed in without
  // rights to the class gets 403, and a token that belongs to no session gets 400.
  expect((await open(poster, kivora.as(DEMO.family).token!))[0]).toBe(403);
  expect((await open(poster, "wrong"))[0]).toBe(400);
  // The cookie of the same teacher signs in nobody here. The ordinary paths answer with 610, the
  // code that a session that has ended also gets, and want the token in a header.
  expect((await open("/api/person/info_v2", teacher))[1]).toContain("610");
});

test("a student signs up with a join code and is in the class", async () => {
  const create = (email: string, join_code: string) =>
    visitor.post("/api/person/student/create", newPerson(email, { join_code }));
  // The code is checked before anything is stored. If the refused attempt left an account behind,
  // the next line would find the address in use.
  expect((await create("ada@school.test", "WRONG")).outcome).toBe(404);
  expect((await create("ada@school.test", "reading")).outcome).toBe("OK");
  // Addresses are compared without regard to capitals, so this is the same person a second time.
  expect((await create("ADA@school.test", "reading")).outcome).toBe(SIGN_IN_ERRORS.emailInUse);
  const { response } = await signIn("ada@school.test", { password: "long enough" });
  expect(response.person).toMatchObject({ roles: ["student"], attends_ids: [DEMO.readingClub] });
  const student = kivora.as(response.person.person_id);
  // Signing up has already put them into the class, so joining once more with the same code is an
  // error and not a second membership.
  const join = await student.post("/api/class/join_class", { join_code: "reading" });
  expect(join.outcome).toBe(SIGN_IN_ERRORS.alreadyMemberOfClass);
});

test("a join code that is mailed holds for two days at least, and the one on the wall until it has run out", async () => {
  const HOUR = 3600;
  // Asks for the code as a teacher of the class would. Under a shifted clock this may make a new
  // one, which stays in the database when the clock goes back.
  const joinCode = async () =>
    (await kivora.as(DEMO.coteacher).get("/api/class/join_code_v2", { class_id: DEMO.room3 })).response;
  // Looks for join codes alone, so a code of another kind with the same letters wouldn't count.
  // Whether it holds is decided by the clock at the time of the call.
  const holds = (code: string) => findClassCode(service, code, ["join"]) !== undefined;
  const { join_code: first } = await joinCode();
  // All times count from the start of the test. After four days the first code still has enough
  // time left and is given out again; after six it has less than two days, so a new one is made,
  // and a second request on that day gets the same new one.
  expect((await after(4 * 24 * HOUR, joinCode)).join_code).toBe(first);
  const { join_code: next } = await after(6 * 24 * HOUR, joinCode);
  expect(next).not.toBe(first);
  expect((await after(6 * 24 * HOUR, joinCode)).join_code).toBe(next);
  // For a while both hold: a minute before the seventh day ends, the first still opens the class
  // beside its successor. On the eighth day only the successor does, then two days old.
  await after(7 * 24 * HOUR - 60, async () => expect([first, next].map(holds)).toEqual([true, true]));
  await after(8 * 24 * HOUR, async () => expect([first, next].map(holds)).toEqual([false, true]));
});

test("new adults get no more than the form can give", async () => {
  // The form can't make somebody an administrator, so `is_org_admin` is passed over and the role
  // remains teacher, while `sample_class` is honoured.
  const teacher = await visitor.post(
    "/api/person/teacher/create",
    newPerson("t@school.test", { is_org_admin: "1", sample_class: "1" }),
  );
  expect(teacher.response).toMatchObject({ is_new_account: true, person: { roles: ["teacher"] } });
  expect(teacher.response.person.teaches.objects[0].name).toBe("Sample Class");
  // Whoever signs up as an administrator has the role but no school. An existing one stays closed
  // to them with 403.
  const admin = (await visitor.post("/api/person/org_admin/create", newPerson("a@school.test"))).response;
  expect(
    (await kivora.as(admin.person.person_id).get("/api/org/info", { org_id: DEMO.school })).outcome,
  ).toBe(403);

  // The token is the last part of the address that families are given: of `…/a/b` it is `b`.
  const class_signup_token = familySignupUrl(service, DEMO.room12).split("/").at(-1)!;
  const felix = { child_id: "person.felix", class_id: DEMO.room12, class_signup_token };
  const create = (email: string, params: Record<string, string>) =>
    visitor.post("/api/person/parent/create", newPerson(email, { ...felix, ...params }));
  // With the class's link alone, the family is only proposed: a teacher has to approve, and until
  // then no child is connected.
  expect((await create("p1@school.test", {})).response).toMatchObject({
    need_approval: true,
    person: { children_ids: [] },
  });
  // The family code belongs to this one child and connects at once. It doesn't for another, as the
  // next attempt shows, where the same code comes with a different `child_id` and the whole
  // sign-up fails.
  expect(
    (await create("p2@school.test", { qr_code: DEMO_ACCOUNTS.familyCode })).response.person.children_ids,
  ).toEqual(["person.felix"]);
  expect(
    (await create("p3@school.test", { child_id: "person.hana", qr_code: DEMO_ACCOUNTS.familyCode })).outcome,
  ).toBe(404);
  // What was refused leaves no half-made account, and no mail about it.
  expect(service.outbox.to("p3@school.test")).toBeUndefined();
  expect((await create("p3@school.test", {})).outcome).toBe("OK");
  for (const [email, wrong] of [
    ["no address", {}],
    ["x@school.test", { password: "short" }],
    ["x@school.test", { first_name: " ", last_name: " " }],
  ] as const) {
    // Each case spoils one thing in an otherwise valid form: an address without the shape of one,
    // a password of five letters, a name made only of spaces.
    expect((await visitor.post("/api/person/teacher/create", newPerson(email, wrong))).outcome).toBe(400);
  }
});

async function googleToken(
  account: string,
  client = "developmentClientId" as const,
  email?: string,
): Promise<string> {
  // Plays the person at Google's page. With an `email` the local page makes a token for that
  // address and the account name isn't sent, which is why callers that give an address pass an
  // empty name.
  const { LOCAL_OUTSIDE_SERVICES } = await import("../../src/core/records/outside_services");
  const query = new URLSearchParams({ client_id: LOCAL_OUTSIDE_SERVICES.google[client] });
  const reply = await visitor.fetch(`/outside/google/accounts?${query}`, {
    method: "POST",
    body: new URLSearchParams(email ? { email } : { account }),
  });
  // The token stands in the script of the page that comes back. Finding none throws, so a refusal
  // by the page shows up here and not as a puzzling failure later.
  return /"credential":"([^"]+)"/.exec(await reply.text())![1]!;
}

test("Google signs in who has an account, and asks the others for consent first", async () => {
  const enter = (id_token: string, params: Record<string, string> = {}) =>
    visitor.post("/api/auth/google_auth_login_v3", { id_token, role: "teacher", ...params });
  // This account at Google has the address of an existing teacher, so it leads to that person and
  // no consent is asked for.
  expect((await enter(await googleToken("google-priya"))).response.person.person_id).toBe(DEMO.teacher);

  setFeatureFlag(service, "spoof_country_of_origin", "DE");
  const nadia = await googleToken("google-nadia");
  // The first visit only tells which consents are needed and makes no account: the next one, with
  // the same token, still reports a new account.
  expect((await enter(nadia)).response).toEqual({
    data_protections: { tos_and_privacy_policy: true, parental_consent: true },
  });
  const data_protection_requirements = "parental_consent,tos_and_privacy_policy";
  const { inviteId: invite_id } = DEMO_ACCOUNTS.invite;
  // The consents are named in the same request that makes the account, and the invitation is taken
  // up with it: its row then carries the new person's id.
  const created = (await enter(nadia, { data_protection_requirements, invite_id })).response;
  expect(created).toMatchObject({
    is_new_account: true,
    person: { email: "nadia@school.test", roles: ["teacher"] },
  });
  expect(service.db.get("SELECT person_id FROM teacher_invite")).toEqual({
    person_id: created.person.person_id,
  });
  // The token serves a third time. It isn't used up by a sign-in but ends with its hour, as the
  // last line of the test shows.
  expect((await enter(nadia)).response.is_new_account).toBe(false);
  setFeatureFlag(service, "spoof_country_of_origin", "IP");

  const [header, payload, signature] = nadia.split(".") as [string, string, string];
  const claims = JSON.parse(Buffer.from(payload, "base64url").toString()) as object;
  // Keeps header and signature and exchanges the claims between them, so the signature no longer
  // fits. One forgery names another person's address, the other puts off the end of the token;
  // both must fail, like texts that are no token at all.
  const forge = (changes: object) =>
    [header, Buffer.from(JSON.stringify({ ...claims, ...changes })).toString("base64url"), signature].join(
      ".",
    );
  for (const token of [forge({ email: "teacher@kivora.test" }), forge({ exp: 1e12 }), "a.b.c", "x"]) {
    expect((await enter(token)).outcome).toBe(400);
  }
  expect((await after(3601, () => enter(nadia))).outcome).toBe(400);
});

/**
 * For people who are known by nothing but their address. An unknown address becomes a new account
 * with the given role, a known one leads to the account that has it.
 */
async function comeWithGoogle(email: string, role: string, params: Record<string, string> = {}) {
  const id_token = await googleToken("", "developmentClientId", email);
  return visitor.post("/api/auth/google_auth_login_v3", { id_token, role, ...params });
}

test("one wrong entrance with Google is no role for life, and a teacher who learns stays one", async () => {
  const comeAs = async (...visit: Parameters<typeof comeWithGoogle>) =>
    (await comeWithGoogle(...visit)).response as SignedInPerson;
  const roles = async (email: string, role: string) => (await comeAs(email, role)).person.roles;
  const mistaken = "wrong.entrance@school.test";
  // The first visit, as a student, makes the account. It has no password, so signing in with one
  // is answered with a hint at Google.
  const { person } = await comeAs(mistaken, "student");
  expect((await signIn(mistaken)).error?.error_message).toMatch("Google");
  // The same person comes again as a teacher. The account stays, the role is exchanged rather than
  // added, and the answer speaks of a new account, although the id is the old one.
  const teacher = await comeAs(mistaken, "teacher", { create_sample_class: "1" });
  expect(teacher).toMatchObject({
    is_new_account: true,
    person: { person_id: person.person_id, roles: ["teacher"], teaches_ids: [expect.any(String)] },
  });
  // Now the role holds, because they teach a class: the sample class made a moment ago. The child
  // below is a teacher without a class for a while and does turn back.
  expect(await roles(mistaken, "student")).toEqual(["teacher"]);

  // A child among other children's mistakes.
  const child = "curious.child@school.test";
  await comeAs(child, "student");
  // As long as the child is in no class, each visit exchanges the role for the one asked for:
  // parent, teacher and student again.
  expect(await roles(child, "parent")).toEqual(["parent"]);
  expect(await roles(child, "teacher")).toEqual(["teacher"]);
  const { person: back } = await comeAs(child, "student");
  expect(back.roles).toEqual(["student"]);
  const place = { class_id: DEMO.room12, person_id: back.person_id, role: "student", join_date: 1 } as const;
  // Being a student of a class settles it. After this row the same visit as a teacher leaves the
  // role as it is.
  service.db.put("class_member", place);
  expect(await roles(child, "teacher")).toEqual(["student"]);

  const colleague = "learning.teacher@school.test";
  await comeAs(colleague, "teacher");
  // This one has no class either, yet keeps the role of teacher, unlike the child above. The
  // difference is how the account began: as a teacher and not as a student.
  expect(await roles(colleague, "student")).toEqual(["teacher"]);
});

test("a child whose address was mistyped gets the right one, and comes to their journal with Google", async () => {
  const [mistyped, right] = ["chlid@school.test", "child@school.test"];
  const teacher = kivora.as(DEMO.teacher);
  const correct = async (email: string) => {
    const params = { class_id: DEMO.room12, student_id: "person.felix", email };
    return (await teacher.post("/api/person/student/edit_email", params)).outcome;
  };
  // Gives the id of whoever is signed in, or undefined when the visit ends in an error and there
  // is no person in the answer.
  const comeAsStudent = async (email: string, params = {}) =>
    (await comeWithGoogle(email, "student", params)).response?.person?.person_id as string | undefined;
  await correct(mistyped);
  // While the child's record has the mistyped address, the right one is unknown and becomes an
  // account of its own, with nothing in it.
  expect(await comeAsStudent(right)).not.toBe("person.felix");
  // The address is in use by the empty account just made. The correction succeeds all the same,
  // and from then on the address leads to the child's journal.
  expect(await correct(right)).toBe("OK");
  expect(await comeAsStudent(right, { is_sign_in: "true" })).toBe("person.felix");

  // With the former one they would find an empty journal, and so they would where a colleague's class awaits them by it.
  await correct("felix@school.test");
  // The address is now a former one of the child, and a class also expects somebody under it. A
  // visit that only wants to sign in is told that the address has changed instead of getting a
  // new, empty account.
  service.db.put("google_roster", { class_id: DEMO.room12, email: right });
  const { error } = await comeWithGoogle(right, "student", { is_sign_in: "true" });
  expect(error?.error_title).toMatch("has another address now");
  // Without `is_sign_in` the visit is a sign-up, so an account is made for the former address.
  // Afterwards signing in works too, and leads to that account and not to the child's.
  expect(await comeAsStudent(right)).toBeDefined();
  expect(await comeAsStudent(right, { is_sign_in: "true" })).not.toBe("person.felix");

  // Nor is it the account of a mother whose address it had.
  const mother = async () =>
    (await comeWithGoogle("felix.mum@home.test", "parent", { is_sign_in: "true" })).response?.person.roles;
  await correct("felix.mum@home.test");
  // While the child's record has the mother's address, she arrives in the child's account. Once it
  // is corrected, the same visit gives her one of her own as a parent; the refusal for former
  // addresses above met somebody who came as a student.
  expect(await mother()).toEqual(["student"]);
  await correct("felix@school.test");
  expect(await mother()).toEqual(["parent"]);
  // An empty address is a valid correction: the child simply has none then.
  expect(await correct("")).toBe("OK");
});

test("whom staff move to Google keeps their password until they have come in there", async () => {
  const [person_id, email] = ["person.moved", "moved@school.test"];
  const password_hash = hashPassword(DEMO_PASSWORD);
  // Marked as confirmed on purpose of the comparison: an unconfirmed account loses its password
  // when its owner comes with Google, and then a lost password would say nothing about the move.
  const person = { person_id, email, email_verified: true, password_hash };
  service.db.put("person", { ...person, display_name: "Kit", create_date: 1 });
  const staff = kivora.as(DEMO.staffManager);
  const move = (new_account_type: string) =>
    staff.post("/api/admin/util/switch_account_type", { person_id, new_account_type });
  // Hides the function of the same name above within this test. It sends no role, since the
  // account exists, and checks each visit by itself.
  const comeWithGoogle = async () => {
    const id_token = await googleToken("", "developmentClientId", email);
    expect((await visitor.post("/api/auth/google_auth_login_v3", { id_token })).outcome).toBe("OK");
  };
  const opens = async (password: string) => (await signIn(email, { password })).outcome === "OK";
  // The move alone changes nothing for the person; the old password still opens the account.
  await move("google");
  expect(await opens(DEMO_PASSWORD)).toBe(true);
  // Moved back before they ever came with Google, so the move is off: the visit that follows
  // leaves the password alone.
  await move("kivora");
  await comeWithGoogle();
  expect(await opens(DEMO_PASSWORD)).toBe(true);
  await move("google");
  // With the move in force, this first visit completes it, and the password is gone.
  await comeWithGoogle();
  expect(await opens(DEMO_PASSWORD)).toBe(false);

  // Whoever chooses a new one wants to keep that.
  const choose = async (new_password: string) => {
    await visitor.post("/api/auth/reset_password", { email });
    await visitor.post("/api/auth/change_password", { password_token: tokenIn(email), new_password });
  };
  await choose("a first one");
  await move("google");
  // The new password is chosen while a move is waiting. That ends the waiting, so the visit with
  // Google afterwards doesn't take the password away. Chosen before the move, as the first one
  // was, it would be lost.
  await choose("a second one");
  await comeWithGoogle();
  expect(await opens("a second one")).toBe(true);
});

test("who took an address that isn't theirs loses the account to its owner", async () => {
  const email = "victim@school.test";
  // Anybody can sign up with any address, so this account exists but its address was never
  // confirmed. The answer already brings a token that works.
  const thief = (await visitor.post("/api/person/teacher/create", newPerson(email))).response;
  const owner = await visitor.post("/api/auth/google_auth_login_v3", {
    id_token: await googleToken("", "developmentClientId", email),
  });
  // The owner isn't given a second account for the same address but takes over this one, and both
  // the password and the session of whoever made it end.
  expect(owner.response.person.person_id).toBe(thief.person.person_id);
  expect((await signIn(email, { password: "long enough" })).outcome).toBe(SIGN_IN_ERRORS.wrongPassword);
  // Sent by hand with the token from the sign-up, since `kivora.as` would start a session of its
  // own and tell nothing about this one.
  const stolen = await fetch(`${kivora.url}/api/person/profile`, {
    headers: { authorization: `Bearer ${thief.user_token}` },
  });
  expect((await stolen.json()).error_dict.error_code).toBe(610);
});

test("a password that is replaced or gone while it is checked opens nothing", async () => {
  const person_id = "person.checked";
  const password_hash = hashPassword(DEMO_PASSWORD);
  service.db.put("person", { person_id, display_name: "Kit", password_hash, create_date: 1 });
  const guess = () => {
    // The row is read when the guess begins, so `guessPassword` works with the password as it was
    // then. Nine free attempts are more than the test makes, so no limit gets in the way.
    const person = personRow(service.db, person_id);
    return guessPassword(service, { subject: person_id, free: 9 }, DEMO_PASSWORD, person);
  };
  expect(await guess()).toBe(true);
  // Not awaited yet: the password is replaced while the check is under way. The guess fits the row
  // that was passed in, so it can fail only if the stored password is looked at again after the
  // check.
  const late = guess();
  service.db.change("person", { person_id, password_hash: hashPassword("another one") });
  expect(await late).toBe(false);
});

test("nobody confirms an address that isn't theirs, nor keeps a way into its owner's account", async () => {
  const enter = async (email: string) =>
    visitor.post("/api/auth/google_auth_login_v3", {
      id_token: await googleToken("", "developmentClientId", email),
      role: "teacher",
    });
  const resetPassword = async (email: string, new_password: string) => {
    await visitor.post("/api/auth/reset_password", { email });
    await visitor.post("/api/auth/change_password", { password_token: tokenIn(email), new_password });
  };
  const { person_id } = (await enter("thief@school.test")).response.person;
  // Read now, because resetting the password mails another link to the same address, and `tokenIn`
  // would then find that one.
  const verification = tokenIn("thief@school.test");
  const new_password = "long enough";
  // An account made with Google has no password, and changing the address asks for one. The mailed
  // link provides it.
  await resetPassword("thief@school.test", new_password);

  const thief = kivora.as(person_id);
  const email = "owner@school.test";
  expect(
    (await thief.post("/api/person/update_email", { new_email: email, password: new_password })).outcome,
  ).toBe("OK");
  // The link was mailed to the former address. It must not confirm the new one, which nobody has
  // shown to be theirs.
  expect((await visitor.post("/api/person/verify_email", { token: verification })).outcome).toBe(613);
  await thief.post("/api/person/update_password", { password: new_password, new_password: "another one" });
  // Connects the account with a learning platform, as one more way in besides the password and
  // Google. All three have to end when the owner arrives.
  service.db.put("lms_user", { issuer: "https://platform.test", subject: "thief", person_id });

  expect((await enter(email)).response.person.person_id).toBe(person_id);
  // The owner has the account now, and the other ways in are closed: the connection is deleted,
  // the password refused, and the former Google account leads to a different person.
  expect(service.db.has("SELECT 1 FROM lms_user WHERE subject = 'thief'")).toBe(false);
  expect((await signIn(email, { password: "another one" })).outcome).toBe(SIGN_IN_ERRORS.wrongPassword);
  const again = (await enter("thief@school.test")).response.person.person_id;
  expect(again).not.toBe(person_id);

  // The next owner has no Google account, and forgets the password that they never had.
  await resetPassword("thief@school.test", new_password);
  const next = { new_email: "next@school.test", password: new_password };
  await kivora.as(again).post("/api/person/update_email", next);
  // The same takeover without Google: setting a password through a link mailed to the address
  // proves ownership just as well. It has to cut the tie to the Google account that made this one,
  // which the last line checks.
  await resetPassword("next@school.test", "mine alone");
  expect((await signIn("next@school.test", { password: "mine alone" })).response.person.person_id).toBe(
    again,
  );
  expect((await enter("thief@school.test")).response.person.person_id).not.toBe(again);
});

test("a mailed link confirms an account only to who can also sign in", async () => {
  const register = async (email: string) =>
    (await visitor.post("/api/person/parent/create", newPerson(email))).response.user_token as string;
  /** Opens the mail's link, and signs in afterwards in the same browser. */
  const press = async (email: string, userToken?: string) => {
    // With a token the link is opened by somebody signed in, without one by an unknown browser.
    // Only the name and value of the cookie are kept, the part before the first semicolon; it is
    // empty if none was set.
    const reply = await visitor.fetch("/api/person/verify_email", {
      method: "POST",
      body: new URLSearchParams({ token: tokenIn(email) }),
      headers: userToken ? { authorization: `Bearer ${userToken}` } : {},
    });
    return (reply.headers.get("set-cookie") ?? "").split(";")[0]!;
  };
  // Signs in with the password and with the cookie from opening the link. The cookie is how the
  // service recognises the browser in which the link was opened.
  const enter = async (email: string, cookie: string) =>
    visitor.fetch("/api/auth/login", {
      method: "POST",
      headers: { cookie },
      body: new URLSearchParams({ email, password: "long enough" }),
    });
  const isSignedIn = async (token: string) => {
    const reply = await visitor.fetch("/api/person/profile", {
      headers: { authorization: `Bearer ${token}` },
    });
    return ((await reply.json()) as { status: string }).status === "OK";
  };
  /** Comes with Google: who had confirmed the account keeps password and session. */
  const keepsWaysIn = async (email: string, token: string) => {
    await visitor.post("/api/auth/google_auth_login_v3", {
      id_token: await googleToken("", "developmentClientId", email),
    });
    // Whether the account counts as confirmed isn't asked for directly. It shows in what a visit
    // with Google leaves: password and session both stay or both go, and the line after this one
    // checks that they agree.
    const { outcome } = await signIn(email, { password: "long enough" });
    expect(await isSignedIn(token)).toBe(outcome === "OK");
    return outcome === "OK";
  };

  // Somebody else signed up with this address. The owner opens the link without being able to sign
  // in, and the stranger signs in from another browser, without the cookie. The two don't add up
  // to a confirmation.
  const stranger = await register("reader@school.test");
  const cookie = await press("reader@school.test");
  await enter("reader@school.test", "");
  expect(await keepsWaysIn("reader@school.test", stranger)).toBe(false);

  // Opened while signed in to the account, the link confirms it at once.
  const owner = await register("owner1@school.test");
  await press("owner1@school.test", owner);
  expect(await keepsWaysIn("owner1@school.test", owner)).toBe(true);

  // Opened first and signed in afterwards in the same browser, which proves both the mail and the
  // password. That confirms as well.
  const elsewhere = await register("owner2@school.test");
  await enter("owner2@school.test", await press("owner2@school.test"));
  expect(await keepsWaysIn("owner2@school.test", elsewhere)).toBe(true);

  const other = await register("owner3@school.test");
  // The cookie comes from the link of a different account, the first in this test. Signing in to
  // this one with it confirms nothing.
  await enter("owner3@school.test", cookie);
  expect(await keepsWaysIn("owner3@school.test", other)).toBe(false);
});

test("Clever and ClassLink send people back with a code that works once", async () => {
  const { clever, classlink } = (await import("../../src/core/records/outside_services"))
    .LOCAL_OUTSIDE_SERVICES;
  // Chooses an account at the provider's page and gives back where it would send the browser, or
  // the status if it sends it nowhere. Redirects aren't followed, because the address itself is
  // what is tested.
  const returnOf = async (authorizeUrl: string, client_id: string, redirect_uri: string, account: string) => {
    const query = new URLSearchParams({ response_type: "code", client_id, redirect_uri, state: "S1" });
    const body = new URLSearchParams({ account });
    const reply = await visitor.fetch(`${authorizeUrl}?${query}`, {
      method: "POST",
      body,
      redirect: "manual",
    });
    return reply.headers.get("location") ?? reply.status;
  };
  const toClever = (redirect_uri: string) =>
    returnOf(clever.authorizeUrl, clever.clientId, redirect_uri, "clever-lena");
  // The provider sends codes only to an address it knows for this client. Any other is refused
  // before a code is made.
  expect(await toClever("https://elsewhere.test/auth/clever")).toBe(400);
  const back = await fetch(String(await toClever(`${kivora.url}/auth/clever`)), { redirect: "manual" });
  const location = new URL(back.headers.get("location")!, kivora.url);
  // The provider returns to a plain path, but the page finds its way by what follows the `#`. So
  // the service redirects once more and moves the path there, while code and state stay in the
  // query.
  expect([location.pathname, location.hash, location.searchParams.get("state")]).toEqual([
    "/",
    "#/auth/clever",
    "S1",
  ]);
  const code = location.searchParams.get("code")!;
  const enter = (provider: string, params: Record<string, string>) =>
    visitor.post(`/api/auth/${provider}`, params);
  // A code from Clever is worth nothing at ClassLink. The failed attempt uses it up, so the right
  // provider refuses it as well on the next line.
  expect((await enter("classlink", { code })).outcome).toBe(400);
  expect((await enter("clever", { code })).outcome).toBe(400);

  // Stops at the first redirect and reads the code from it, for a fresh one each time.
  const codeFor = async (account: string) =>
    new URL(
      String(await returnOf(clever.authorizeUrl, clever.clientId, `${kivora.url}/auth/clever`, account)),
    ).searchParams.get("code")!;
  // `login_role` asks for a student, but the role comes from the school's records. What those
  // supply is read-only in the settings, and there is no password to change.
  const lena = (await enter("clever", { code: await codeFor("clever-lena"), login_role: "student" }))
    .response;
  expect([lena.user_role, lena.person.account_type]).toEqual(["teacher", "clever"]);
  expect(lena.account_settings_config).toMatchObject({
    first_name: "readonly",
    email: "readonly",
    password: "hidden",
  });
  // A person whom no school has sent over gets no account this way, unlike somebody new who comes
  // with Google.
  expect((await enter("clever", { code: await codeFor("clever-stranger") })).outcome).toBe(404);

  const target = String(
    await returnOf(
      classlink.authorizeUrl,
      classlink.clientId,
      `${kivora.url}/#/auth/classlink`,
      "classlink-mia",
    ),
  );
  // The return address given to ClassLink already contains a `#`. Code and state have to be put in
  // front of it, or they would be part of the route and not of the query.
  expect(target).toMatch(/\/\?code=\w+&state=S1#\/auth\/classlink$/);
});

test("a forgotten password is replaced by mail, and every device signs in again", async () => {
  const email = "family2@kivora.test";
  const device = kivora.as(DEMO.family2);
  const count = service.outbox.mails.length;
  // An unknown address gets the same empty answer as a known one. Only the outbox shows the
  // difference: its length stays the same.
  expect((await visitor.post("/api/auth/reset_password", { email: "nobody@kivora.test" })).response).toEqual(
    {},
  );
  expect(service.outbox.mails).toHaveLength(count);
  expect((await visitor.post("/api/auth/reset_password", { email })).response).toEqual({});
  const password_token = tokenIn(email);
  const isValid = async () =>
    (await visitor.post("/api/auth/validate_password_token", { password_token })).response.is_token_valid;
  const change = (new_password: string) =>
    visitor.post("/api/auth/change_password", { password_token, new_password });
  expect([await isValid(), await after(3601, isValid)]).toEqual([true, false]);
  // A password that is too short is refused without using up the link, which works on the next
  // line and not again after that.
  expect((await change("short")).outcome).toBe(400);
  expect((await change("a new password")).outcome).toBe("OK");
  expect((await change("another one")).outcome).toBe(SIGN_IN_ERRORS.invalidPasswordToken);
  // This device was signed in before the change. The new password ends its session, and it has to
  // sign in again.
  expect((await device.get("/api/person/profile")).outcome).toBe(610);
  expect((await signIn(email, { password: "a new password" })).outcome).toBe("OK");

  // Who changes the password themselves ends the links that were mailed before.
  await visitor.post("/api/auth/reset_password", { email });
  const passwords = { password: "a new password", new_password: "the newest one" };
  await kivora.as(DEMO.family2).post("/api/person/update_password", passwords);
  // The link was mailed before the change and would still have time left, but changing the
  // password has ended it.
  const late = { password_token: tokenIn(email), new_password: "another one" };
  expect((await visitor.post("/api/auth/change_password", late)).outcome).toBe(
    SIGN_IN_ERRORS.invalidPasswordToken,
  );
});

test("nobody is mailed more links than they could need, however often somebody asks for them", async () => {
  const email = "pending@kivora.test";
  const ask = async () => {
    for (let times = 0; times < 5; times++) await visitor.post("/api/auth/reset_password", { email });
    // Counts all mails to this address since the service started, so the second number includes
    // the first: three of five requests are answered with a mail, and an hour later three more.
    return service.outbox.mails.filter(({ to }) => to === email).length;
  };
  expect([await ask(), await after(3601, ask)]).toEqual([3, 6]);
});

test("an account that a school made is activated once", async () => {
  const link = mailActivationLink(service, DEMO_ACCOUNTS.classlinkTeacher);
  const password_token = /[0-9a-f]{64}/.exec(link)![0];
  const activate = () =>
    visitor.post("/api/auth/activate_org_account", { password_token, new_password: "a new password" });
  const { user } = (await activate()).response;
  expect(user.person.person_id).toBe(DEMO_ACCOUNTS.classlinkTeacher);
  expect((await activate()).outcome).toBe(SIGN_IN_ERRORS.invalidPasswordToken);
  // A second link, made after the activation. It is valid in itself, so it gets the answer that
  // the account is active already, whereas the first link is refused as used.
  const second = /[0-9a-f]{64}/.exec(mailActivationLink(service, DEMO_ACCOUNTS.classlinkTeacher))![0];
  const again = await visitor.post("/api/auth/activate_org_account", {
    password_token: second,
    new_password: "12345678",
  });
  expect(again.outcome).toBe(SIGN_IN_ERRORS.alreadyActivated);
});

test("a session is ended from another device of the same person only", async () => {
  const [here, there, stranger] = [kivora.as(DEMO.staff), kivora.as(DEMO.staff), kivora.as(DEMO.family)];
  const { sessions } = (await here.get("/api/sessions")).response;
  const other = sessions.objects.find(
    (session: { is_current_session: boolean }) => !session.is_current_session,
  );
  // The stranger names the right session by its date, but a date only counts among one's own
  // sessions. The device therefore stays signed in until the same request comes from its owner.
  await stranger.post("/api/sessions/delete", { create_date: other.create_date });
  expect((await there.get("/api/person/profile")).outcome).toBe("OK");
  await here.post("/api/sessions/delete", { create_date: other.create_date });
  expect((await there.get("/api/person/profile")).outcome).toBe(610);
  const third = kivora.as(DEMO.staff);
  // Ends the session started just above and keeps the one that asks.
  await here.post("/api/sessions/delete_others");
  expect([
    (await third.get("/api/person/profile")).outcome,
    (await here.get("/api/person/profile")).outcome,
  ]).toEqual([610, "OK"]);
});

test("a save keeps what may be changed and passes over the rest", async () => {
  const save = (caller: Caller, params: Record<string, string>) =>
    caller.post("/api/person/update_settings", params);
  const family = kivora.as(DEMO.family);
  // The address is sent along but passed over, for it has a request of its own that asks for the
  // password. The last name isn't sent and stays; an empty phone number is a value and clears the
  // old one.
  const saved = (
    await save(family, {
      first_name: "Rosalia",
      phone: "",
      parent_email_notification_setting: "DAILY",
      email: "x@y.zz",
    })
  ).response;
  expect(saved).toMatchObject({
    first_name: "Rosalia",
    last_name: "Marchetti",
    mobile_number: "",
    parent_email_notification_setting: "DAILY",
    email: "family@kivora.test",
  });
  expect((await save(family, { last_name: "  " })).error!.error_message).toBe("The last name is empty.");
  // The name of this teacher comes from the school's records. The save succeeds and returns the
  // old name rather than an error.
  expect(
    (await save(kivora.as(DEMO_ACCOUNTS.cleverTeacher), { first_name: "Other" })).response.first_name,
  ).toBe("Lena");
  // An administrator chooses their language for them. All else is theirs, also what the page doesn't offer there.
  const settings = () => personRow(service.db, DEMO.family)!.settings;
  // The settings are compared as stored, before and after, so that any change the administrator's
  // save made there would show, not just one to the fields checked by name.
  const before = settings();
  const admin = kivora.as(DEMO.schoolAdmin);
  const photo = { person_id: DEMO.family, photo_id: "fox" };
  expect((await admin.post("/api/person/set_profile_photo", photo)).outcome).toBe(403);
  const byAdmin = await save(admin, {
    user_id: DEMO.family,
    language: "it",
    first_name: "X",
    phone: "030 1234567",
    email_notification_enabled: "false",
    include_in_school_directory: "false",
  });
  expect(byAdmin.response).toMatchObject({ first_name: "Rosalia", mobile_number: "", language: "it" });
  expect(settings()).toBe(before);
  // Only an administrator's save may name another person. A parent and even a teacher of the child
  // get 403, instead of having the fields passed over.
  expect((await save(family, { user_id: DEMO.family2, first_name: "X" })).outcome).toBe(403);
  expect((await save(kivora.as(DEMO.teacher), { user_id: DEMO.family, first_name: "X" })).outcome).toBe(403);
});

test("an address changes with the password, and its former owner hears of it", async () => {
  const student = kivora.as(DEMO.student);
  const change = (password: string, new_email: string) =>
    student.post("/api/person/update_email", { password, new_email });
  expect((await change("wrong", "mateo@school.test")).outcome).toBe(SIGN_IN_ERRORS.wrongPassword);
  expect((await change(DEMO_PASSWORD, "teacher@kivora.test")).outcome).toBe(SIGN_IN_ERRORS.emailInUse);
  expect((await change(DEMO_PASSWORD, "mateo@school.test")).response.person.email).toBe("mateo@school.test");
  // The mail goes to the address that is no longer in use, so that an owner who didn't ask for the
  // change learns of it. The new address appears in it shortened to two letters and its domain.
  expect(service.outbox.to("student@kivora.test")).toMatchObject({
    subject: expect.stringContaining("was changed"),
    text: expect.stringContaining("ma…@school.test"),
  });
  // Nobody has answered a mail to this one: it may be a stranger's.
  await change(DEMO_PASSWORD, "mateo@home.test");
  // Even the shortened form would fail here, since it shows the domain. To an unconfirmed address
  // the mail says nothing of the new one.
  expect(service.outbox.to("mateo@school.test")!.text).not.toContain("home.test");
});

test("an administrator changes and removes teachers of their school only", async () => {
  const admin = kivora.as(DEMO.schoolAdmin);
  const update = (caller: Caller, teacher_id: string, params: Record<string, string>) =>
    caller.post("/api/org/update_teacher_settings", { org_id: DEMO.school, teacher_id, ...params });
  expect((await update(admin, DEMO.coteacher, { first_name: "Jon" })).response.first_name).toBe("Jon");
  // Somebody who isn't at the school can't be found through it, hence 404. A teacher asking about
  // a colleague who is gets 403, because they don't administer the school.
  expect((await update(admin, DEMO.newTeacher, { first_name: "X" })).outcome).toBe(404);
  expect((await update(kivora.as(DEMO.teacher), DEMO.coteacher, { first_name: "X" })).outcome).toBe(403);
  // Invited into a class by a colleague, they are no teacher of the school.
  const guest = {
    class_id: DEMO.readingClub,
    person_id: DEMO.newTeacher,
    role: "teacher",
    join_date: 1,
  } as const;
  service.db.put("class_member", guest);
  const takeOver = { email: "mine@school.test", admin_password: DEMO_PASSWORD };
  // The guest is found through the class now, but their address would give control over an account
  // that isn't the school's. The administrator's own password doesn't change that.
  expect((await update(admin, DEMO.newTeacher, takeOver)).outcome).toBe(403);
  service.db.remove("class_member", { person_id: DEMO.newTeacher });
  // How they hear of their own child is none of the school's business.
  const asParent = { parent_id: DEMO.coteacher, child_id: "person.lotte" };
  service.db.put("family", { ...asParent, approved: true, create_date: 1 });
  await update(admin, DEMO.coteacher, { sms_notification_enabled: "true" });
  // Asked as the person themselves: the save went through, but this setting kept its value.
  expect((await kivora.as(DEMO.coteacher).get("/api/person/info_v2")).response.user).toMatchObject({
    sms_notification_enabled: false,
  });
  service.db.run("DELETE FROM family WHERE parent_id = @parent_id AND child_id = @child_id", asParent);
  const email = "jonas@school.test";
  // An address needs the administrator's own password beside it, while a name doesn't. Without it
  // the answer is the same as for a wrong one.
  expect((await update(admin, DEMO.coteacher, { email })).outcome).toBe(SIGN_IN_ERRORS.wrongPassword);
  expect((await update(admin, DEMO.coteacher, { email, admin_password: DEMO_PASSWORD })).response.email).toBe(
    email,
  );
  // A valid address together with an empty name. The save is refused as a whole: the account still
  // has the earlier address, as the next request shows.
  const nameless = { email: "other@school.test", admin_password: DEMO_PASSWORD, first_name: "" };
  expect((await update(admin, DEMO.coteacher, nameless)).outcome).toBe(400);
  expect((await kivora.as(DEMO.coteacher).get("/api/auth/auth_or_class_user_info")).response).toMatchObject({
    auth_user: { email },
  });

  // The address of a teacher who also administers a district would open the district.
  const district = { person_id: DEMO.coteacher, role: "district_admin", scope_id: "district.other" };
  service.db.put("person_role", district);
  const taken = await update(admin, DEMO.coteacher, {
    email: "x@school.test",
    admin_password: DEMO_PASSWORD,
  });
  expect(taken.outcome).toBe(403);
  // Each extra tie is removed again before the next is tried, so that every refusal below has one
  // cause only.
  service.db.run("DELETE FROM person_role WHERE scope_id = 'district.other'");
  // So it would with the classes that they teach at another school.
  const elsewhere = { class_id: DEMO.harbour, person_id: DEMO.coteacher };
  service.db.put("class_member", { ...elsewhere, role: "teacher", join_date: 1 });
  const address = { email: "y@school.test", admin_password: DEMO_PASSWORD };
  expect((await update(admin, DEMO.coteacher, address)).outcome).toBe(403);
  service.db.run("DELETE FROM class_member WHERE class_id = @class_id AND person_id = @person_id", elsewhere);
  // And with a class of their own, which belongs to no school.
  const own = { class_id: "class.evening" };
  service.db.put("class", { ...own, class_name: "Evening Class", create_date: 1 });
  service.db.put("class_member", { ...own, person_id: DEMO.coteacher, role: "teacher", join_date: 1 });
  service.db.put("class_member", { ...own, person_id: DEMO.student, role: "student", join_date: 1 });
  expect((await update(admin, DEMO.coteacher, address)).outcome).toBe(403);
  service.db.run("DELETE FROM class WHERE class_id = @class_id", own);
  const rostered = { email: "lena2@school.test", admin_password: DEMO_PASSWORD };
  // This teacher's account is kept by Clever, so the school's administrator can't give it another
  // address either.
  expect((await update(admin, DEMO_ACCOUNTS.cleverTeacher, rostered)).outcome).toBe(403);

  // Nobody has to decide what becomes of last year's.
  const lastYear = { class_id: "class.last-year", class_name: "Last Year" };
  service.db.put("class", { ...lastYear, org_id: DEMO.school, create_date: 1, archive_date: 2 });
  const formerPlace = { class_id: lastYear.class_id, person_id: DEMO.coteacher };
  service.db.put("class_member", { ...formerPlace, role: "teacher", join_date: 1 });
  const { response } = await admin.post("/api/org/remove_teacher_from_school_and_classes", {
    org_id: DEMO.school,
    teacher_id: DEMO.coteacher,
  });
  const namesOf = (classes: { name: string }[]) => classes.map(({ name }) => name);
  expect(namesOf(response.classes.objects)).toEqual(["Room 12", "Room 3", "Last Year"]);
  // These are the classes for which somebody has to decide. Room 12 has another teacher, and last
  // year's class is archived, so only Room 3 remains of the three they leave.
  expect(namesOf(response.admin_classes)).toEqual(["Room 3"]);
  expect((await kivora.as(DEMO.coteacher).get("/api/class/info_v2", { class_id: DEMO.room12 })).outcome).toBe(
    403,
  );
});

test("an account ends only with the mailed link, and a class with its last teacher", async () => {
  const teacher = kivora.as(DEMO.newTeacher);
  const { db } = service;
  // One class for each case: the person is its only teacher, one of two, or has nothing to do with
  // it. Only the first may end.
  const classes = ["alone", "shared", "without a teacher"];
  for (const class_id of classes) db.put("class", { class_id, class_name: class_id, create_date: 0 });
  for (const [class_id, person_id] of [
    ["alone", DEMO.newTeacher],
    ["shared", DEMO.newTeacher],
    ["shared", DEMO.teacher],
  ] as const) {
    db.put("class_member", { class_id, person_id, role: "teacher", join_date: 0 });
  }
  addStudents(service, "alone", ["person.felix"]);
  // Devices signed in as the first two classes, in the same order as the names, so that each can
  // later ask for its own class by position.
  const devices = classes.slice(0, 2).map((class_id) => kivora.asClass(class_id));
  expect((await kivora.as(DEMO.teacher).post("/api/person/request_delete_account")).outcome).toBe(403);
  await teacher.post("/api/person/request_delete_account", { currentRole: "teacher" });
  const delete_token = tokenIn("newteacher@kivora.test");
  const { response } = await visitor.post("/api/auth/validate_delete_token", { delete_token });
  // The page is told beforehand what will happen: two classes are left, and one of them ends. The
  // link is only looked at here and still works afterwards.
  expect(response).toMatchObject({
    email: "newteacher@kivora.test",
    class_count: 2,
    ending_classes: ["alone"],
  });
  expect((await visitor.post("/api/person/delete_account", { delete_token })).outcome).toBe("OK");
  expect((await signIn("newteacher@kivora.test")).outcome).toBe(SIGN_IN_ERRORS.unknownEmail);
  const ended = (class_id: string) =>
    db.has("SELECT 1 FROM class WHERE class_id = @class_id AND archive_date IS NOT NULL", { class_id });
  // The class that never had a teacher stays open. What ends a class is losing its last one, not
  // being without.
  expect(classes.filter(ended)).toEqual(["alone"]);
  const reads = devices.map((device, place) =>
    device.get("/api/class/info_v2", { class_id: classes[place] }),
  );
  // The device of the ended class is signed out with it; that of the shared class goes on.
  expect((await Promise.all(reads)).map(({ outcome }) => outcome)).toEqual([610, "OK"]);
  expect((await visitor.post("/api/person/delete_account", { delete_token })).outcome).toBe(613);
});

test("a school keeps its only administrator while others belong to it", async () => {
  const { db } = service;
  const org_id = "org.small";
  db.put("org", { org_id, name: "Small School", create_date: 0 });
  const place = (person_id: string, role: string) => ({ person_id, role, scope_id: org_id });
  db.put("person_role", place(DEMO.family2, "org_admin"));
  const ask = async () => (await kivora.as(DEMO.family2).post("/api/person/request_delete_account")).outcome;
  expect(await ask()).toBe("OK");
  // Obtained while the person is alone at the school and may leave. It is used further down, when
  // that is no longer so.
  const delete_token = tokenIn(personRow(db, DEMO.family2)!.email!);
  db.put("person_role", place(DEMO.coteacher, "teacher"));
  expect(await ask()).toBe(409);
  // The condition is checked again when the link is used, so a link from better times doesn't
  // leave the school's teacher without an administrator.
  expect((await visitor.post("/api/person/delete_account", { delete_token })).outcome).toBe(409);
  // Once the school belongs to a district, its only administrator may go.
  db.change("org", { org_id, district_id: DEMO.district });
  expect(await ask()).toBe("OK");
});

test("a new teacher's address is confirmed with a school", async () => {
  const email = "new@kivora.test";
  await visitor.post("/api/person/teacher/create", newPerson(email));
  const token = tokenIn(email);
  const verify = () => visitor.post("/api/person/verify_email", { token });
  // Opening the link isn't enough for a teacher; a school has to be chosen with the same token,
  // which therefore must stay valid.
  expect((await verify()).response.account_verification_completed).toBe(false);
  const [suggested] = (await visitor.get("/api/school/suggestions", { token })).response.school_results;
  expect(suggested.name).toBe("Willowbrook Primary");
  const { school_record_id } = suggested;
  const choose = (params: object) =>
    visitor.post("/api/person/verify_account", { token, verification_type: "school", ...params });
  expect((await choose({ school_record_id: "school.none" })).outcome).toBe(404);
  expect((await choose({ school_record_id })).response).toEqual({ needs_sign_in: true });
  // Whoever has the mail may not have made the account, so the link waits for a sign-in.
  const done = { account_verification_completed: true, test_account: false };
  for (let times = 0; times < 2; times++)
    expect((await verify()).response).toEqual({ ...done, needs_sign_in: true });
  // The owner opens the link while signed in. After that even a visitor with the link is told that
  // no sign-in is needed, and the token can't choose a school any more.
  const owner = kivora.as(personByEmail(service.db, email)!.person_id);
  await owner.post("/api/person/verify_email", { token });
  expect((await verify()).response).toEqual({ ...done, needs_sign_in: false });
  expect((await choose({ school_record_id })).outcome).toBe(SIGN_IN_ERRORS.invalidPasswordToken);

  // Who works at no school isn't asked again and again instead.
  await visitor.post("/api/person/teacher/create", newPerson("tutor@kivora.test"));
  const tutor = { token: tokenIn("tutor@kivora.test") };
  const work = {
    verification_type: "custom",
    user_role: "Tutor",
    user_custom_record: "At home",
    country: "US",
  };
  expect((await visitor.post("/api/person/verify_account", { ...tutor, ...work })).outcome).toBe("OK");
  expect((await visitor.post("/api/person/verify_email", tutor)).response).toEqual({
    ...done,
    needs_sign_in: true,
  });

  const unsubscribe = /unsubscribe\/(\S+)/.exec(service.outbox.to(email)!.below!)![1]!;
  const end = async (text: string) =>
    (await visitor.post("/api/person/unsubscribe", { token: text })).response.result;
  // Unsubscribing twice is no error, as a mail may be opened again. A token with one letter too
  // many fails.
  expect([await end(unsubscribe), await end(unsubscribe), await end(`x${unsubscribe}`)]).toEqual([
    "success",
    "success",
    "failure",
  ]);
});

test("a television is connected with the code on its screen", async () => {
  const screen = await (await visitor.fetch("/outside/television")).text();
  // The code is found by the size of its letters on the screen, so this depends on how the local
  // page is written.
  const code = /font-size: 48px">(\w+)</.exec(screen)![1]!;
  const link = async (typed: string) =>
    (await kivora.as(DEMO.teacher).post("/api/tv/auth/link_account_code", { code: typed })).response.is_valid;
  // The three attempts run in this order. Small letters are accepted, and that attempt uses the
  // code up, so the exact code fails after it.
  expect([await link("NOCODE"), await link(code.toLowerCase()), await link(code)]).toEqual([
    false,
    true,
    false,
  ]);
});

test("an ambassador applies once the handle is certain", async () => {
  const answers = {
    role: "Teacher",
    ambassador_reason: "Beans",
    twitter_handle: "beans",
    device_types: ["Chromebooks"],
    alternate_email: "beans@home.test",
  };
  const apply = (personId: string, params: object = {}) =>
    kivora.as(personId).post("/api/ambassador/save_ambassador_application", { ...answers, ...params });
  expect((await apply(DEMO.teacher)).response.qualifies_as_ambassador).toBe(true);
  expect(
    service.db.get<{ answers: string }>("SELECT answers FROM ambassador_application")!.answers,
  ).toContain("beans@home.test");
  // The same handle from a second person isn't taken at once: they are asked to confirm it, and
  // the answer holds nothing about qualifying yet.
  expect((await apply(DEMO.twoSchools)).response).toEqual({ user_must_confirm_twitter_handle: true });
  // Confirmed, the application is judged. The role is different as well, and with it the person
  // doesn't qualify.
  expect(
    (await apply(DEMO.twoSchools, { confirmed_twitter_handle: true, role: "IT" })).response
      .qualifies_as_ambassador,
  ).toBe(false);
});

test("whom staff have named an ambassador is one, with or without an application", async () => {
  changePersonSettings(service.db, DEMO.twoSchools, {
    community_status: "ambassador",
    became_community_status: 1,
  });
  const user = async (personId: string) =>
    (await kivora.as(personId).get("/api/auth/auth_or_class_user_info")).response.auth_user;
  // This person's application failed in the test above and the other's succeeded, yet here it is
  // the other way round: the status in the settings decides, and an application alone makes nobody
  // an ambassador.
  expect(await user(DEMO.twoSchools)).toMatchObject({ is_ambassador: true, became_ambassador_on: 1 });
  expect(await user(DEMO.teacher)).toMatchObject({ is_ambassador: false });
});

test("mails are shown as text", async () => {
  // Recipient, subject and text each carry markup. The text first closes the element that a page
  // would put around it, so unescaped it would break out and its script would run.
  service.outbox.send({ to: "<img src=x>", subject: "<script>", text: "</pre><script>" });
  const page = await (await visitor.fetch("/outbox")).text();
  expect(page).not.toMatch(/<img src=x>|<\/pre><script>/);
});
