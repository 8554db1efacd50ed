import { computed, observable, observableRef, reaction, runInAction } from "mobx";
import { accountStore } from "../account/account_store";
import type { ApiError } from "../api/api_error";
import { getAsUser } from "../api/request_as_user";
import type { RequestState } from "../store/request_state";
import { clearWithUser } from "../store/user_data";
import { LatestOnly } from "../utils/latest_only";
import type { FeatureFlags, FeatureFlagValue } from "./feature_flags";

const RETRY_MS = 10_000;

/** What the service has switched on for the current account. A flag that is missing is up to its reader. */
class FlagStore {
  /** Absent before the first reply and after a failed one. */
  @observableRef accessor featureFlags: FeatureFlags | undefined;
  @observableRef accessor requestState: RequestState = { isLoading: false };
  /** The first reply has come or failed; the first screen waits for it. */
  @observable accessor isReady = false;

  readonly #loads = new LatestOnly();

  constructor() {
    clearWithUser(this);
  }

  /** Loads the flags as soon as the account is known, and again for every next one. */
  start(): () => void {
    return reaction(
      () =>
        accountStore.status !== "LOADING" || accountStore.isInitialized ? accountStore.status : undefined,
      (status) => {
        // An account that can't be loaded still has a page around it.
        if (status && (status !== "LOADING" || !this.isReady)) void this.load();
      },
      { fireImmediately: true },
    );
  }

  load = async (): Promise<void> => {
    if (this.requestState.isLoading) return;
    const isLatest = this.#loads.start();
    runInAction(() => (this.requestState = { isLoading: true }));
    let flags: FeatureFlags | undefined;
    let error: ApiError | undefined;
    try {
      const params = { org_id: accountStore.lastAccessedOrgId };
      flags = await getAsUser("/api/app/features", params, { outlivesAccount: true });
    } catch (failure) {
      error = failure as ApiError;
    }
    if (!isLatest()) return;
    runInAction(() => {
      this.requestState = { isLoading: false, error, retry: this.load };
      this.featureFlags = flags;
      this.isReady = true;
    });
    // A lost reply must not take the account switcher away until the next sign-in.
    if (error?.suggestedAction === "retry") setTimeout(() => isLatest() && void this.load(), RETRY_MS);
  };

  variation(key: string): FeatureFlagValue | undefined {
    return this.featureFlags?.[key];
  }

  @computed get allVariations(): FeatureFlags {
    return this.featureFlags ?? {};
  }

  /** Replies still on their way are those of the last account. */
  clearUserData(): void {
    this.#loads.cancel();
    runInAction(() => {
      this.featureFlags = {};
      this.requestState = { isLoading: false };
    });
    if (accountStore.status !== "LOADING") void this.load();
  }
}

export const flagStore = new FlagStore();
