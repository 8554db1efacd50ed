/*
 * Plays the life of a sign-in through: coming, reloading, switching, running late, failing and
 * signing out, each against a test service that answers the page's own requests. A tab is a fresh
 * set of modules, so several can live side by side in one test, each with its own account store
 * and load counters, while the stored accounts and the cookie are common to them. A test usually
 * opens a tab, signs somebody in, and then compares that tab's store, the stored accounts and the
 * events heard with what a further tab finds. Where timing matters, a load is left unawaited or
 * its reply held back until something else has happened.
 */
import { reaction } from "mobx";
import { beforeEach, expect, test, vi } from "vitest";
import { DEMO } from "../../../service/people/demo";
import { endSessionsOf } from "../../../service/sessions";
import { startTestPage } from "../store/test_page";
import { Deferred } from "../utils/deferred";

/**
 * One service serves all the tests and is not reset between them, so ended sessions and added rows
 * outlast the test that made them.
 */
const kivora = await startTestPage();
/**
 * A function and not a constant: some tests end the family's sessions, and later ones sign the
 * family in again.
 */
const tokenOf = (personId: string) => kivora.as(personId).token;
const classToken = () => kivora.asClass(DEMO.room12).token;

beforeEach(() => {
  // Restoring comes first, since it would otherwise take away the console spy set up on the next
  // line.
  vi.restoreAllMocks();
  vi.spyOn(console, "error").mockImplementation(() => {});
  localStorage.clear();
  sessionStorage.clear();
});

/** What a tab does when it opens; without `isReload` it is a new one. */
async function openTab({ isReload = false } = {}) {
  // The session storage stands for what a tab itself remembers. A reload keeps it, while a new tab
  // has only what the device knows.
  if (!isReload) sessionStorage.clear();
  // The imports below then yield new instances, with an empty store and an `openStoredAccount`
  // that hasn't run yet. Tabs opened earlier keep their own instances and stay usable.
  vi.resetModules();
  const { accountStore } = await import("./account_store");
  const account = await import("./open_account");
  const stored = await import("./stored_accounts");
  const { callbacksService } = await import("../callbacks/callbacks_service");
  const events: string[] = [];
  // Listening begins before the stored account is opened, so the events of that step are recorded
  // as well.
  for (const event of Object.values((await import("../store/user_data")).EVENTS)) {
    callbacksService.register(event, () => events.push(event.replace("account_store.", "")));
  }
  await account.openStoredAccount();
  return { account, accountStore, stored, events };
}

test("an account survives a reload, goes on in new tabs, and ends with the sign-out", async () => {
  const first = await openTab();
  expect(first.accountStore).toMatchObject({ status: "LOGGED_OUT", isInitialized: true });
  await first.account.openAccount({ authToken: tokenOf(DEMO.teacher), personId: DEMO.teacher });
  expect(first.accountStore).toMatchObject({ status: "AUTHED_USER", currentRole: "teacher" });
  expect(first.accountStore.classes.map(({ class_id }) => class_id)).toContain(DEMO.room12);
  // The cookie holds the token in quotation marks, which are encoded as %22.
  expect(document.cookie).toContain(`authToken=%22${first.accountStore.authToken}%22`);

  const second = await openTab();
  expect(second.accountStore.authUser?.person_id).toBe(DEMO.teacher);
  await second.account.closeAccount();
  // The event is the last step of the sign-out, after the stored accounts and the cookie have been
  // dealt with.
  expect(second.events.at(-1)).toBe("clear_user_data");
  expect(document.cookie).not.toContain("authToken");
  // As the only account it is removed altogether, not just deprived of its token.
  expect(await second.stored.getAccounts()).toEqual([]);
  expect((await openTab()).accountStore.status).toBe("LOGGED_OUT");
});

test("a device of the class serves one student after another, each with a clean slate", async () => {
  const { account, accountStore, stored, events } = await openTab();
  const authToken = classToken();
  await account.openAccount({ authToken, classId: DEMO.room12 });
  expect(accountStore).toMatchObject({ status: "AUTHED_CLASS", currentRole: "student", authUser: undefined });
  // The failure doesn't reject `openAccount`: the load keeps the error together with a retry.
  const connection = vi.spyOn(globalThis, "fetch").mockRejectedValue(new TypeError("Failed to fetch"));
  await account.openAccount({
    authToken,
    personId: "person.felix",
    classId: DEMO.room12,
    replaceClass: true,
  });
  // The class's own entry is still there, because `replaceClass` takes effect only after a good
  // reply.
  expect(await stored.getAccounts()).toHaveLength(1);
  connection.mockRestore();
  // The retry repeats the load with the same arguments, `replaceClass` included, so Felix's entry
  // now takes the place of the class's.
  await accountStore.loadAuthRequest.retry!();
  expect(accountStore.status).toBe("AUTHED_CLASS_USER");
  expect(await stored.getAccounts()).toMatchObject([{ authPersonId: "person.felix", className: "Room 12" }]);

  // Emptied in place, because the listeners hold on to this very array.
  events.length = 0;
  // The token is the same as Felix's, so only the different person tells the load to clear what he
  // left.
  await account.openAccount({ authToken, personId: "person.amara", classId: DEMO.room12 });
  expect(accountStore.authUser?.person_id).toBe("person.amara");
  expect(events).toEqual(["clear_user_data"]);
});

test("accounts are switched, and one that needs a new sign-in says so", async () => {
  const { account, accountStore, stored, events } = await openTab();
  await account.openAccount({ authToken: tokenOf(DEMO.family), personId: DEMO.family });
  await account.openAccount({ authToken: tokenOf(DEMO.teacher), personId: DEMO.teacher });
  await account.changeAccount({ lastAccessedClassId: DEMO.room12 });
  await account.openOtherAccount({ personId: DEMO.family });
  // The teacher's class must not leak into the family's session: the reset empties the field, and
  // the family's entry has none to fill it.
  expect(accountStore).toMatchObject({ currentRole: "parent", lastAccessedClassId: undefined });
  await account.openOtherAccount({ personId: DEMO.teacher });
  expect(accountStore.lastAccessedClassId).toBe(DEMO.room12);

  events.length = 0;
  await account.reloadAccount();
  // This is the current account, so the switch becomes a mere change of role. The teacher doesn't
  // have the role of a parent, so nothing changes and no event is sent.
  await account.openOtherAccount({ personId: DEMO.teacher, role: "parent" });
  expect(events).toEqual([]);

  await expect(account.openOtherAccount({ personId: "person.nobody" })).rejects.toThrow("Account not found");
  endSessionsOf(kivora.service, DEMO.family);
  await expect(account.openOtherAccount({ personId: DEMO.family })).rejects.toThrow("Sign in required");
  expect(accountStore.status).toBe("LOGGED_OUT");
  // The failed switch had already emptied the tab's session, so the sign-out finds no ids to
  // forget: the family loses its token, and the teacher's entry is untouched.
  expect(await stored.getAccounts()).toHaveLength(2);
  // Signing out also clears the most recent account, so a new tab won't pick the teacher by
  // itself.
  expect(await stored.getMostRecentAccount()).toBeNull();
});

test("among several accounts the one that signs out loses only its token", async () => {
  const { account, stored } = await openTab();
  await account.openAccount({ authToken: tokenOf(DEMO.family), personId: DEMO.family });
  await account.openAccount({ authToken: tokenOf(DEMO.teacher), personId: DEMO.teacher });
  await account.closeAccount();
  const accounts = await stored.getAccounts();
  expect(accounts.map(({ authPersonId, authToken }) => [authPersonId, Boolean(authToken)])).toEqual([
    [DEMO.family, true],
    [DEMO.teacher, false],
  ]);
  await account.openAccount({ authToken: tokenOf(DEMO.teacher), personId: DEMO.teacher });
  await account.closeAccount({ forceRemoveAccount: true });
  expect(await stored.getAccounts()).toHaveLength(1);
});

test("an account whose session ended while the browser was closed needs a new sign-in", async () => {
  await (await openTab()).account.openAccount({ authToken: tokenOf(DEMO.family), personId: DEMO.family });
  endSessionsOf(kivora.service, DEMO.family);
  const { accountStore, stored } = await openTab();
  expect(accountStore.status).toBe("LOGGED_OUT");
  // Unlike after a sign-out, even an only account stays listed here, without its token.
  const [left] = await stored.getAccounts();
  expect([left?.authPersonId, left?.authToken]).toEqual([DEMO.family, undefined]);
});

test("expired accounts make way for the next one, the oldest first, and those with a session stay", async () => {
  const { account, stored } = await openTab();
  const store = async (numbers: number[], authToken?: string) => {
    // One after another, since the order of storing decides which account counts as the oldest.
    for (const number of numbers) await stored.updateAccount({ authPersonId: `person.${number}`, authToken });
  };
  const names = async () => (await stored.getAccounts()).map(({ authPersonId }) => authPersonId);
  await store([1], "token");
  await store([2, 3, 4, 5, 6, 7, 8, 9, 10, 11]);
  // Eleven accounts are stored and two have to go for one more to fit into a limit of ten: 11 - 10
  // + 1 = 2. Person 1 is older but has a token, so 2 and 3 are dropped.
  expect(await account.makeRoom()).toBe(true);
  expect(await names()).toEqual([1, 4, 5, 6, 7, 8, 9, 10, 11].map((number) => `person.${number}`));

  await account.openAccount({ authToken: tokenOf(DEMO.teacher), personId: DEMO.teacher });
  // With the teacher there are ten again, so the sign-out drops one: person 4, the oldest without
  // a token, and not the teacher who has just left.
  await account.closeAccount();
  expect(await names()).toHaveLength(9);
  expect(await names()).toContain(DEMO.teacher);

  // Ten accounts now have a token and only the teacher's has none. Two would have to go, but one
  // can, so there is no room and ten remain.
  await store([1, 5, 6, 7, 8, 9, 10, 11, 12, 13], "token");
  expect(await account.makeRoom()).toBe(false);
  expect(await names()).toHaveLength(10);
});

test("a new tab goes on as the tab in front, and signed out after a sign-out", async () => {
  const first = await openTab();
  await first.account.openAccount({ authToken: tokenOf(DEMO.teacher), personId: DEMO.teacher });
  const second = await openTab();
  await second.account.openAccount({ authToken: tokenOf(DEMO.family), personId: DEMO.family });
  await first.account.noteUse();
  expect((await openTab()).accountStore.authUser?.person_id).toBe(DEMO.teacher);

  await second.account.closeAccount();
  // The first tab still has its own token, yet coming to the front doesn't undo for new tabs the
  // sign-out made in the second.
  await first.account.noteUse();
  expect((await openTab()).accountStore.status).toBe("LOGGED_OUT");
});

test("a new tab goes on as whoever came last, also after a clock that was ahead was put right", async () => {
  const { account } = await openTab();
  // The teacher's entry gets a `lastActive` one day ahead, later than the family's, so the
  // greatest time can't decide who came last.
  const tomorrow = Date.now() + 24 * 3600_000;
  const clock = vi.spyOn(Date, "now").mockReturnValue(tomorrow);
  await account.openAccount({ authToken: tokenOf(DEMO.teacher), personId: DEMO.teacher });
  clock.mockRestore();
  await account.openAccount({ authToken: tokenOf(DEMO.family), personId: DEMO.family });
  expect((await openTab()).accountStore.authUser?.person_id).toBe(DEMO.family);
});

test("whoever is just coming in hasn't lost their sign-in", async () => {
  const { account, accountStore } = await openTab();
  await account.openAccount({ authToken: tokenOf(DEMO.teacher), personId: DEMO.teacher });
  let isLost: Promise<boolean> | undefined;
  const stop = reaction(
    () => accountStore.authUser?.person_id,
    (id) => id === DEMO.family && (isLost = account.hasLostSignIn()),
  );
  // The reaction runs while the new session is being written, before the device has stored it.
  // `isKept` is still false then, which keeps the missing entry from passing for a lost sign-in.
  await account.openAccount({ authToken: tokenOf(DEMO.family), personId: DEMO.family });
  stop();
  expect(await isLost).toBe(false);
  expect(await account.hasLostSignIn()).toBe(false);
});

test("a reply that comes after the sign-out brings nobody back", async () => {
  const { account, accountStore, stored } = await openTab();
  const teacher = { authToken: tokenOf(DEMO.teacher), personId: DEMO.teacher };
  await account.openAccount(teacher);
  const family = { authToken: tokenOf(DEMO.family), personId: DEMO.family };
  // Both loads are begun but not awaited. The sign-out resets the store and cancels the newcomer
  // at once, so neither load is wanted any more when it goes on.
  const late = [account.reloadAccount(), account.openAccount(family)];
  await account.closeAccount();
  await Promise.all(late);
  expect(accountStore.status).toBe("LOGGED_OUT");
  expect(document.cookie).not.toContain("authToken");
  expect(await stored.getAccounts()).toEqual([]);

  await account.openAccount(teacher);
  const signOut = account.closeAccount();
  // Begun while the sign-out is still clearing up. The load waits its turn in the same queue;
  // otherwise the late steps would remove the new token and cookie.
  await account.openAccount(teacher);
  await signOut;
  expect(accountStore.status).toBe("AUTHED_USER");
  expect(await stored.getAccounts()).toMatchObject([{ authToken: teacher.authToken }]);
});

/** The next reply waits for the function that it answers once the service has spoken. */
async function holdReply(ask: () => Promise<void>): Promise<() => Promise<void>> {
  // Taken before the spy stands in its place, so the held question still reaches the test service.
  const { fetch } = globalThis;
  const [hasReplied, mayArrive] = [new Deferred(), new Deferred()];
  // Only the next request is held; later ones go straight through and can overtake it.
  vi.spyOn(globalThis, "fetch").mockImplementationOnce(async (...question) => {
    const reply = await fetch(...question);
    hasReplied.resolve();
    await mayArrive.promise;
    return reply;
  });
  const asked = ask();
  // From here on the reply is fixed, and changes to the service no longer show in it. If `ask`
  // sent no request, this would wait for ever.
  await hasReplied.promise;
  // Awaiting the returned function waits for the whole of `ask`, so the caller sees what the late
  // reply has done.
  return () => {
    mayArrive.resolve();
    return asked;
  };
}

test("a reply about the account that comes after a later one takes nothing back", async () => {
  const { account, accountStore } = await openTab();
  await account.openAccount({ authToken: tokenOf(DEMO.teacher), personId: DEMO.teacher });
  const arrive = await holdReply(account.reloadAccount);
  const row = { class_id: DEMO.room3, person_id: DEMO.teacher, role: "teacher", join_date: 0 } as const;
  kivora.service.db.put("class_member", row);
  await account.reloadAccount();
  // The loads are numbered 1 for the sign-in, 2 for the held one and 3 for the later one. When 2
  // arrives, the newest reply is 3, so it is dropped and the added class stays.
  await arrive();
  expect(accountStore.canAccessToClass(DEMO.room3)).toBe(true);
});

test("a child who picks their name is let in, whatever the class's device asks meanwhile", async () => {
  const { account, accountStore } = await openTab();
  const ofClass = { authToken: classToken(), classId: DEMO.room12 };
  await account.openAccount(ofClass);
  const arrive = await holdReply(() => account.openAccount({ ...ofClass, personId: "person.felix" }));
  // This load asks about the current account, the class, so it doesn't count as somebody coming in
  // and can't displace Felix, although its reply is the newer one.
  await account.reloadAccount();
  await arrive();
  expect(accountStore.authUser?.person_id).toBe("person.felix");
});

test("a role chosen while the account is loaded again stays", async () => {
  const personId = DEMO.twoSchools;
  // The person needs a second role, because `changeAccount` ignores one they don't have.
  kivora.service.db.put("person_role", { person_id: personId, role: "org_admin", scope_id: DEMO.school });
  const { account, accountStore, stored } = await openTab();
  await account.openAccount({ authToken: tokenOf(personId), personId, role: "teacher" });
  const refresh = account.reloadAccount();
  // The reload names no role, and the load reads the current one only after its reply, so this
  // choice is what it finds and stores.
  await account.changeAccount({ role: "org_admin" });
  await refresh;
  expect(accountStore.currentRole).toBe("org_admin");
  expect(await stored.getAccounts()).toMatchObject([{ currentRole: "org_admin" }]);
});

test("without a connection the account waits for a retry, and a switch returns to where it was", async () => {
  const { account, accountStore } = await openTab();
  await account.openAccount({ authToken: tokenOf(DEMO.family), personId: DEMO.family });
  await account.openAccount({ authToken: tokenOf(DEMO.teacher), personId: DEMO.teacher });
  const connection = vi.spyOn(globalThis, "fetch").mockRejectedValue(new TypeError("Failed to fetch"));
  // A switch puts the session saved before it back and passes the error on, whereas `openAccount`
  // below stays in loading with a retry.
  await expect(account.openOtherAccount({ personId: DEMO.family })).rejects.toThrow("Failed to fetch");
  expect(accountStore).toMatchObject({ status: "AUTHED_USER", authUser: { person_id: DEMO.teacher } });
  await account.openAccount({ authToken: tokenOf(DEMO.coteacher), personId: DEMO.coteacher });
  expect(accountStore.status).toBe("LOADING");

  // The co-teacher was never stored, as that follows a good reply, so the reloaded tab goes back
  // to the teacher.
  const reloaded = await openTab({ isReload: true });
  expect(reloaded.accountStore).toMatchObject({ status: "LOADING", isInitialized: true });
  connection.mockRestore();
  await reloaded.accountStore.loadAuthRequest.retry!();
  expect(reloaded.accountStore.authUser?.person_id).toBe(DEMO.teacher);
  // The first tab is still waiting for the co-teacher; giving up loads the stored account instead.
  await account.giveUpLoading();
  expect(accountStore.authUser?.person_id).toBe(DEMO.teacher);
});

test("an account that the service refuses lets somebody else sign in", async () => {
  await (await openTab()).account.openAccount({ authToken: tokenOf(DEMO.teacher), personId: DEMO.teacher });
  const refusal = {
    status: "ERROR",
    error_dict: { error_code: 705, error_title: "This account is locked." },
  };
  // Each call builds a new response, because the body of one can be read only once.
  vi.spyOn(globalThis, "fetch").mockImplementation(async () => Response.json(refusal));
  const { account, accountStore, stored } = await openTab({ isReload: true });
  expect(accountStore).toMatchObject({ status: "LOADING", loadAuthRequest: { error: { code: 705 } } });
  // The stored token is the one just refused. The load remembers it, so giving up ends signed out
  // instead of asking again and being refused for ever.
  await account.giveUpLoading();
  expect(accountStore.status).toBe("LOGGED_OUT");
  expect(await stored.getAccounts()).toMatchObject([{ authPersonId: DEMO.teacher }]);
});

test("the account switcher lists the accounts as the service knows them", async () => {
  const { account } = await openTab();
  await account.openAccount({ authToken: tokenOf(DEMO.teacher), personId: DEMO.teacher });
  await account.openAccount({ authToken: tokenOf(DEMO.family), personId: DEMO.family });
  await account.openAccount({ authToken: classToken(), classId: DEMO.room12 });
  endSessionsOf(kivora.service, DEMO.family);
  // Imported without a reset of the modules, so the list works with the same instances as this
  // tab.
  const { loadAccountList } = await import("./use_accounts");
  const names = [];
  // The list comes twice: first as the device has it, where the family still seems signed in, then
  // with the ended session marked.
  for await (const { accounts } of loadAccountList(true)) {
    names.push(accounts.map(({ displayName, className, expired }) => [displayName ?? className, expired]));
  }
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
  const { account, accountStore, events } = await openTab();
  for (const name of ["setItem", "removeItem"] as const) {
    // The methods sit on the prototype that both storages share, so local and session storage fail
    // alike.
    vi.spyOn(Object.getPrototypeOf(localStorage) as Storage, name).mockImplementation(() => {
      throw new Error("The storage is full.");
    });
  }
  await account.openAccount({ authToken: tokenOf(DEMO.teacher), personId: DEMO.teacher });
  await account.changeAccount({ lastAccessedClassId: DEMO.room12 });
  // The store is written before the device is asked to keep anything, and a failure to keep it is
  // only logged.
  expect(accountStore).toMatchObject({ status: "AUTHED_USER", lastAccessedClassId: DEMO.room12 });
  expect(document.cookie).toContain("authToken");

  events.length = 0;
  // Each step of the sign-out catches its own error, so the cookie still goes and the event is
  // still sent.
  await account.closeAccount();
  vi.restoreAllMocks();
  expect(document.cookie).not.toContain("authToken");
  expect(events).toEqual(["clear_user_data"]);
});
