/*
 * Runs the request policies in a running console against a real service: sessions that end,
 * refusals that come late, requests from a class's device and the end of the console itself. One
 * router, account store and service serve all the tests, so each begins with fresh policies, a
 * signed-in teacher and the same address, and signs out afterwards. The expectations read the
 * address or the service's database, so they hold for the whole path from request to effect.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { DEMO } from "../../../service/people/demo";
import { endSessionsOf } from "../../../service/sessions";
import { startTestConsole } from "../test_console";

const { kivora, address } = await startTestConsole();
/**
 * These are awaited imports because static ones would be evaluated before startTestConsole has set
 * up the page.
 */
const { signOut } = await import("../account/sign_out");
const { closeAccount, openAccount } = await import("../../core/account/open_account");
const { router } = await import("../router/console_router");
const { get, post } = await import("../../core/api/request");
const { OutdatedError } = await import("../../core/api/api_error");
const { beginConsole } = await import("../lifetime");
const { setRequestPolicies } = await import("./request_policies");

const signIn = () =>
  openAccount({ personId: DEMO.teacher, authToken: kivora.as(DEMO.teacher).token, role: "teacher" });

/** Resolves when the caller has heard of the failure, too. */
const fail = () => get("/api/class/students", { class_id: "x" }).catch((error: unknown) => error);

beforeEach(async () => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  vi.spyOn(console, "log").mockImplementation(() => {});
  setRequestPolicies();
  await signIn();
  router.location.setPath("/class/7").setSearch({});
  await Promise.resolve();
});
afterEach(() => signOut());

test("a session that has ended leads to the sign-in once, with a way back", async () => {
  endSessionsOf(kivora.service, DEMO.teacher);
  await Promise.all([fail(), fail()]);
  await fail();
  // The double slash is no slip: "/logout/" is followed by the way back, "/class/7", which has a
  // slash of its own.
  expect(address()).toBe(
    "/logout//class/7?force_login=signin&logout_reason=Your settings have changed and require you to sign back in.",
  );
});

test("who comes back from the sign-in page without a new sign-in is led there again", async () => {
  endSessionsOf(kivora.service, DEMO.teacher);
  router.location.setPath("/login");
  await fail();
  router.location.setPath("/class/7").setSearch({});
  await fail();
  expect(address()).toMatch("/logout//class/7?");
});

test("what still comes for an account that has gone doesn't sign the next one out", async () => {
  endSessionsOf(kivora.service, DEMO.teacher);
  // Not awaited yet, since the request has to start under the account that closes on the next
  // line.
  const late = fail();
  await closeAccount();
  await signIn();
  await late;
  expect(address()).toBe("/class/7");
});

test("on a device of a class, whoever has picked their name there speaks for themselves", async () => {
  await openAccount({
    authToken: kivora.asClass(DEMO.room12).token,
    classId: DEMO.room12,
    personId: "person.chloe",
    role: "student",
  });
  const [item_id] = kivora.service.db.column(
    `SELECT item_id FROM item JOIN item_person USING (item_id)
     WHERE person_id = 'person.chloe' AND is_listed = 1 AND approval_status = 1`,
  );
  // Neither call names the student. The user_id that the policy takes from
  // accountStore.currentStudentId says who is writing.
  const { comment_id } = await post<{ comment_id: string }>("/api/item/add_comment", {
    item_id,
    comment_text: "Mine",
  });
  await post("/api/item/edit_comment", { comment_id, comment_text: "Mine, too" });
  const text = kivora.service.db.column("SELECT text FROM item_comment WHERE comment_id = @comment_id", {
    comment_id,
  });
  expect(text).toEqual(["Mine, too"]);
});

test("after the console's end an answer reaches nobody, but for what its person has sent", async () => {
  const endConsole = beginConsole();
  // Set again after beginConsole, so that the clean-up which drops open questions belongs to the
  // console that ends here.
  setRequestPolicies();
  const late = fail();
  const sent = post("/api/auth/is_token_valid");
  endConsole();
  expect(await late).toBeInstanceOf(OutdatedError);
  // A rejection would fail the test here, whereas fail() turns its own into a value.
  await sent;
});
