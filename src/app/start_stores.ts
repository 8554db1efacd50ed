import { when } from "mobx";
import { accountStore } from "../core/account/account_store";
import { openStoredAccount } from "../core/account/open_account";
import { flagStore } from "../core/flags/flag_store";
import { loggingService } from "../core/logging/logging_service";
import { askAheadForStart } from "./ask_ahead";
import { routeTable } from "./route_table";
import { migrateCookiesToLocalStorage } from "./sign_in_migration";

/** It is known who is signed in, and what is switched on for them. */
export const haveStoresStarted = (): boolean => accountStore.isInitialized && flagStore.isReady;

/** Resolves when they have. */
export async function startStores(): Promise<void> {
  // The sign-in of an older version comes first, or the page would begin without it.
  await migrateCookiesToLocalStorage().catch((error: unknown) =>
    loggingService.error("Cookie to local storage migration: error migrating", { error }),
  );
  void askAheadForStart(routeTable);
  void openStoredAccount();
  flagStore.start();
  await when(haveStoresStarted);
}
