import { autorun, reaction } from "mobx";
import { accountStore } from "../account/account_store";
import { getAccountKey, getActiveAccount } from "../account/stored_accounts";
import { loggingService } from "../logging/logging_service";
import type { AccountIds } from "../records/account";
import { NamespacedStorage } from "../storage/namespaced_storage";
import type { FeatureFlags } from "./feature_flags";
import { flagStore } from "./flag_store";

/** Flags that act before the service has sent any: the next start takes them from the device. */
export interface AppInitFlags {
  "datadog-rum-session-sample-rate": number;
  "enable-datadog-rum-replay": boolean;
}

type AppInitFlagKey = keyof AppInitFlags;

interface AppInitFlag {
  key: AppInitFlagKey;
  convert(value: unknown): number | boolean;
  reloadOnChange: boolean;
  perUser: boolean;
}

const APP_INIT_FLAGS: AppInitFlag[] = [
  {
    key: "datadog-rum-session-sample-rate",
    convert: (value) => Number(value) || 0,
    reloadOnChange: false,
    perUser: false,
  },
  { key: "enable-datadog-rum-replay", convert: Boolean, reloadOnChange: true, perUser: true },
];

const storage = new NamespacedStorage("appInitFlags");
const RELOAD_MARKER = "isReloadingDueToAppInitFlagChange";

let startupValues: Promise<AppInitFlags> | undefined;

/** What the last visit left. A device that can't tell starts with everything off. */
export function getCachedAppInitFlagsOnStartup(): Promise<AppInitFlags> {
  startupValues ??= readStartupValues();
  return startupValues;
}

async function readStartupValues(): Promise<AppInitFlags> {
  void reportReload().catch(() => {});
  const account = await getActiveAccount().catch(() => null);
  const userKey = getUserKey(account ?? {});
  const values = APP_INIT_FLAGS.map(async (flag) => [flag.key, await readCached(flag, userKey)] as const);
  return Object.fromEntries(await Promise.all(values)) as unknown as AppInitFlags;
}

async function reportReload(): Promise<void> {
  const flags = await storage.getItem<AppInitFlagKey[]>(RELOAD_MARKER);
  if (!flags?.length) return;
  loggingService.info("Started again because an app-init flag changed", {
    category: "app_init_flags",
    flags,
  });
  await storage.removeItem(RELOAD_MARKER);
}

function getUserKey({ authPersonId, authClassId }: AccountIds): string {
  return authPersonId || authClassId ? getAccountKey({ authPersonId, authClassId }) : "unknownUser";
}

const storageKeyOf = (flag: AppInitFlag, userKey: string) =>
  flag.perUser ? `${userKey}_${flag.key}` : flag.key;

async function readCached(flag: AppInitFlag, userKey: string): Promise<number | boolean> {
  const value = await storage.getItem(storageKeyOf(flag, userKey)).catch((error: unknown) => {
    loggingService.warn("An app-init flag could not be read", { flag: flag.key, error });
  });
  return flag.convert(value);
}

/**
 * Keeps the flags for the next start, once for each account, and starts the page again where a flag that counts only
 * then has changed. Gives the function that ends it.
 */
export function watchAppInitFlags(): () => void {
  let checkedUser: string | undefined;
  let lastFlags: FeatureFlags | undefined;
  return reaction(
    () => {
      const { authUser, authClass } = accountStore;
      const userKey = getUserKey({ authPersonId: authUser?.person_id, authClassId: authClass?.class_id });
      return { userKey, flags: flagStore.flags };
    },
    ({ userKey, flags }) => {
      // Flags that were there before the account are those of the last one.
      const areNew = flags !== lastFlags;
      lastFlags = flags;
      if (!areNew || !flags || !Object.keys(flags).length || userKey === checkedUser) return;
      checkedUser = userKey;
      checkFlags(userKey, flags).then(reloadFor, (error: unknown) =>
        loggingService.warn("App-init flags could not be kept for the next start", { error }),
      );
    },
    { fireImmediately: true },
  );
}

/** Gives the flags for which the page must start again. */
async function checkFlags(userKey: string, flags: FeatureFlags): Promise<AppInitFlagKey[]> {
  const startup = await getCachedAppInitFlagsOnStartup();
  const changed: AppInitFlagKey[] = [];
  for (const flag of APP_INIT_FLAGS) {
    if (flags[flag.key] === undefined) continue;
    const value = flag.convert(flags[flag.key]);
    const cached = await readCached(flag, userKey);
    if (cached !== value) {
      console.log(
        `App init flag ${flag.key} changed: \n- cached value: ${cached} \n- new value: ${value} \n` +
          "New value cached for next startup.",
      );
      await storage.setItem(storageKeyOf(flag, userKey), value);
    }
    if (!flag.reloadOnChange || value === startup[flag.key]) continue;
    // Where nothing can be kept, the next start would find the same difference, and so on.
    if ((await readCached(flag, userKey)) !== value) continue;
    console.log(
      `App init flag ${flag.key} (${value}) for ${userKey} does not match value app was initialized with; ` +
        "triggering app reload.",
    );
    changed.push(flag.key);
  }
  return changed;
}

function reloadFor(flags: AppInitFlagKey[]): void {
  if (!flags.length) return;
  autorun((waiting) => {
    // A reload halfway through an account switch would lose where it leads.
    if (accountStore.isAccountSwitchInProgress) return;
    if (!flagStore.isOn("enable-app-init-flag-change-reloads")) {
      console.log("Skipping reload due to app init flag since FF is off");
      return;
    }
    waiting.dispose();
    void storage.setItem(RELOAD_MARKER, flags).then(() => window.location.reload());
  });
}
