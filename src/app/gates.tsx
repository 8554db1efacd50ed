import { observer } from "mobx-react-lite";
import { useEffect, useState, type ReactNode } from "react";
import { accountStore } from "../core/account/account_store";
import { flagStore } from "../core/flags/flag_store";
import { loggingService } from "../core/logging/logging_service";
import { FullScreenSpinner } from "../design/kit/full_screen_spinner";
import { migrateCookiesToLocalStorage } from "./sign_in_migration";

/** Holds the page back until the sign-in of an older version has been taken over, or couldn't be. */
export function MigrationGate({ children }: { children: ReactNode }) {
  const [isSettled, setIsSettled] = useState(false);
  useEffect(() => {
    void migrateCookiesToLocalStorage()
      .catch((error: unknown) =>
        loggingService.error("Cookie to local storage migration: error migrating", { error }),
      )
      .finally(() => setIsSettled(true));
  }, []);
  return isSettled ? children : <FullScreenSpinner debugMessage="migrating" />;
}

/** Holds the page back until it is known who is signed in and what is switched on for them. */
export const StoresGate = observer(function StoresGate({ children }: { children: ReactNode }) {
  useEffect(() => {
    void accountStore.initializeFromStorage();
    return flagStore.start();
  }, []);
  const isReady = accountStore.isInitialized && flagStore.isReady;
  return isReady ? children : <FullScreenSpinner debugMessage="initializing stores" />;
});
