import { callbacksService } from "../callbacks/callbacks_service";
import { loggingService } from "../logging/logging_service";

/** Sent by the account store, within this tab only. */
export const EVENTS = {
  /** Another person follows, or nobody: whatever is known of the last one must go. */
  CLEAR_USER_DATA: "account_store.clear_user_data",
  /** The same person goes on in another role. */
  CLEAR_ROLE_DATA: "account_store.clear_role_data",
} as const;

/** Whatever keeps a user's data. */
interface UserDataKeeper {
  clearUserData(): void;
  clearRoleData?(): void;
}

const keepers = new Set<UserDataKeeper>();

/** Every store and cache with a user's data registers once, when it is made; answers the way out. */
export function clearWithUser(keeper: UserDataKeeper): () => void {
  keepers.add(keeper);
  return () => void keepers.delete(keeper);
}

/** One that fails must not leave the others full. */
function clearAll(clear: (keeper: UserDataKeeper) => void): void {
  for (const keeper of [...keepers]) {
    try {
      clear(keeper);
    } catch (error) {
      loggingService.error("A store could not clear its user data", {
        store: keeper.constructor.name,
        error,
      });
    }
  }
}

callbacksService.register(EVENTS.CLEAR_USER_DATA, () => clearAll((keeper) => keeper.clearUserData()));
callbacksService.register(EVENTS.CLEAR_ROLE_DATA, () => clearAll((keeper) => keeper.clearRoleData?.()));
