/*
 * Runs the account service in a test console with demo data, through sign-ins, changes of role and
 * account, sign-outs and hints. All tests share one service, one set of stores and one database.
 * The hooks sign out and clear the alerts, events, local storage and address, but they don't undo
 * changes to the database, so later tests see those. Races are staged by holding replies back
 * until something else has happened, and lost connections by a `fetch` that rejects.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { DEMO } from "../../../service/school/demo";
import { endSessionsOf } from "../../../service/sessions";
import type { SignedInClass, SignedInPerson } from "../../core/records/sign_in";
import { startTestConsole } from "../test_console";

const { kivora, alerts, address, holdReplies } = await startTestConsole();
/**
 * Imported only now because static imports are evaluated before any other line, and these modules
 * are to load after the test console has started.
 */
const { accountService } = await import("./account_service");
const { badgeCountsService } = await import("../navigation/badge_counts_service");
const { flagStore } = await import("../../core/flags/flag_store");
const { router } = await import("../router/console_router");
const { accountStore } = await import("../../core/account/account_store");
const { callbacksService } = await import("../../core/callbacks/callbacks_service");

// A teacher whose own child is in the class, too.
kivora.service.db.put("family", {
  parent_id: DEMO.teacher,
  child_id: "person.felix",
  approved: true,
  create_date: 0,
});

/**
 * Gathers the names of the service's events in the order they are sent, without their prefix.
 */
const events: string[] = [];
for (const event of Object.values(accountService.EVENTS)) {
  callbacksService.register(event, () => events.push(event.replace("accountService.", "")));
}

/**
 * Holds only the id and the token; the cast stands for the rest of a real reply.
 */
const asPerson = (person_id: string) =>
  ({ person: { person_id }, user_token: kivora.as(person_id).token }) as SignedInPerson;
const asClass = (class_id: string) =>
  ({ class: { class_id }, class_token: kivora.asClass(class_id).token }) as SignedInClass;

/**
 * Resolves when `login` calls its arrival callback, not when its own promise settles. That promise
 * is used only to pass on a failure.
 */
const signIn = (person: string, role: Parameters<typeof accountService.login>[1]) =>
  new Promise<void>((done, fail) => void accountService.login(asPerson(person), role, done).catch(fail));

beforeEach(() => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  alerts.length = 0;
  // Emptied in place, since the callbacks registered above keep pushing to this very array.
  events.length = 0;
});
afterEach(async () => {
  // Comes first so that the sign-out has the real `fetch` again, even when a test stopped halfway.
  vi.restoreAllMocks();
  await accountService.logout();
  localStorage.clear();
  router.location.setPath("/").setSearch({});
});

test("a sign-in brings the dashboard of its role, and the sign-out takes it away", async () => {
  await signIn(DEMO.twoSchools, "teacher");
  expect(accountService.dashboardInfoLoaded).toBe(true);
  expect(accountService.getTeachesOrgs()).toHaveLength(2);
  expect(flagStore.value("enable-account-switching")).toBe(true);
  expect(events).toContain("currentRoleChanged");
  await accountService.logout();
  expect(accountService.dashboardInfoLoaded).toBe(false);
  expect(accountService.getTeachesOrgs()).toEqual([]);
  expect(accountService.permissions).toBeNull();
  expect(events.at(-1)).toBe("loggedOut");
});

test("another role has a dashboard of its own, which late replies of the last one don't touch", async () => {
  await signIn(DEMO.teacher, "teacher");
  expect(badgeCountsService.getTotalUnreadForClass(DEMO.room12)).toBeGreaterThan(0);
  const letGo = holdReplies("/api/person/teacher/get_dashboard_info_v3");
  const told = accountService.loadDashboard();
  await accountService.setCurrentRole("parent");
  expect(accountService.dashboardInfoLoaded).toBe(false);
  expect(badgeCountsService.getTotalUnreadForClass(DEMO.room12)).toBe(0);
  letGo();
  // The call began while the teacher's role was current and still ends with the parent's
  // dashboard: `loadDashboard` starts over when the owner has changed during its request.
  expect(await told).toHaveProperty("parent");
  expect(accountService.dashboardInfoLoaded).toBe(true);
});

test("a reply that comes after the sign-out changes nothing and tells nobody", async () => {
  await signIn(DEMO.teacher, "teacher");
  const letGo = holdReplies("/api/person/teacher/get_dashboard_info_v3");
  // False skips the refresh of the account's record, so the dashboard's reply is the one held
  // back. After the sign-out the owner differs and nobody is signed in, which makes the result
  // null, told as "gone".
  const refreshed = accountService.refreshDashboardInfo(false);
  await accountService.logout();
  letGo();
  expect(await refreshed).toBe("gone");
  expect(alerts).toEqual([]);
  expect(accountService.permissions).toBeNull();
  expect(flagStore.value("enable-account-switching")).toBeUndefined();
});

test("a page that signs the last person out stays open, whatever was still loading", async () => {
  await signIn(DEMO.teacher, "teacher");
  const letGo = holdReplies("/api/auth/auth_or_class_user_info");
  const loading = accountService.loadDashboard();
  // The place changes after `loadDashboard` has taken note of it. Finding no role, it then leaves
  // the new page alone instead of leading the person away.
  router.location.setPath("/student/login");
  await accountService.logout();
  letGo();
  expect(await loading).toBeNull();
  expect(address()).toBe("/student/login");
});

test("the students of a class follow one another on its device", async () => {
  await new Promise<void>((done) => void accountService.login(asClass(DEMO.room3), "student", done));
  expect(accountService.isClassCodeSharedStudent()).toBe(true);
  expect(accountService.currentStudentId).toBe(false);
  vi.spyOn(globalThis, "fetch").mockRejectedValue(new TypeError("Failed to fetch"));
  const picks: Promise<void>[] = [];
  // The first one by mistake.
  for (const student of ["person.amara", "person.obi"]) {
    // A pick starts a new request. Waiting until the store holds another one makes sure that the
    // first pick is under way before the second overtakes it.
    const last = accountStore.loadAuthRequest;
    picks.push(accountService.setCurrentStudentId(student));
    await vi.waitFor(() => expect(accountStore.loadAuthRequest).not.toBe(last));
  }
  vi.mocked(fetch).mockRestore();
  // The page's own alert offers this.
  void accountStore.loadAuthRequest.retry!();
  const outcomes = await Promise.allSettled(picks);
  // The retry serves the latest pick only, and the overtaken one rejects. That is why the outcomes
  // are gathered with `allSettled`; `Promise.all` would throw.
  expect(outcomes.map(({ status }) => status)).toEqual(["rejected", "fulfilled"]);
  expect(accountService.currentStudentId).toBe("person.obi");
  // Picking a name changes the owner that a dashboard belongs to, so none counts as loaded until
  // the next call.
  expect(accountService.dashboardInfoLoaded).toBe(false);
  await accountService.loadDashboard();
  expect(accountService.currentStudentId).toBe("person.obi");
  expect(accountService.dashboardInfoLoaded).toBe(true);
});

test("a sign-in fails when nobody is signed in afterwards", async () => {
  vi.spyOn(globalThis, "fetch").mockRejectedValue(new TypeError("Failed to fetch"));
  const reply = asPerson(DEMO.teacher);
  const arrived = vi.fn<() => void>();
  await expect(accountService.login(reply, "teacher", arrived)).rejects.toMatchObject({ errorDict: {} });
  // Without a connection it stays open who is signed in, hence `LOADING` and not `LOGGED_OUT`. The
  // mark of a switch in progress must be gone all the same.
  expect(accountStore).toMatchObject({ status: "LOADING", isAccountSwitchInProgress: false });
  vi.mocked(fetch).mockRestore();
  // The page's own alert offers this.
  await accountStore.login({ personId: DEMO.teacher, authToken: reply.user_token });
  // The callback outlives the rejected sign-in: it runs, once, when the store gets the person in
  // after all.
  await vi.waitFor(() => expect(arrived).toHaveBeenCalledOnce());

  // Here the service can be reached, but the person lacks the role they ask for. That ends in a
  // sign-out with a message, unlike the lost connection above.
  kivora.service.db.run("DELETE FROM person_role WHERE person_id = @id AND role = 'teacher'", {
    id: DEMO.staff,
  });
  await expect(accountService.login(asPerson(DEMO.staff), "teacher")).rejects.toMatchObject({
    uiMessage: "Sorry, you don't have access to that page.",
  });
  expect(accountStore).toMatchObject({ status: "LOGGED_OUT", isAccountSwitchInProgress: false });
});

test("who can't take up another role stays what they were", async () => {
  await signIn(DEMO.teacher, "teacher");
  const arrived = vi.fn<() => void>();
  vi.spyOn(globalThis, "fetch").mockRejectedValue(new TypeError("Failed to fetch"));
  // Resolves although the requests fail, so the outcome shows only in the role, the dashboard and
  // the callback that wasn't called.
  await accountService.switchRoles("parent", arrived);
  expect([accountService.currentRole, accountService.dashboardInfoLoaded]).toEqual(["teacher", true]);
  expect(arrived).not.toHaveBeenCalled();
});

test("accounts are switched, and where that fails the page says why", async () => {
  await signIn(DEMO.family, "parent");
  await signIn(DEMO.teacher, "teacher");
  const family = { personId: DEMO.family, email: "family@kivora.test", roles: [], expired: false };
  const arrived = vi.fn<() => void>();

  vi.spyOn(globalThis, "fetch").mockRejectedValue(new TypeError("Failed to fetch"));
  await accountService.switchAccount(family, "parent", arrived);
  // `splice(0)` also empties the list, so the check further down sees only the alert of its own
  // step.
  expect(alerts.splice(0)).toEqual(["Please check your Internet connection and try again."]);
  expect([accountService.personId, address()]).toEqual([DEMO.teacher, "/"]);
  vi.mocked(fetch).mockRestore();

  await accountService.switchAccount(family, "parent", arrived);
  expect(arrived).toHaveBeenCalledOnce();
  expect([accountService.personId, accountService.currentRole]).toEqual([DEMO.family, "parent"]);
  expect(accountService.dashboardInfoLoaded).toBe(true);

  // The console still has this person's token, but the service no longer knows the session. The
  // switch then leads to the login page with the email and role filled into the address.
  endSessionsOf(kivora.service, DEMO.teacher);
  await accountService.switchAccount({ ...family, personId: DEMO.teacher, email: "t@k.test" }, "teacher");
  expect(alerts).toEqual(["Your settings have changed and require you to sign back in."]);
  expect(address()).toBe("/login?email=t@k.test&role=teacher&addAccount&reLogin");
  // An account already marked as expired goes to the login page, too. For a student that is a page
  // of its own, with the path to continue to put after it, hence the double slash.
  await accountService.switchAccount({ ...family, expired: true }, "student", arrived, "/class/7");
  await vi.waitFor(() => expect(address()).toContain("/student/login//class/7?email=family@kivora.test"));
});

// The page one was on is put behind the target, unless `used_continue_url` is set or it is the
// logout page itself. A login page passes on the path it already carried: "/login/%2Fclass%2F7"
// gives "/login//class/7".
test.each([
  ["/class/7", {}, "/logout//class/7"],
  ["/class/7", { used_continue_url: "1" }, "/logout"],
  ["/login/%2Fclass%2F7", {}, "/login//class/7"],
  ["/logout", {}, "/logout"],
])("from %s %o one is led to %s", async (path, search, target) => {
  router.location.setPath(path).setSearch(search);
  await vi.waitFor(() => expect(address()).toContain(decodeURIComponent(path)));
  accountService.logOutAndTakeToLoginPageWithMessage("Why");
  await Promise.resolve();
  // Only the path is compared; the query is cut off.
  expect(address().split("?")[0]).toBe(target);
});

test("a hint that was seen doesn't come back", async () => {
  await signIn(DEMO.coteacher, "teacher");
  const posted = vi.spyOn(globalThis, "fetch");
  for (const hint of ["annotateMultipageNux", "FRAMES_ITEM"]) {
    expect(accountService.shouldShowFeatureNux(hint)).toBe(true);
    accountService.addSeenFeatureNux(hint);
    accountService.addSeenFeatureNux(hint);
    expect(accountService.shouldShowFeatureNux(hint)).toBe(false);
  }
  // This hint was never marked itself, but it shares the key "MULTIPAGE" with
  // `annotateMultipageNux`.
  expect(accountService.shouldShowFeatureNux("addMultipageNux")).toBe(false);
  // Four calls make three requests. The second "MULTIPAGE" finds itself among the hidden hints and
  // stops, while a hint listed in `NUX_KEYS` is posted each time.
  expect(posted.mock.calls.map(([, init]) => /seen_feature=(\w+)/.exec(init!.body as string)![1])).toEqual([
    "MULTIPAGE",
    "FRAMES_ITEM",
    "FRAMES_ITEM",
  ]);
});
