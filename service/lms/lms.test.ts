/*
 * Plays both sides of a launch against one running test service: it signs messages as the platform
 * would, sends them with or without the cookie of a browser, and looks at the answers and the
 * database. begin, send and launch build on each other, and most tests start from launch or
 * launchOf. The tests share one database and run in order, so a test that changes a class, a
 * membership or a setting that others need puts it back.
 */
import { beforeAll, expect, test } from "vitest";
import { setPassword } from "../accounts/passwords";
import { demoActivityId, demoClassActivityId } from "../activities/demo";
import { launchClaims } from "../outside/lms_platform";
import { DEMO, DEMO_PASSWORD } from "../people/demo";
import { newHomeCode } from "../people/home_codes";
import { isStillOpen } from "../sessions";
import { startTestService } from "../test_service";
import { CLAIMS, LMS_ROLES, type CustomClaims, type LaunchClaims, type LinkingClaims } from "./claims";
import { DEMO_COURSES, DEMO_PLATFORM, DEMO_USERS } from "./demo";
import { readMessage, signMessage } from "./signed_messages";

const { service, url, as } = await startTestService();
/**
 * The gap skips the course of Reading Club; garden has a class and numbers has none.
 */
const [garden, , numbers] = DEMO_COURSES as [Course, Course, Course];
const user = (id: string) => DEMO_USERS.find((one) => one.id === id)!;

type Course = (typeof DEMO_COURSES)[number];

/**
 * What a test wants to differ from the usual launch, in which Priya comes from Garden Science to
 * choose an activity.
 */
interface Launch {
  who?: string;
  course?: Course;
  custom?: CustomClaims;
  changes?: Partial<LaunchClaims>;
  /** The time zone of the browser. */
  clock?: string;
}

/** Without an activity, to choose one. */
function claimsOf(
  { who = "lms-priya", course = garden, custom, changes }: Launch,
  nonce: string,
): LaunchClaims {
  // Only a missing custom means choosing. An empty object counts as given, so { custom: {} } makes
  // a plain visit without an activity.
  const message = { custom: custom ?? {}, isChoosing: !custom, nonce };
  // The changes come last and replace whole claims; one that is undefined drops out when the
  // claims become JSON.
  return { ...launchClaims(service, { user: user(who), course }, message), ...changes };
}

/**
 * Messages of the platform need its own key; a test signs with "kivora" instead to see that this
 * is refused.
 */
const sign = (claims: object) => signMessage(service, "platform", claims);

/** A platform has led a browser here, which got a cookie for it. */
async function begin() {
  const { issuer, clientId } = DEMO_PLATFORM;
  const visit = new URLSearchParams({ iss: issuer, client_id: clientId, login_hint: "lms-priya" });
  // The redirect isn't followed, because the nonce stands in the address to which it leads.
  const reply = await fetch(`${url}/api/lti/begin?${visit}`, { redirect: "manual" });
  const nonce = new URL(reply.headers.get("location")!).searchParams.get("nonce")!;
  // The cookie is kept with its attributes, which a later test looks at; send cuts them off.
  return { nonce, cookie: reply.headers.getSetCookie()[0]! };
}

/**
 * "a=b; Secure; HttpOnly" becomes "a=b", which is all that a browser sends back.
 */
const valueOf = (cookie: string) => cookie.split(";")[0]!;

/**
 * Without a cookie this is a browser in which no launch has begun.
 */
async function send(id_token: string, cookie = "", _time_zone = "") {
  const body = new URLSearchParams({ id_token, _time_zone });
  const headers = { cookie: valueOf(cookie) };
  const reply = await fetch(`${url}/api/lti/login`, { method: "POST", body, headers });
  const { response, error_dict: error } = (await reply.json()) as Record<string, any>;
  return { response, error, cookie };
}

async function launch(options: Launch = {}) {
  // Each call begins anew, since a launch can be opened only once.
  const { nonce, cookie } = await begin();
  return send(sign(claimsOf(options, nonce)), cookie, options.clock);
}

async function launchOf(options: Launch = {}) {
  const { response } = await launch(options);
  return { launch_id: response.launch_id as string, response };
}

beforeAll(() => {
  // A second district, for the launches and registrations that must not cross from one district to
  // another.
  service.db.put("district", { district_id: "district.other", name: "Other", create_date: 0 });
});

// Each row has a name, the words expected in the title, and a function that spoils one thing in
// claims that would otherwise be accepted. The row with iat 400 seconds ago goes beyond the 300 of
// MESSAGE_LIVES, while its exp stays as it was, so the age of a message must count by itself.
test.each<[string, RegExp, (claims: LaunchClaims) => string]>([
  ["nothing", /doesn't come from a learning platform/, () => ""],
  ["no signature", /doesn't come from/, (claims) => sign(claims).replace(/[^.]+$/, "")],
  ["a signature of Kivora's own", /doesn't come from/, (claims) => signMessage(service, "kivora", claims)],
  [
    "other claims than were signed",
    /doesn't come from/,
    (claims) => {
      // The head and the signature are genuine, but the signature was made over Priya's claims and
      // not over those that name Felix.
      const [head, , signature] = sign(claims).split(".");
      const others = Buffer.from(JSON.stringify({ ...claims, sub: "lms-felix" })).toString("base64url");
      return [head, others, signature].join(".");
    },
  ],
  [
    "a platform that nobody has connected",
    /isn't connected/,
    (claims) => sign({ ...claims, iss: "https://elsewhere.test" }),
  ],
  ["a client id that isn't ours", /isn't connected/, (claims) => sign({ ...claims, aud: "1" })],
  [
    "the set-up of another district",
    /another district/,
    (claims) => sign({ ...claims, [CLAIMS.custom]: { district_id: "district.other" } }),
  ],
  ["an end that has passed", /expired/, (claims) => sign({ ...claims, exp: 1 })],
  ["a beginning long ago", /expired/, (claims) => sign({ ...claims, iat: service.now() - 400 })],
  ["nobody", /who you are/, (claims) => sign({ ...claims, sub: undefined })],
  ["no course", /from a course/, (claims) => sign({ ...claims, [CLAIMS.course]: undefined })],
  [
    "a way back that would run code",
    /no web address/,
    (claims) =>
      sign({ ...claims, [CLAIMS.linkingSettings]: { deep_link_return_url: "javascript:alert(1)" } }),
  ],
])("a launch with %s is refused with words", async (_, words, write) => {
  // The browser and the nonce are right in every row, so the refusal can only come from what the
  // row has changed.
  const { nonce, cookie } = await begin();
  const { error } = await send(write(claimsOf({}, nonce)), cookie);
  expect(error).toMatchObject({ error_code: 400, error_title: expect.stringMatching(words) });
  expect(error.error_message).not.toBe("");
});

test("a launch counts once, and only in the browser in which the platform began it", async () => {
  const { nonce, cookie } = await begin();
  const message = sign(claimsOf({}, nonce));
  const titles = [];
  // Somebody sends their link to a colleague, who has been here themselves.
  for (const browser of ["", (await begin()).cookie, cookie, cookie]) {
    titles.push((await send(message, browser)).error?.error_title);
  }
  const elsewhere = "This visit began in another browser";
  // The first two browsers are refused without using the launch up: the third try, with the right
  // cookie, still succeeds, and only the fourth finds it spent.
  expect(titles).toEqual([elsewhere, elsewhere, undefined, "This visit was opened before"]);
});

test("whoever is known is signed in, and led to what they came for", async () => {
  // Priya is linked to her account and brings no activity, so she is signed in at once and led to
  // the library to choose one.
  const { response } = await launch();
  expect(response).toMatchObject({
    login_role: "teacher",
    continue_path: `/lti_app/activities/library/launch_id/${response.launch_id}`,
    login_response: {
      launch_id: response.launch_id,
      person: { person_id: DEMO.teacher, org_id: DEMO.school, current_session_type: "session/lti_user" },
    },
  });
  const prompt_id = demoClassActivityId("weather");
  // Felix comes through a link that names an activity, so he gets its page in the class instead.
  const student = await launch({ who: "lms-felix", custom: { prompt_id } });
  expect(student.response).toMatchObject({
    login_role: "student",
    continue_path: `/lti/activities/class/${DEMO.room12}/prompt/${prompt_id}`,
  });
});

test("a student reads when an activity begins by their own clock, and once its class has ended the activity alone", async () => {
  const later = demoClassActivityId("number-line");
  // Sunday evening in the zone of the service, and Monday morning at their school.
  service.db.change("activity", { prompt_id: later, publish_date: Date.parse("2030-01-06T20:30Z") / 1000 });
  const course = { who: "lms-felix", custom: { prompt_id: later } };
  // In January Auckland is 13 hours ahead of UTC, so 20:30 on Sunday the 6th is 9:30 on Monday the
  // 7th.
  const { error } = await launch({ ...course, clock: "Pacific/Auckland" });
  // The dot before AM stands for whatever kind of space the formatter puts there.
  expect(error).toMatchObject({
    error_code: 1214,
    error_message: expect.stringMatching(/Monday, January 7 at 9:30.AM/),
  });

  const prompt_id = demoClassActivityId("weather");
  // It asks the service anew at each call, so the same line shows the state before and after the
  // class has ended.
  const seen = async () => (await as("person.felix").get("/api/prompt", { prompt_id })).response.prompt;
  expect(await seen()).toMatchObject({ state: "published" });
  service.db.change("class", { class_id: DEMO.room12, archive_date: 1 });
  expect(await seen()).toMatchObject({ state: "archived", name: "My Weather Diary" });
  // Later tests launch into Room 12 again, and classOfCourse doesn't find an archived class.
  service.db.change("class", { class_id: DEMO.room12, archive_date: null });
});

test("others sign in once, in the browser of the launch alone, until they have a new password", async () => {
  // Jonas has no personId among the demo users, so the platform's word alone doesn't sign him in.
  const { response, cookie } = await launch({ who: "lms-jonas" });
  // The page may stand in a frame of the platform. Browsers send a cookie there only with
  // SameSite=None, which in turn requires Secure.
  for (const mark of ["HttpOnly", "Secure", "SameSite=None", "Partitioned"]) expect(cookie).toContain(mark);
  expect(response.ordered_roles).toEqual(["teacher"]);
  expect(response).not.toHaveProperty("login_response");

  // The same form is sent with and without the cookie of the launch; only the headers differ
  // between the cases.
  const signIn = async (email: string, headers: Record<string, string>) => {
    const body = new URLSearchParams({
      email,
      password: DEMO_PASSWORD,
      lti_launch_id: response.launch_id,
    });
    const answer = await fetch(`${url}/api/auth/login`, { method: "POST", body, headers });
    return (await answer.json()) as Record<string, any>;
  };
  const linked = "SELECT 1 FROM lms_user WHERE subject = 'lms-jonas'";
  // Somebody was sent a link with the id of this launch.
  expect(await signIn("coteacher@kivora.test", {})).toMatchObject({
    response: { person: { current_session_type: "session/user" } },
  });
  // Without the cookie the password still opens an ordinary session, but the launch id has no
  // effect: the session type is the usual one and no link is made.
  expect(service.db.has(linked)).toBe(false);
  const inBrowser = { cookie: valueOf(cookie) };
  // Even in the right browser these two accounts are turned away, each with its own code. The
  // launch survives both tries, as the co-teacher's sign-in below shows.
  expect(await signIn("teacher@kivora.test", inBrowser)).toMatchObject({ error_dict: { error_code: 1201 } });
  expect(await signIn("family@kivora.test", inBrowser)).toMatchObject({ error_dict: { error_code: 1218 } });
  // The answer names the platform's user and course, so that the page can ask whether this is the
  // person who signed in.
  const lms_account = { name: "Jonas Lindqvist", course_name: garden.name };
  const signedIn = await signIn("coteacher@kivora.test", inBrowser);
  expect(signedIn).toMatchObject({
    response: { person: { current_session_type: "session/lti_user" }, lms_account },
  });
  // Somebody else may have opened the page: whoever has signed in says whether it is theirs.
  expect(service.db.has(linked)).toBe(false);
  // Connecting takes two proofs: the token says who has signed in, and the cookie says that the
  // launch began in this browser.
  const connect = async (headers: Record<string, string>) => {
    const body = new URLSearchParams({ lti_launch_id: response.launch_id });
    const authorization = `Bearer ${signedIn.response.user_token}`;
    const reply = await fetch(`${url}/api/lti/connect_account`, {
      method: "POST",
      body,
      headers: { ...headers, authorization },
    });
    return reply.status;
  };
  // The calls run one after the other, so the refused one can't profit from the link that the
  // second one makes.
  expect([await connect({}), await connect(inBrowser)]).toEqual([403, 200]);
  expect((await launch({ who: "lms-jonas" })).response).toHaveProperty("login_response");
  // The password is the same as before. Setting it is enough to end what the link opened, so the
  // next launch asks for a sign-in again.
  await setPassword(service, DEMO.coteacher, DEMO_PASSWORD);
  expect((await launch({ who: "lms-jonas" })).response).not.toHaveProperty("login_response");
});

test("a student who came with a code for home is known as long as the code opens their account, and again with the next one", async () => {
  const course = { who: "lms-mateo", custom: { prompt_id: demoClassActivityId("weather") } };
  // This launch id and cookie serve both calls of connect below, while the launches in between are
  // new ones.
  const { response, cookie } = await launch(course);
  // The launch id goes along with every request; params may add to it or replace it.
  const post = async (path: string, params: object, token = "") => {
    const body = new URLSearchParams({ lti_launch_id: response.launch_id, ...params });
    const headers = { cookie: valueOf(cookie), authorization: `Bearer ${token}` };
    return (await fetch(`${url}${path}`, { method: "POST", body, headers })).json() as Promise<any>;
  };
  // Signs in with a fresh code for person.hana, and confirms the account only if the answer asks
  // for it, so it works for the first code and for the next.
  const connect = async () => {
    const class_code = newHomeCode(service, "person.hana", DEMO.room12);
    const signedIn = await post("/api/auth/join_class/class_code", { class_code });
    // The page asks whether it is theirs.
    if (signedIn.response.lms_account) {
      await post("/api/lti/connect_account", {}, signedIn.response.user_token);
    }
  };
  await connect();
  const { user_token, person } = (await launch(course)).response.login_response;
  // It opens no more there than it does at home.
  expect(person.is_home_learning_session).toBe(true);
  // This looks at the session that the launch opened, not at a new one, to see whether it ends
  // together with the code.
  const hears = () => isStillOpen(service, user_token);
  expect(hears()).toBe(true);
  const endCodes = () => service.db.remove("home_code", { person_id: "person.hana" });
  endCodes();
  // Removing the codes closes the open session at once, and the launch after it no longer signs
  // anybody in.
  expect(hears()).toBe(false);
  expect((await launch(course)).response).not.toHaveProperty("login_response");
  await connect();
  expect((await launch(course)).response).toHaveProperty("login_response");
  // Mateo is left without an open account here; the last test launches as him too.
  endCodes();
});

test("whose account isn't in the class of the activity signs in anew", async () => {
  const prompt_id = demoClassActivityId("weather");
  // This touches all memberships of Felix, in whatever class, and null puts them all back.
  const leave = (date: number | null) =>
    service.db.run("UPDATE class_member SET leave_date = @date WHERE person_id = 'person.felix'", { date });
  leave(1);
  const { response } = await launch({ who: "lms-felix", custom: { prompt_id } });
  // He is back in his classes before anything is checked, so a failed check doesn't disturb the
  // tests that follow.
  leave(null);
  expect(response).not.toHaveProperty("login_response");
  // The path still carries the activity, so signing in doesn't lose what he came for.
  expect(response.continue_path).toContain(encodeURIComponent(prompt_id));
});

test("a launch serves nobody but the teacher who made it", async () => {
  const { launch_id } = await launchOf();
  expect(await as(DEMO.teacher).get("/api/lti/get_class", { launch_id })).toMatchObject({
    response: { class_id: DEMO.room12, lms_activities_hidden_in_kivora: false },
  });
  // The co-teacher has a valid session and the right id, and gets the same 404 as for a launch
  // that doesn't exist.
  expect(await as(DEMO.coteacher).get("/api/lti/get_class", { launch_id })).toMatchObject({ outcome: 404 });
  // The empty custom makes this a plain visit. Felix made this launch himself, yet the course
  // routes are for teachers.
  const { launch_id: student } = await launchOf({ who: "lms-felix", custom: {} });
  expect(await as("person.felix").get("/api/lti/get_class", { launch_id: student })).toMatchObject({
    outcome: 404,
  });
});

test("an activity is handed back once, for the whole class", async () => {
  const { launch_id } = await launchOf();
  const teacher = as(DEMO.teacher);
  // An hour ahead, in seconds, so that the activity is still "scheduled" when it is looked at.
  const scheduled_publish_date = service.now() + 3600;
  const choice = { launch_id, prompt_id: demoActivityId("kite"), scheduled_publish_date };
  // It sends choice as it is at the time of the call, so the change of date further down reaches
  // the service with the next call.
  const assign = async () => {
    const { response } = await teacher.post("/api/lti/assign_activity", choice);
    expect(response.deep_link_return_url).toBe(`${service.filesOrigin}/outside/lms/return`);
    // Reading with the "kivora" key shows that Kivora signed the answer; the ! lets a message that
    // can't be read fail the test at its first use.
    return readMessage<LinkingClaims>(service, "kivora", response.jwt as string)!;
  };
  const [first, second] = [await assign(), await assign()];
  // Only the links are compared, since the messages around them each have a nonce of their own.
  // Equal links name the same prompt_id, so no second activity was made.
  expect(second[CLAIMS.links]).toEqual(first[CLAIMS.links]);
  // The roles are reversed on the way back: Kivora is now the issuer, under its client id, and the
  // platform is the audience.
  expect(first).toMatchObject({ iss: DEMO_PLATFORM.clientId, aud: DEMO_PLATFORM.issuer });
  const { prompt_id } = first[CLAIMS.links][0]!.custom;
  const { response } = await teacher.get("/api/prompt", { prompt_id });
  expect(response.prompt).toMatchObject({
    class_id: DEMO.room12,
    state: "scheduled",
    is_from_lms_session: true,
    assigned_to_entire_class: true,
  });
  // A date in the past publishes the activity that was scheduled before: the check below reads the
  // same prompt_id.
  choice.scheduled_publish_date = 0;
  await assign();
  expect((await teacher.get("/api/prompt", { prompt_id })).response.prompt.state).toBe("published");
  const lesson = { launch_id, prompt_id: demoActivityId("garden") };
  // The launch is bound to its first choice; another activity through it is a conflict.
  expect(await teacher.post("/api/lti/assign_activity", lesson)).toMatchObject({ outcome: 409 });
});

test("a district may keep such activities out of Kivora's own feeds", async () => {
  // SQLite has no booleans, so the value travels as the text "true" or "false", and json() makes a
  // JSON boolean of it.
  const settings = (value: boolean) =>
    service.db.run(
      "UPDATE district SET settings = json_set(settings, '$.lms_activities_hidden_in_kivora', json(@value))",
      { value: String(value) },
    );
  settings(true);
  const { launch_id } = await launchOf();
  const { response } = await as(DEMO.teacher).post("/api/lti/assign_activity", {
    launch_id,
    prompt_id: demoActivityId("snails"),
  });
  // The setting is off again before the feed is read. That the activity stays hidden shows that
  // this was decided when it was assigned.
  settings(false);
  const message = readMessage<LinkingClaims>(service, "kivora", response.jwt as string)!;
  const { prompt_id } = message[CLAIMS.links][0]!.custom;
  const feed = await as("person.felix").get("/api/prompt/feed", {
    class_id: DEMO.room12,
    prompt_states: "published",
  });
  const ids = feed.response.prompts.objects.map((prompt: { prompt_id: string }) => prompt.prompt_id);
  expect(ids).not.toContain(prompt_id);
  // Hidden isn't closed: whoever has the link from the platform can still open the activity.
  expect(await as("person.felix").get("/api/prompt", { prompt_id })).toMatchObject({ outcome: "OK" });
});

test("a teacher connects a course to a class of theirs", async () => {
  const { launch_id } = await launchOf({ course: numbers });
  const teacher = as(DEMO.teacher);
  // The property is missing altogether, because JSON leaves out what is undefined.
  expect((await teacher.get("/api/lti/get_class", { launch_id })).response).not.toHaveProperty("class_id");
  const { response } = await teacher.get("/api/lti/get_teacher_info", { launch_id });
  expect(response).toMatchObject({ lms_info: { lms_name: "canvas", lms_course_name: numbers.name } });
  const connect = (class_id: string) => teacher.post("/api/lti/update_class", { launch_id, class_id });
  // Room 3 isn't a class of this teacher, so connectClass stops at isTeacherOf before it looks at
  // the course.
  expect(await connect(DEMO.room3)).toMatchObject({ outcome: 403 });
  expect(await connect(DEMO.readingClub)).toMatchObject({ outcome: "OK" });
  const { response: info } = await teacher.get("/api/class/info_v2", { class_id: DEMO.readingClub });
  // Reading Club now has two courses, this one and Books and Stories, yet the platform is named
  // once.
  expect(JSON.stringify(info)).toContain('"connected_lms_names":["canvas"]');
});

test("an administrator connects the platform of their district, and of no other", async () => {
  const administrator = as(DEMO.districtAdmin);
  const district_id = DEMO.district;
  const register = (client_id: string, domain_url = " https://canvas.valley.test/login ") =>
    administrator.post("/api/lti/register_district", { district_id, client_id, domain_url });
  expect(await as(DEMO.teacher).post("/api/lti/create_config", { district_id })).toMatchObject({
    outcome: 403,
  });
  expect(await administrator.post("/api/lti/create_config", { district_id })).toMatchObject({
    outcome: "OK",
  });
  const config = await fetch(`${url}/api/lti/config?district_id=${district_id}`);
  expect(await config.json()).toMatchObject({ custom_fields: { district_id }, public_jwk: { kty: "RSA" } });
  // The other district exists but has never called createConfig, so there is no document for it.
  expect((await fetch(`${url}/api/lti/config?district_id=district.other`)).status).toBe(404);

  // The pair with client id 7 is taken by the other district, at the very origin that register
  // sends.
  service.db.put("lms_registration", {
    issuer: "https://canvas.valley.test",
    client_id: "7",
    district_id: "district.other",
    create_date: 0,
  });
  expect(await register("7")).toMatchObject({ outcome: 409 });
  expect(await register("8", "ftp://canvas.valley.test")).toMatchObject({ outcome: 400 });
  // The blanks are cut off, which makes this client id 8. The issuer is the same as for 7, but the
  // pair is new.
  expect(await register(" 8 ")).toMatchObject({ outcome: "OK" });
  const { response } = await administrator.get("/api/district/info", { district_id });
  // The newest comes first, ahead of the demo platform that was registered when the service
  // started.
  expect(response.lms_issuer_client_ids[0]).toBe("https://canvas.valley.test:::8");
});

test("the roles of a course decide only where they name one", async () => {
  // The platform calls Mateo both a student and a teacher here, so the answer keeps both roles
  // open; with a single role, as for Jonas, there is only that one.
  const both = { [CLAIMS.roles]: [LMS_ROLES.student, LMS_ROLES.teacher] };
  const { response } = await launch({ who: "lms-mateo", changes: both });
  expect(response.ordered_roles).toEqual(["student", "teacher"]);
});
