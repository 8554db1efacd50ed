/*
 * Drives sign-ins, sign-outs and switches of account and role against one test service, and reads
 * the outcome from the stores, the address and the alerts. Replies can be held back so that a
 * sign-out or a switch overtakes them, and a rejecting `fetch` plays the lost connection. The
 * tests share the stores, so the hooks around them sign out, empty the storage and go back to the
 * start address.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { DEMO } from "../../../service/people/demo";
import { endSessionsOf } from "../../../service/sessions";
import type { SignedInClass, SignedInPerson } from "../../core/records/sign_in";
import { startTestConsole } from "../test_console";

const { kivora, alerts, address, holdReplies } = await startTestConsole();
const { accountSession } = await import("./account_session");
const { isDashboardLoaded, loadDashboard, refreshDashboardInfo } = await import("./dashboard");
const { addSeenFeatureNux, shouldShowFeatureNux } = await import("./seen_hints");
const { completeSignIn, setCurrentStudentId } = await import("./sign_in");
const { leadToSignIn, signOut, SIGNED_OUT } = await import("./sign_out");
const { setCurrentRole, switchAccount, switchRoles } = await import("./switch_account");
const { openAccount } = await import("../../core/account/open_account");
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

const events: string[] = [];
callbacksService.register(SIGNED_OUT, () => events.push("signed out"));

/**
 * Carries just the id and the token. `completeSignIn` stores the absent `seen_feature_nux` as
 * null.
 */
const asPerson = (person_id: string) =>
  ({ person: { person_id }, user_token: kivora.as(person_id).token }) as SignedInPerson;
const asClass = (class_id: string) =>
  ({ class: { class_id }, class_token: kivora.asClass(class_id).token }) as SignedInClass;

/**
 * Resolves when `onDone` runs, which is after the dashboard has come or failed. `completeSignIn`
 * itself resolves earlier, as it doesn't wait for the dashboard.
 */
const signIn = (person: string, role: Parameters<typeof completeSignIn>[1]) =>
  new Promise<void>((done, fail) => void completeSignIn(asPerson(person), role, done).catch(fail));

beforeEach(() => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  // Emptied in place, because the listener above and the test console hold on to these same
  // arrays.
  alerts.length = 0;
  events.length = 0;
});
afterEach(async () => {
  // Comes before the sign-out, which would otherwise still run with a `fetch` that a test has made
  // to fail.
  vi.restoreAllMocks();
  await signOut();
  localStorage.clear();
  router.location.setPath("/").setSearch({});
});

test("a sign-in brings the dashboard of its role, and the sign-out takes it away", async () => {
  await signIn(DEMO.twoSchools, "teacher");
  expect(isDashboardLoaded()).toBe(true);
  expect(accountSession.teachesOrgs).toHaveLength(2);
  expect(flagStore.value("enable-account-switching")).toBe(true);
  await signOut();
  expect(isDashboardLoaded()).toBe(false);
  expect(accountSession.teachesOrgs).toEqual([]);
  expect(accountSession.accountSettingsPermissions).toBeNull();
  expect(events).toEqual(["signed out"]);
});

test("another role has a dashboard of its own, which late replies of the last one don't touch", async () => {
  await signIn(DEMO.teacher, "teacher");
  expect(badgeCountsService.getTotalUnreadForClass(DEMO.room12)).toBeGreaterThan(0);
  const letGo = holdReplies("/api/person/teacher/get_dashboard_info_v3");
  // Asked for as a teacher, yet the promise ends with the parent's dashboard: the role changes
  // while the teacher's reply is held back.
  const told = loadDashboard();
  await setCurrentRole("parent");
  expect(isDashboardLoaded()).toBe(false);
  expect(badgeCountsService.getTotalUnreadForClass(DEMO.room12)).toBe(0);
  letGo();
  expect(await told).toHaveProperty("parent");
  expect(isDashboardLoaded()).toBe(true);
});

test("a reply that comes after the sign-out changes nothing and tells nobody", async () => {
  await signIn(DEMO.teacher, "teacher");
  const letGo = holdReplies("/api/person/teacher/get_dashboard_info_v3");
  const refreshed = refreshDashboardInfo(false);
  await signOut();
  letGo();
  // `completeSignIn` checks for this value, so that `onDone` doesn't run for somebody who has
  // left.
  expect(await refreshed).toBe("gone");
  expect(alerts).toEqual([]);
  expect(accountSession.accountSettingsPermissions).toBeNull();
  expect(flagStore.value("enable-account-switching")).toBeUndefined();
});

test("a page that signs the last person out stays open, whatever was still loading", async () => {
  await signIn(DEMO.teacher, "teacher");
  const letGo = holdReplies("/api/auth/auth_or_class_user_info");
  const loading = loadDashboard();
  // The page is at a sign-in address before the sign-out starts, and the late reply must not move
  // it from there.
  router.location.setPath("/student/login");
  await signOut();
  letGo();
  expect(await loading).toBeNull();
  expect(address()).toBe("/student/login");
});

test("the students of a class follow one another on its device", async () => {
  await new Promise<void>((done) => void completeSignIn(asClass(DEMO.room3), "student", done));
  expect(accountStore.isClassCodeSharedStudent()).toBe(true);
  // A class is signed in and no student is picked yet; that is false here, not null or undefined.
  expect(accountStore.currentStudentId).toBe(false);
  vi.spyOn(globalThis, "fetch").mockRejectedValue(new TypeError("Failed to fetch"));
  const picks: Promise<void>[] = [];
  // The first one by mistake.
  for (const student of ["person.amara", "person.obi"]) {
    // Each pick puts a new request object in the store. Waiting for it makes sure that the first
    // pick has begun before the second replaces it.
    const last = accountStore.loadAuthRequest;
    picks.push(setCurrentStudentId(student));
    await expect.poll(() => accountStore.loadAuthRequest).not.toBe(last);
  }
  vi.mocked(fetch).mockRestore();
  // The page's own alert offers this.
  void accountStore.loadAuthRequest.retry!();
  const outcomes = await Promise.allSettled(picks);
  // Both picks wait until the request is neither loading nor failed, so one retry settles them
  // together. Each then compares its own id with the current student: "person.obi" matches,
  // "person.amara" doesn't and rejects.
  expect(outcomes.map(({ status }) => status)).toEqual(["rejected", "fulfilled"]);
  expect(accountStore.currentStudentId).toBe("person.obi");
  expect(isDashboardLoaded()).toBe(false);
  await loadDashboard();
  expect(accountStore.currentStudentId).toBe("person.obi");
  expect(isDashboardLoaded()).toBe(true);
});

test("a sign-in fails when nobody is signed in afterwards", async () => {
  vi.spyOn(globalThis, "fetch").mockRejectedValue(new TypeError("Failed to fetch"));
  const reply = asPerson(DEMO.teacher);
  const arrived = vi.fn<() => void>();
  // With no reply from the service nobody counts as signed in, so the error is built from an empty
  // object and carries no reason.
  await expect(completeSignIn(reply, "teacher", arrived)).rejects.toMatchObject({ errorDict: {} });
  expect(accountStore).toMatchObject({ status: "LOADING", isAccountSwitchInProgress: false });
  vi.mocked(fetch).mockRestore();
  // The page's own alert offers this.
  await openAccount({ personId: DEMO.teacher, authToken: reply.user_token });
  // The failed sign-in has left a `when` behind that waits for this very token. Opening the
  // account with it fulfils the wait, and `onDone` runs after all.
  await expect.poll(() => arrived).toHaveBeenCalledOnce();

  // The account still opens, but without a current role. `checkSignIn` then signs it out again and
  // rejects with the reason, hence "LOGGED_OUT" rather than "LOADING" below.
  kivora.service.db.run("DELETE FROM person_role WHERE person_id = @id AND role = 'teacher'", {
    id: DEMO.staff,
  });
  await expect(completeSignIn(asPerson(DEMO.staff), "teacher")).rejects.toMatchObject({
    uiMessage: "Sorry, you don't have access to that page.",
  });
  expect(accountStore).toMatchObject({ status: "LOGGED_OUT", isAccountSwitchInProgress: false });
});

test("who can't take up another role stays what they were", async () => {
  await signIn(DEMO.teacher, "teacher");
  const arrived = vi.fn<() => void>();
  vi.spyOn(globalThis, "fetch").mockRejectedValue(new TypeError("Failed to fetch"));
  // Doesn't reject when the role can't be loaded; the caller notices only that `onDone` never ran.
  await switchRoles("parent", arrived);
  expect([accountStore.currentRole, isDashboardLoaded()]).toEqual(["teacher", true]);
  expect(arrived).not.toHaveBeenCalled();
});

test("accounts are switched, and where that fails the page says why", async () => {
  await signIn(DEMO.family, "parent");
  await signIn(DEMO.teacher, "teacher");
  const family = { personId: DEMO.family, email: "family@kivora.test", roles: [], expired: false };
  const arrived = vi.fn<() => void>();

  vi.spyOn(globalThis, "fetch").mockRejectedValue(new TypeError("Failed to fetch"));
  await switchAccount(family, "parent", { onDone: arrived });
  // Reads and empties the list in one step, so the later check sees only the alert of the ended
  // session.
  expect(alerts.splice(0)).toEqual(["Please check your Internet connection and try again."]);
  expect([accountStore.personId, address()]).toEqual([DEMO.teacher, "/"]);
  vi.mocked(fetch).mockRestore();

  const { length } = window.history;
  await switchAccount(family, "parent", { onDone: arrived });
  expect(arrived).toHaveBeenCalledOnce();
  // Back doesn't lead to what the last account was told.
  expect(window.history.length).toBe(length);
  expect([accountStore.personId, accountStore.currentRole]).toEqual([DEMO.family, "parent"]);
  expect(isDashboardLoaded()).toBe(true);

  // The teacher's token is now worthless to the service, so the switch ends at the sign-in page
  // with the mail address and role filled in.
  endSessionsOf(kivora.service, DEMO.teacher);
  await switchAccount({ ...family, personId: DEMO.teacher, email: "t@k.test" }, "teacher");
  expect(alerts).toEqual(["Your settings have changed and require you to sign back in."]);
  expect(address()).toBe("/login?email=t@k.test&role=teacher&addAccount&reLogin");
  await switchAccount({ ...family, expired: true }, "student", { onDone: arrived, continuePath: "/class/7" });
  await expect.poll(address).toContain("/student/login//class/7?email=family@kivora.test");
});

// `withReturnPath` makes "/logout/%2Fclass%2F7" from "/class/7", which reads "/logout//class/7"
// once decoded. With `used_continue_url` set no path is added. The last two rows start at sign-in
// addresses, where `leadToSignIn` returns without moving anybody.
test.each([
  ["/class/7", {}, "/logout//class/7"],
  ["/class/7", { used_continue_url: "1" }, "/logout"],
  ["/login/%2Fclass%2F7", {}, "/login//class/7"],
  ["/logout", {}, "/logout"],
])("from %s %o one is led to %s", async (path, search, target) => {
  router.location.setPath(path).setSearch(search);
  // The address follows the router with a delay. Without this wait the check below could still see
  // the address of the row before.
  await expect.poll(address).toContain(decodeURIComponent(path));
  leadToSignIn("Why");
  await Promise.resolve();
  expect(address().split("?")[0]).toBe(target);
});

test("a hint that was seen doesn't come back", async () => {
  await signIn(DEMO.coteacher, "teacher");
  const posted = vi.spyOn(globalThis, "fetch");
  for (const hint of ["annotateMultipageNux", "FRAMES_ITEM"]) {
    expect(shouldShowFeatureNux(hint)).toBe(true);
    addSeenFeatureNux(hint);
    addSeenFeatureNux(hint);
    expect(shouldShowFeatureNux(hint)).toBe(false);
  }
  // Never recorded under its own name, but it shares "MULTIPAGE" with "annotateMultipageNux".
  expect(shouldShowFeatureNux("addMultipageNux")).toBe(false);
  // Each hint was added twice. The repeat of "MULTIPAGE" stops before the request, while
  // "FRAMES_ITEM", being in `NUX_KEYS`, is posted both times.
  expect(posted.mock.calls.map(([, init]) => /seen_feature=(\w+)/.exec(init!.body as string)![1])).toEqual([
    "MULTIPAGE",
    "FRAMES_ITEM",
    "FRAMES_ITEM",
  ]);
});
