// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from "vitest";
import type { AuthUser } from "../records/account";
import type { FeatureFlags } from "./feature_flags";

const REPLAY = "enable-datadog-rum-replay";
const RATE = "datadog-rum-session-sample-rate";
const RELOADS = "enable-app-init-flag-change-reloads";

/** A page load of its own: what earlier loads left is in the browser's storage alone. */
async function startPage(user?: AuthUser) {
  // The flags read at startup are kept in a module variable. Only fresh modules read the storage
  // again, so all of them are imported after this, and share one new set of stores.
  vi.resetModules();
  const { accountStore } = await import("../account/account_store");
  const { flagStore } = await import("./flag_store");
  const { NamespacedStorage } = await import("../storage/namespaced_storage");
  const appInitFlags = await import("./app_init_flags");
  const startup = await appInitFlags.getCachedAppInitFlagsOnStartup();
  if (user) accountStore.authUser = user;
  appInitFlags.watchAppInitFlags();
  const marker = () => new NamespacedStorage("appInitFlags").getItem("isReloadingDueToAppInitFlagChange");
  const receive = async (flags: FeatureFlags) => {
    flagStore.take(flags);
    // Keeping the flags takes several storage calls that `take` doesn't wait for. Tests that
    // expect no marker have nothing to poll for, so they need this pause.
    await new Promise((done) => setTimeout(done, 20));
  };
  return { accountStore, startup, marker, receive };
}

beforeEach(() => {
  localStorage.clear();
  vi.spyOn(console, "log").mockImplementation(() => {});
  // jsdom can't load a page again, and says so.
  vi.spyOn(console, "error").mockImplementation(() => {});
});

test("a new sample rate waits for the next start", async () => {
  const page = await startPage();
  expect(page.startup).toEqual({ [RATE]: 0, [REPLAY]: false });
  // "20" is converted to 20, which differs from the cached 0 and is stored. This flag has
  // `reloadOnChange` off, so no marker follows even with reloads on.
  await page.receive({ [RATE]: "20", [RELOADS]: true });
  expect(await page.marker()).toBeNull();
  expect((await startPage()).startup).toEqual({ [RATE]: 20, [REPLAY]: false });
});

test("a changed replay setting starts the page again, once the account switch is over", async () => {
  const page = await startPage({ person_id: "person.1" });
  page.accountStore.setIsAccountSwitchInProgress(true);
  // The check itself completes here: true is stored and differs from the false of startup. Only
  // the `autorun` that would reload holds back, and it runs again when the switch ends.
  await page.receive({ [REPLAY]: true, [RELOADS]: true });
  expect(await page.marker()).toBeNull();
  page.accountStore.setIsAccountSwitchInProgress(false);
  await expect.poll(page.marker).toEqual([REPLAY]);
});

test("nothing starts again where reloads are off, a flag is missing or nothing can be stored", async () => {
  const off = await startPage({ person_id: "person.1" });
  await off.receive({ [REPLAY]: true });
  expect(await off.marker()).toBeNull();

  const missing = await startPage({ person_id: "person.2" });
  // A flag that is undefined is skipped, not taken as off.
  await missing.receive({ [RELOADS]: true });
  expect(await missing.marker()).toBeNull();

  const full = await startPage({ person_id: "person.3" });
  // The replay value can't be read back after this, so the page mustn't reload: the next start
  // would meet the same difference again.
  const refuse = vi.spyOn(Storage.prototype, "setItem").mockImplementation(() => {
    throw new Error("Full");
  });
  await full.receive({ [REPLAY]: true, [RELOADS]: true });
  refuse.mockRestore();
  expect(await full.marker()).toBeNull();
});

test("what was on for somebody isn't kept for the visitors after them", async () => {
  const page = await startPage({ person_id: "person.1" });
  await page.receive({ [REPLAY]: true });
  // Many replies bring the same flags once more.
  await page.receive({ [REPLAY]: true });
  // The reaction runs for the changed user, but with the same flags object as before, so it
  // doesn't store the person's flags under the key of unknown users. The empty flags that come
  // next are passed over, too.
  page.accountStore.authUser = undefined;
  await page.receive({});
  expect((await startPage()).startup[REPLAY]).toBe(false);
});
