/*
 * Runs the account store against a test service and checks who is signed in after reloads,
 * switches, sign-outs and lost connections. Each simulated tab loads the modules anew and so has a
 * store of its own, while `localStorage` and the cookies are common to them. The service starts
 * once and keeps its data from test to test; the browser's storage is emptied before each. Lost
 * connections and refusals are played by replacing `fetch`.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { DEMO } from "../../../service/school/demo";
import { endSessionsOf } from "../../../service/sessions";
import { startTestPage } from "../store/test_page";

const kivora = await startTestPage();
const tokenOf = (personId: string) => kivora.as(personId).token;
const classToken = () => kivora.asClass(DEMO.room12).token;

beforeEach(() => {
  // Comes first: it takes back a `fetch` or storage that the last test left replaced, and would
  // also undo the silencing of `console.error` if it ran after it.
  vi.restoreAllMocks();
  vi.spyOn(console, "error").mockImplementation(() => {});
  localStorage.clear();
  sessionStorage.clear();
});

/** What a tab does when it opens; without `isReload` it is a new one. */
async function openTab({ isReload = false } = {}) {
  // `sessionStorage` belongs to one tab and survives its reload, so emptying it makes the tab a
  // new one. `localStorage` stays in both cases.
  if (!isReload) sessionStorage.clear();
  // Without this the imports below would return the store of the previous tab. Tabs opened earlier
  // keep their own modules and can still be used.
  vi.resetModules();
  const { accountStore } = await import("./account_store");
  const stored = await import("./stored_accounts");
  const { callbacksService } = await import("../callbacks/callbacks_service");
  const events: string[] = [];
  // Registered before the store starts, so that events from its start are recorded too.
  for (const event of Object.values((await import("../store/user_data")).EVENTS)) {
    callbacksService.register(event, () => events.push(event.replace("account_store.", "")));
  }
  await accountStore.initializeFromStorage();
  return { accountStore, stored, events };
}

test("an account survives a reload, goes on in new tabs, and ends with the sign-out", async () => {
  const first = await openTab();
  expect(first.accountStore).toMatchObject({ status: "LOGGED_OUT", initializationStatus: "INITIALIZED" });
  await first.accountStore.login({ authToken: tokenOf(DEMO.teacher), personId: DEMO.teacher });
  expect(first.accountStore).toMatchObject({ status: "AUTHED_USER", authRole: "teacher" });
  expect(first.accountStore.classes.map(({ class_id }) => class_id)).toContain(DEMO.room12);
  // `%22` is an encoded quotation mark: the cookie holds the token as a quoted string.
  expect(document.cookie).toContain(`authToken=%22${first.accountStore.authToken}%22`);

  const second = await openTab();
  expect(second.accountStore.authUser?.person_id).toBe(DEMO.teacher);
  await second.accountStore.logout();
  expect(second.events.at(-1)).toBe("clear_user_data");
  expect(document.cookie).not.toContain("authToken");
  expect(await second.stored.getAccounts()).toEqual([]);
  expect((await openTab()).accountStore.status).toBe("LOGGED_OUT");
});

test("a device of the class serves one student after another, each with a clean slate", async () => {
  const { accountStore, stored, events } = await openTab();
  const authToken = classToken();
  await accountStore.login({ authToken, classId: DEMO.room12 });
  expect(accountStore).toMatchObject({ status: "AUTHED_CLASS", authRole: "student", authUser: undefined });
  // The student is picked while the connection is down: `login` doesn't reject, but leaves a
  // `retry` behind.
  const connection = vi.spyOn(globalThis, "fetch").mockRejectedValue(new TypeError("Failed to fetch"));
  await accountStore.login({ authToken, personId: "person.felix", classId: DEMO.room12, replaceClass: true });
  // Still one entry: with `replaceClass` the student's account doesn't come to stand beside that
  // of the class.
  expect(await stored.getAccounts()).toHaveLength(1);
  connection.mockRestore();
  await accountStore.loadAuthRequest.retry!();
  expect(accountStore.status).toBe("AUTHED_CLASS_USER");
  expect(await stored.getAccounts()).toMatchObject([{ authPersonId: "person.felix", className: "Room 12" }]);

  // Empties the very array that the callbacks push into; a new array would stay empty whatever
  // happened.
  events.length = 0;
  await accountStore.login({ authToken, personId: "person.amara", classId: DEMO.room12 });
  expect(accountStore.authUser?.person_id).toBe("person.amara");
  // Exactly one clearing between two students, so that the second sees nothing of the first.
  expect(events).toEqual(["clear_user_data"]);
});

test("accounts are switched, and one that needs a new sign-in says so", async () => {
  const { accountStore, stored, events } = await openTab();
  await accountStore.login({ authToken: tokenOf(DEMO.family), personId: DEMO.family });
  await accountStore.login({ authToken: tokenOf(DEMO.teacher), personId: DEMO.teacher });
  // The last class is kept for each account: the family's has none, and the teacher's is back
  // after the return.
  await accountStore.updateUser({ lastAccessedClassId: DEMO.room12 });
  await accountStore.setActiveAccount({ personId: DEMO.family });
  expect(accountStore).toMatchObject({ authRole: "parent", lastAccessedClassId: undefined });
  await accountStore.setActiveAccount({ personId: DEMO.teacher });
  expect(accountStore.lastAccessedClassId).toBe(DEMO.room12);

  // Neither loading the same account again nor asking for another role of the same person may
  // clear the person's data.
  events.length = 0;
  await accountStore.refresh();
  await accountStore.setActiveAccount({ personId: DEMO.teacher, role: "parent" });
  expect(events).toEqual([]);

  await expect(accountStore.setActiveAccount({ personId: "person.nobody" })).rejects.toThrow(
    "Account not found",
  );
  // The device still has the family's token, but the service no longer accepts it.
  endSessionsOf(kivora.service, DEMO.family);
  await expect(accountStore.setActiveAccount({ personId: DEMO.family })).rejects.toThrow("Sign in required");
  // Unlike after a lost connection, the switch doesn't fall back to the teacher. Both accounts
  // stay in the list, but none counts as the most recent.
  expect(accountStore.status).toBe("LOGGED_OUT");
  expect(await stored.getAccounts()).toHaveLength(2);
  expect(await stored.getMostRecentAccount()).toBeNull();
});

test("among several accounts the one that signs out loses only its token", async () => {
  const { accountStore, stored } = await openTab();
  await accountStore.login({ authToken: tokenOf(DEMO.family), personId: DEMO.family });
  await accountStore.login({ authToken: tokenOf(DEMO.teacher), personId: DEMO.teacher });
  await accountStore.logout();
  const accounts = await stored.getAccounts();
  // The entry stays in the list without its token. In the first test, where it was the only
  // account, the sign-out removed it altogether.
  expect(accounts.map(({ authPersonId, authToken }) => [authPersonId, Boolean(authToken)])).toEqual([
    [DEMO.family, true],
    [DEMO.teacher, false],
  ]);
  await accountStore.login({ authToken: tokenOf(DEMO.teacher), personId: DEMO.teacher });
  // Here the entry goes as well, which leaves one of the two.
  await accountStore.logout({ forceRemoveAccount: true });
  expect(await stored.getAccounts()).toHaveLength(1);
});

test("a new tab goes on as the tab in front, and signed out after a sign-out", async () => {
  const first = await openTab();
  await first.accountStore.login({ authToken: tokenOf(DEMO.teacher), personId: DEMO.teacher });
  const second = await openTab();
  await second.accountStore.login({ authToken: tokenOf(DEMO.family), personId: DEMO.family });
  // The family signed in last, but the teacher's tab was used last, and that decides for a new
  // tab.
  await first.accountStore.noteUse();
  expect((await openTab()).accountStore.authUser?.person_id).toBe(DEMO.teacher);

  await second.accountStore.logout();
  // The first tab still has its teacher, yet its use after the sign-out elsewhere must not make
  // new tabs signed in again.
  await first.accountStore.noteUse();
  expect((await openTab()).accountStore.status).toBe("LOGGED_OUT");
});

test("a reply that comes after the sign-out brings nobody back", async () => {
  const { accountStore, stored } = await openTab();
  const account = { authToken: tokenOf(DEMO.teacher), personId: DEMO.teacher };
  await accountStore.login(account);
  // Not awaited, so that the sign-out overtakes it. It is awaited afterwards, because the checks
  // would prove nothing before the late reply has been dealt with.
  const refresh = accountStore.refresh();
  await accountStore.logout();
  await refresh;
  expect(accountStore.status).toBe("LOGGED_OUT");
  expect(document.cookie).not.toContain("authToken");
  expect(await stored.getAccounts()).toEqual([]);

  await accountStore.login(account);
  // The other way round: a sign-out that is still running must not take away the newer sign-in,
  // nor its token.
  const signOut = accountStore.logout();
  await accountStore.login(account);
  await signOut;
  expect(accountStore.status).toBe("AUTHED_USER");
  expect(await stored.getAccounts()).toMatchObject([{ authToken: account.authToken }]);
});

test("a role chosen while the account is loaded again stays", async () => {
  const personId = DEMO.twoSchools;
  // Gives the person a second role directly in the service's data, before the sign-in loads their
  // roles.
  kivora.service.db.put("person_role", { person_id: personId, role: "org_admin", scope_id: DEMO.school });
  const { accountStore, stored } = await openTab();
  await accountStore.login({ authToken: tokenOf(personId), personId, role: "teacher" });
  const refresh = accountStore.refresh();
  // Chosen while the refresh, begun as a teacher, is under way. Its reply must not bring the old
  // role back, neither in the store nor on the device.
  await accountStore.updateUser({ role: "org_admin" });
  await refresh;
  expect(accountStore.authRole).toBe("org_admin");
  expect(await stored.getAccounts()).toMatchObject([{ currentRole: "org_admin" }]);
});

test("without a connection the account waits for a retry, and a switch returns to where it was", async () => {
  const { accountStore } = await openTab();
  await accountStore.login({ authToken: tokenOf(DEMO.family), personId: DEMO.family });
  await accountStore.login({ authToken: tokenOf(DEMO.teacher), personId: DEMO.teacher });
  const connection = vi.spyOn(globalThis, "fetch").mockRejectedValue(new TypeError("Failed to fetch"));
  // A failed switch rejects and leaves the teacher signed in, whereas the failed `login` below
  // doesn't reject and stays in "LOADING".
  await expect(accountStore.setActiveAccount({ personId: DEMO.family })).rejects.toThrow("Failed to fetch");
  expect(accountStore).toMatchObject({ status: "AUTHED_USER", authUser: { person_id: DEMO.teacher } });
  await accountStore.login({ authToken: tokenOf(DEMO.coteacher), personId: DEMO.coteacher });
  expect(accountStore.status).toBe("LOADING");

  const reloaded = await openTab({ isReload: true });
  // Initialized only means that the start is over: the account itself still waits for a retry.
  expect(reloaded.accountStore).toMatchObject({ status: "LOADING", initializationStatus: "INITIALIZED" });
  connection.mockRestore();
  await reloaded.accountStore.loadAuthRequest.retry!();
  // The reloaded tab returns to the teacher, since the co-teacher's account was never loaded.
  expect(reloaded.accountStore.authUser?.person_id).toBe(DEMO.teacher);
  // The tab from before the reload still waits for the co-teacher; giving up takes it back to the
  // account it had.
  await accountStore.giveUpLoading();
  expect(accountStore.authUser?.person_id).toBe(DEMO.teacher);
});

test("an account that the service refuses lets somebody else sign in", async () => {
  await (await openTab()).accountStore.login({ authToken: tokenOf(DEMO.teacher), personId: DEMO.teacher });
  // The refusal is in the body: `Response.json` sends it with HTTP status 200.
  const refusal = {
    status: "ERROR",
    error_dict: { error_code: 705, error_title: "This account is locked." },
  };
  // Makes a new response for each call, because the body of a response can be read only once.
  vi.spyOn(globalThis, "fetch").mockImplementation(async () => Response.json(refusal));
  const { accountStore, stored } = await openTab({ isReload: true });
  expect(accountStore).toMatchObject({ status: "LOADING", loadAuthRequest: { error: { code: 705 } } });
  await accountStore.giveUpLoading();
  // After the reload there is no earlier account to return to, so giving up ends signed out. The
  // refused account stays in the list.
  expect(accountStore.status).toBe("LOGGED_OUT");
  expect(await stored.getAccounts()).toMatchObject([{ authPersonId: DEMO.teacher }]);
});

test("the account switcher lists the accounts as the service knows them", async () => {
  const { accountStore } = await openTab();
  await accountStore.login({ authToken: tokenOf(DEMO.teacher), personId: DEMO.teacher });
  await accountStore.login({ authToken: tokenOf(DEMO.family), personId: DEMO.family });
  await accountStore.login({ authToken: classToken(), classId: DEMO.room12 });
  endSessionsOf(kivora.service, DEMO.family);
  // Imported after `openTab`, so that it works with the same store as the tab.
  const { loadAccountList } = await import("./use_accounts");
  const names = [];
  for await (const { accounts } of loadAccountList(true)) {
    names.push(accounts.map(({ displayName, className, expired }) => [displayName ?? className, expired]));
  }
  // The list comes twice: first with nobody expired, then with the service's answer, in which the
  // family's ended session shows. The class has no `displayName` and appears under its
  // `className`.
  expect(names).toEqual([
    [
      ["Priya Raghunathan", false],
      ["Rosa Marchetti", false],
      ["Room 12", false],
    ],
    [
      ["Priya Raghunathan", false],
      ["Rosa Marchetti", true],
      ["Room 12", false],
    ],
  ]);
});

test("people sign in, work and sign out where the device's storage fails", async () => {
  const { accountStore, events } = await openTab();
  for (const name of ["setItem", "removeItem"] as const) {
    // Replaced on the prototype, where the storage object finds its methods. Reading still works;
    // only writing and removing throw.
    vi.spyOn(Object.getPrototypeOf(localStorage) as Storage, name).mockImplementation(() => {
      throw new Error("The storage is full.");
    });
  }
  await accountStore.login({ authToken: tokenOf(DEMO.teacher), personId: DEMO.teacher });
  await accountStore.updateUser({ lastAccessedClassId: DEMO.room12 });
  expect(accountStore).toMatchObject({ status: "AUTHED_USER", lastAccessedClassId: DEMO.room12 });
  // The cookie isn't part of this storage, so it is still written, and removed at the sign-out.
  expect(document.cookie).toContain("authToken");

  events.length = 0;
  await accountStore.logout();
  vi.restoreAllMocks();
  expect(document.cookie).not.toContain("authToken");
  expect(events).toEqual(["clear_user_data"]);
});
