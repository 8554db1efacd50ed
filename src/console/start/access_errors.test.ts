// @vitest-environment jsdom
import { runInAction } from "mobx";
import { beforeEach, expect, test, vi } from "vitest";
import { accountStore } from "../../core/account/account_store";
import { setLtiLaunchId } from "../../core/account/lti_launch";
import { loggingService } from "../../core/logging/logging_service";
import type { AccountStatus } from "../../core/records/account";

const signOut = vi.fn<() => void>();
const goHome = vi.fn<(classId: string) => void>();
const check = vi.fn<() => Response>();
/**
 * Shared by all tests and changed in place by some. `visit` stays 1, so one `AccessErrors` takes
 * repeated calls for the same visit, and a test that wants a clean start makes a new one.
 */
const router = { screen: { visit: 1 }, location: { holdsWork: false }, current: { params: {} } };
/**
 * Read anew at each call of the mock below, so a test can switch it while it runs.
 */
let hasDashboard = true;
vi.mock("../account/dashboard", () => ({ isDashboardLoaded: () => hasDashboard }));
vi.mock("../router/console_router", () => ({ router }));
vi.mock("../navigation/nav_service", () => ({
  navService: { logoutUserWithoutAccess: signOut, goToAccountHomeWithoutAccess: goHome },
}));
const tellFailure = vi.fn<() => Promise<void>>(async () => {});
vi.mock("../../design/dialogs/tell_failure", () => ({ tellFailure }));
// One address has a fixed reply; every other request gets what the running test gave to `check`.
vi.stubGlobal("fetch", async (address: string) =>
  address === "/api/deed/fate" ? Response.json({ status: "OK", response: { fate: "never" } }) : check(),
);
/**
 * Imported only here because vitest moves `vi.mock` to the top, while the factories read constants
 * such as `router` and `signOut`. A static import would run them before those constants are set.
 */
const { AccessErrors } = await import("./access_errors");

beforeEach(() => {
  // Forgets the calls but keeps the implementations, so a test that needs another token reply sets
  // `check` itself.
  vi.clearAllMocks();
  vi.spyOn(loggingService, "info").mockImplementation(() => {});
});

/**
 * Makes a new Response for each call, since a body can be read only once.
 */
const valid = (response: object) => () => Response.json({ status: "OK", response });
const person = valid({ auth_user_id: "person.1" });
const classDevice = valid({ auth_class_id: "class.1" });
const failed = (status: number) => () => new Response("", { status });
/** The check of the token, and what follows it. */
const settle = () => new Promise((done) => setTimeout(done));

// The last column names the ways taken. With status AUTHED_USER and a reply that holds only
// `auth_class_id`, the mismatch signs out and the code then goes on to the dashboard check, hence
// both "out" and "home". A 500 signs out, a 503 moves nobody.
test.each<[string, AccountStatus, string | undefined, () => Response, string[]]>([
  ["nobody is signed in", "LOGGED_OUT", undefined, valid({}), ["out"]],
  ["the token can't be checked", "AUTHED_USER", "x", failed(500), ["out"]],
  ["the service rests", "AUTHED_USER", "x", failed(503), []],
  ["the token no longer holds", "AUTHED_USER", "x", valid({}), ["out"]],
  ["a person may not see this", "AUTHED_USER", "x", person, ["home"]],
  ["a class may not see this", "AUTHED_CLASS", "x", classDevice, ["home"]],
  ["a person has the token of a class", "AUTHED_USER", "x", classDevice, ["out", "home"]],
  ["a student of a class has the token of a person", "AUTHED_CLASS_USER", "x", person, ["out", "home"]],
])("when %s", async (_, status, authToken, token, ways) => {
  runInAction(() => Object.assign(accountStore, { status, authToken }));
  check.mockImplementation(token);
  const errors = new AccessErrors();
  errors.handle();
  // The second call comes before the check has answered and finds the visit already taken, so each
  // way is counted once at most.
  errors.handle();
  await settle();
  expect(signOut).toHaveBeenCalledTimes(ways.includes("out") ? 1 : 0);
  expect(goHome).toHaveBeenCalledTimes(ways.includes("home") ? 1 : 0);
});

test("what is refused concerns the class in which it was, although the page has moved on", async () => {
  runInAction(() => Object.assign(accountStore, { status: "AUTHED_USER", authToken: "x" }));
  check.mockImplementation(person);
  router.current.params = { classId: "class.1" };
  new AccessErrors().handle();
  // `handle` reads the class before it waits for the check, so this later change must not reach
  // `goHome`.
  router.current.params = { classId: "class.2" };
  await settle();
  expect(goHome).toHaveBeenCalledExactlyOnceWith("class.1");
});

test("an account whose own dashboard is refused signs in again: it has no home", async () => {
  runInAction(() => Object.assign(accountStore, { status: "AUTHED_USER", authToken: "x" }));
  check.mockImplementation(person);
  hasDashboard = false;
  new AccessErrors().handle();
  await settle();
  // Put back before the expectations, so that a failing one can't leave it false for later tests.
  hasDashboard = true;
  expect(signOut).toHaveBeenCalledTimes(1);
  expect(goHome).not.toHaveBeenCalled();
});

test("a refusal is only told to somebody who is writing, each time anew", async () => {
  runInAction(() => Object.assign(accountStore, { status: "AUTHED_USER", authToken: "x" }));
  check.mockImplementation(person);
  router.location.holdsWork = true;
  const errors = new AccessErrors();
  // In each round the second call is dropped. Once the message has been told, the visit is
  // forgotten, so round two tells again and the count goes from 1 to 2.
  for (const count of [1, 2]) {
    errors.handle();
    errors.handle();
    await settle();
    expect(tellFailure).toHaveBeenCalledTimes(count);
  }
  // Within a learning platform, too, where the page of the error would take the place of the drawing.
  setLtiLaunchId("launch.1");
  // Here the refusal is told without asking about the token, which makes the third message.
  errors.handle();
  await settle();
  setLtiLaunchId(null);
  expect(tellFailure).toHaveBeenCalledTimes(3);
  router.location.holdsWork = false;
  errors.handle();
  await settle();
  // A single call over the whole test also shows that none of the refusals before had moved the
  // person.
  expect(goHome).toHaveBeenCalledTimes(1);
});
