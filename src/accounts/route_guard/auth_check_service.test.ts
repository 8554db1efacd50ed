/*
 * Puts one RouteGuardService through a test console: people sign in, the address is set by hand,
 * the guard is asked, and the tests compare how its promise settles with where the router stands
 * afterwards. Account, role, dashboard, address and alerts are state of the whole module, shared
 * by the tests. So every test ends signed out with an emptied local storage, and what a test
 * changes at the service beyond that it must set back itself. Rows put into the service's database
 * stay unknown to the page until it loads the account again.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { setFeatureFlag } from "../../../service/core/feature_flags";
import { DEMO } from "../../../service/people/demo";
import { startTestConsole } from "../../console/test_console";
import { loadi18nNamespaces } from "../../strings";

const { kivora, alerts, address, holdReplies } = await startTestConsole([
  "/",
  "/class/:classId",
  "/family/feed",
  "/activities/class/:classId/display/:filter",
  "/student/feed/:classId",
  "/empty_user",
  "/login/:continueUrl?",
  "/logout/:continueUrl?",
  "/switch_account/:continueUrl?",
]);
/**
 * These modules are imported here and not at the top, since static imports would be evaluated
 * before the test console has started.
 */
const { isDashboardLoaded, loadDashboard } = await import("../../console/account/dashboard");
const { leadToSignIn, signOut } = await import("../../console/account/sign_out");
const { openAccount } = await import("../../core/account/open_account");
const { navService } = await import("../../console/navigation/nav_service");
const { router } = await import("../../console/router/console_router");
const { accountStore } = await import("../../core/account/account_store");
const { RouteGuardService } = await import("./auth_check_service");
await loadi18nNamespaces();
const guard = new RouteGuardService();

/**
 * Resolves even when the account can't be fetched, and leaves the dashboard unloaded, so that the
 * guard has to fetch it.
 */
const signIn = (personId: string) => openAccount({ personId, authToken: kivora.as(personId).token });

/** Opens the address, and answers what the guard of such a route says. */
async function open(path: string, ...access: Parameters<typeof guard.checkAuth>): Promise<unknown> {
  // The address has to stand before the guard is called, which notes the place and the path at its
  // start. The empty search drops what an earlier redirect left there, such as force_login.
  router.location.setPath(path).setSearch({});
  await Promise.resolve();
  // A refusal and a lost line both reject, so the message is handed back to tell "Access Denied"
  // from "Failed to fetch".
  return guard.checkAuth(...access).then(
    () => "open",
    (error: unknown) => (error instanceof Error ? error.message : error),
  );
}

/** Answers whether they may stay, or else where they are then. */
async function openClass(id: string, search = {}): Promise<true | string> {
  router.location.setPath(`/class/${id}`).setSearch(search);
  await Promise.resolve();
  // Any rejection counts as false here, also that of a failed request; the address then shows
  // whether the guard has led them anywhere.
  const isIn = await guard.checkClass(id).then(
    () => true as const,
    () => false as const,
  );
  return isIn || address();
}

beforeEach(() => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  // Emptied in place, because the test console goes on filling this same array.
  alerts.length = 0;
});
afterEach(async () => {
  // Fetch has to work again before signing out, as some tests leave it failing. The storage is
  // cleared last, so that nothing written while signing out stays for the next test.
  vi.restoreAllMocks();
  await signOut();
  localStorage.clear();
});

/**
 * The satisfies clause has the list typed as a tuple, which spreading it into open needs.
 */
const INSTRUCTORS = [true, ["teacher", "org_admin"]] satisfies Parameters<typeof guard.checkAuth>;

test("a visitor signs in first, and comes back", async () => {
  expect(await open("/class/7", ...INSTRUCTORS)).toBe("Access Denied");
  // The return path keeps its own slash, so "/login/" and "/class/7" give two in a row.
  expect(address()).toBe("/login//class/7");
  expect(await open("/login/%2Fclass%2F7", false)).toBe("open");
});

test("somebody goes on in the role that a route needs, with its dashboard", async () => {
  const row = { parent_id: DEMO.teacher, child_id: "person.felix", approved: true, create_date: 0 };
  // Put in before the sign-in, so that the account comes with both roles, teacher and parent.
  kivora.service.db.put("family", row);
  await signIn(DEMO.teacher);
  // The route takes parents alone, so pickRole finds "parent" among the roles. The guard sets it
  // and goes round its loop again, which loads the dashboard of the new role before letting them
  // in.
  expect(await open("/family/feed", true, ["parent"])).toBe("open");
  expect([accountStore.currentRole, isDashboardLoaded()]).toEqual(["parent", true]);
  expect(await open("/class/7", ...INSTRUCTORS)).toBe("open");
  expect([accountStore.currentRole, isDashboardLoaded()]).toEqual(["teacher", true]);
});

test("who may not come in goes home, or chooses among the accounts of the device", async () => {
  await signIn(DEMO.family);
  expect(await open("/class/7", ...INSTRUCTORS)).toBe("Access Denied");
  expect(address()).toBe("/family/feed");
  // Nobody has signed out in between, so the device now keeps two accounts, and the guard offers
  // the choice instead of the home.
  await signIn(DEMO.family2);
  expect(await open("/class/7", ...INSTRUCTORS)).toBe("Access Denied");
  expect(address()).toMatch(/^\/switch_account\/\/class\/7\?force_login=signin&logout_reason=You don't have/);

  setFeatureFlag(kivora.service, "enable-account-switching", false);
  // The guard doesn't fetch a dashboard that is already loaded, so it is loaded anew here after
  // the flag has changed.
  await loadDashboard();
  expect(await open("/class/7", ...INSTRUCTORS)).toBe("Access Denied");
  // Without switching, the guard doesn't look at the number of accounts: the two lead to the
  // sign-out all the same.
  expect(address()).toBe("/logout//class/7");
  // The service is shared with the later tests, and afterEach doesn't reset flags.
  setFeatureFlag(kivora.service, "enable-account-switching", true);
});

test("a mail's link tells who else is signed in why they are led home, and is an address like others once it is open", async () => {
  // Answers the final address and the number of alerts of this call alone, as splice empties the
  // list. A rejection is expected even for those who may come in: once nc_email is taken out of
  // the address, the guard gives up this opening.
  const openFor = async (nc_email?: string) => {
    router.location.setPath("/family/feed").setSearch({ nc_email });
    await Promise.resolve();
    await guard.checkAuth(true, ["parent"]).catch(() => {});
    await Promise.resolve();
    return [address(), alerts.splice(0).length];
  };
  const home = `/activities/class/${DEMO.readingClub}/display/pending`;
  await signIn(DEMO.student);
  // The student isn't the one mailed, so one warning comes before the home; without nc_email,
  // below, they are led there silently.
  expect(await openFor("family@kivora.test")).toEqual([home, 1]);
  expect(await openFor()).toEqual([home, 0]);
  await signOut();
  await signIn(DEMO.family);
  expect(await openFor("family@kivora.test")).toEqual(["/family/feed", 0]);

  // Another mother may come in, but not to the child whom the mail is about.
  await openFor("family2@kivora.test");
  // The call before has let this mother in, but kept the path in navService.mailedToAnother, since
  // the mail's address wasn't hers. That is what the alert goes back to.
  await navService.goToAccountHomeWithoutAccess();
  expect(JSON.stringify(alerts.splice(0))).toContain("select a different account");
});

test("people go home from a class that isn't theirs any more, but not from one that they have just joined", async () => {
  const { db } = kivora.service;
  const join = (class_id: string) =>
    db.put("class_member", { class_id, person_id: DEMO.student, role: "student", join_date: 0 });
  join(DEMO.archived);
  await signIn(DEMO.student);
  await loadDashboard();
  const home = `/activities/class/${DEMO.readingClub}/display/pending`;
  // The two checks run one after the other. Membership of an archived class doesn't make it a
  // student's own, so the second leads home.
  expect([await openClass(DEMO.readingClub), await openClass(DEMO.archived)]).toEqual([true, home]);
  const line = vi.spyOn(globalThis, "fetch").mockRejectedValue(new TypeError("Failed to fetch"));
  // Not awaited yet: checkClass waits until the account request has neither an error nor a load
  // under way, so it can't settle before the retry below.
  const asked = openClass(DEMO.room3);
  await expect.poll(() => accountStore.loadAuthRequest.error).toBeDefined();
  line.mockRestore();
  await accountStore.loadAuthRequest.retry!();
  expect(await asked).toBe(home);
  // Only the service knows of this membership; the guard finds it by reloading the account before
  // it judges.
  join(DEMO.room3);
  expect(await openClass(DEMO.room3)).toBe(true);

  const { token: authToken } = kivora.asClass(DEMO.room3);
  // A class's own session counts as at home in the class it was opened for, here room3, and is
  // sent back there from room12.
  await openAccount({ classId: DEMO.room3, authToken, role: "student" });
  expect([await openClass(DEMO.room3), await openClass(DEMO.room12)]).toEqual([
    true,
    `/student/feed/${DEMO.room3}`,
  ]);
  // A parent may have signed in after their child.
  await signIn(DEMO.family);
  expect(await openClass(DEMO.room12)).toBe("/family/feed");
  // A colleague may have used the device before. What became of their own last class its page says.
  await signIn(DEMO.coteacher);
  // With used_continue_url the address counts as left over from the last sign-in, so she goes
  // home. Without it, on the next line, it counts as a link she followed, and an instructor stays
  // to read why the class is closed to her.
  expect(await openClass(DEMO.readingClub, { used_continue_url: "1" })).toBe(`/class/${DEMO.room12}`);
  expect(await openClass(DEMO.readingClub)).toBe(true);
  await signIn(DEMO.teacher);
  expect(await openClass(DEMO.archived)).toBe(true);
  // Those of an administrator aren't known here.
  for (const admin of [DEMO.schoolAdmin, DEMO.districtAdmin, DEMO.staff]) {
    await signIn(admin);
    // The search part shuts the way by which instructors stay on a followed link, so true here
    // means that the class passed as their own.
    expect(await openClass(DEMO.room12, { used_continue_url: "1" })).toBe(true);
  }
});

test("teachers come into a class that they have just been given, also if they were last here as a parent", async () => {
  const { db } = kivora.service;
  const [class_id, person_id] = [DEMO.readingClub, DEMO.coteacher];
  await signIn(person_id);
  db.put("class_member", { class_id, person_id, role: "teacher", join_date: 0 });
  expect(await openClass(class_id)).toBe(true);
  // Staying proves little, as an instructor on a link may stay in a strange class, too. The store
  // shows that the reload has really brought the new class.
  expect([accountStore.canAccessToClass(class_id), isDashboardLoaded()]).toEqual([true, true]);

  db.put("family", { parent_id: person_id, child_id: "person.lotte", approved: true, create_date: 0 });
  await openAccount({ personId: person_id, authToken: kivora.as(person_id).token, role: "parent" });
  // Their child's sign-in may have ended there.
  expect(await openClass(class_id, { used_continue_url: "1" })).toBe("/family/feed");
  // For a parent, a class they teach counts as their own on a followed link; checkClass then asks
  // checkAuth for the teacher role, which switches them.
  expect(await openClass(class_id)).toBe(true);
  expect([accountStore.currentRole, isDashboardLoaded()]).toEqual(["teacher", true]);
});

test("a late refusal doesn't move anybody who has gone on, nor changes their role", async () => {
  await signIn(DEMO.family);
  // Holds the dashboard back, so that the first check is still waiting when the second address is
  // opened.
  const letGo = holdReplies("/api/person/parent/dashboard_v3");
  const late = open("/class/7", ...INSTRUCTORS);
  await expect.poll(address).toBe("/class/7");
  const next = open("/family/feed", true, ["parent"]);
  letGo();
  // The late check finds that its place has been left and rejects without leading anywhere.
  expect(await Promise.all([late, next])).toEqual(["Access Denied", "open"]);
  expect(address()).toBe("/family/feed");
});

test("a service that doesn't answer neither allows nor refuses", async () => {
  await signIn(DEMO.teacher);
  vi.spyOn(globalThis, "fetch").mockRejectedValue(new TypeError("Failed to fetch"));
  // A failure without an error_code is thrown on as it came, so neither an alert nor a redirect
  // follows.
  expect(await open("/class/7", ...INSTRUCTORS)).toBe("Failed to fetch");
  expect([address(), alerts]).toEqual(["/class/7", []]);
});

test("nobody is a guest because their account didn't come, not even where guests may go", async () => {
  const line = vi.spyOn(globalThis, "fetch").mockRejectedValue(new TypeError("Failed to fetch"));
  await signIn(DEMO.teacher);
  // The sign-in state is read in the moment the guard lets them in, not after the retry, when it
  // would be true anyway.
  const entered = open("/", false).then((answer) => [answer, accountStore.isLoggedIn()]);
  line.mockRestore();
  await accountStore.loadAuthRequest.retry!();
  expect(await entered).toEqual(["open", true]);
});

test("without its dashboard an account signs in again, once", async () => {
  await signIn(DEMO.teacher);
  const error_dict = { error_code: 5, error_message: "This account is closed." };
  // Replaces a single reply, the guard's request for the dashboard; later requests reach the test
  // service again.
  vi.spyOn(globalThis, "fetch").mockResolvedValueOnce(Response.json({ status: "ERROR", error_dict }));
  expect(await open("/class/7", ...INSTRUCTORS)).toBe("Access Denied");
  expect(alerts).toEqual(["This account is closed."]);
  // The home needs the dashboard as well and would be refused in turn, so the guard leads to the
  // sign-in.
  expect(address()).toMatch(/^\/logout\/\/class\/7\?force_login=signin/);
});

test("a session that ends while the guard asks isn't refused on top", async () => {
  await signIn(DEMO.teacher);
  vi.spyOn(navService, "logoutUserWithoutAccess");
  const letGo = holdReplies("/api/person/teacher/get_dashboard_info_v3");
  const check = open("/class/7", ...INSTRUCTORS);
  await expect.poll(address).toBe("/class/7");
  // Moves the address while the guard still waits for the dashboard. Had it refused on top, its
  // own warning would stand in place of "Over".
  leadToSignIn("Over");
  letGo();
  expect(await check).toBe("Access Denied");
  expect(address()).toBe("/logout//class/7?force_login=signin&logout_reason=Over");
});
