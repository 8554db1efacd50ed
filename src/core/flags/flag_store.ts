import { observable, observableRef, reaction } from "mobx";
import { accountStore } from "../account/account_store";
import { ApiError } from "../api/api_error";
import { getAsUser } from "../api/request_as_user";
import { NativeBridge, NativeNamespace } from "../host/native_bridge";
import { loggingService } from "../logging/logging_service";
import { clearWithUser } from "../store/user_data";
import { LatestOnly } from "../utils/latest_only";
import type { FeatureFlagKey, FeatureFlags, FeatureFlagValue } from "./feature_flags";
import { Flags, FlagSnapshot } from "./flags";

const RETRY_MS = 10_000;

export const flagsQuestion = (org_id: string | null | undefined, include_district_id = false) =>
  ["/api/app/features", { org_id, include_district_id }] as const;

/** What the service has switched on for the current account, at the school and in the class on show. */
class FlagStore extends Flags {
  /** Those of the account. Absent before the first reply. */
  @observableRef accessor flags: FeatureFlags | undefined;
  /** The first reply has come or failed; the first screen waits for it. */
  @observable accessor isReady = false;
  /** The class on show may decide for itself, also to have something off. The console knows which one it is. */
  ofClass: () => FeatureFlags | undefined = () => undefined;

  #pending?: Promise<void>;
  #retry?: ReturnType<typeof setTimeout>;
  readonly #requests = new LatestOnly();

  constructor() {
    super();
    clearWithUser(this);
  }

  /** Absent before the flags have come. */
  override value(key: FeatureFlagKey): FeatureFlagValue | undefined {
    if (!this.flags) return undefined;
    const value = this.ofClass()?.[key];
    return value === undefined ? this.flags[key] : value;
  }

  snapshot(): FlagSnapshot {
    return new FlagSnapshot({ ...this.flags, ...(this.flags && this.ofClass()) });
  }

  /** For decisions that can't be taken back: asks the service when the value is missing. */
  async ask(key: FeatureFlagKey): Promise<FeatureFlagValue | undefined> {
    if (this.value(key) === undefined) await this.refresh();
    return this.value(key);
  }

  /** Loads the flags as soon as the account is known, and again for every next one. */
  start(): () => void {
    return reaction(
      () =>
        accountStore.status !== "LOADING" || accountStore.isInitialized ? accountStore.status : undefined,
      (status) => {
        // An account that can't be loaded still has a page around it.
        if (status && (status !== "LOADING" || !this.isReady)) void this.#load();
      },
      { fireImmediately: true },
    );
  }

  /** Resolves at once where they have come. Rejects with an `ApiError`. */
  async whenLoaded(): Promise<void> {
    if (!this.flags || this.#pending) await this.refresh();
  }

  /** Rejects with an `ApiError`. A request under way serves everybody, but for those who ask for another school. */
  refresh(orgId?: string): Promise<void> {
    if (this.#pending && !orgId) return this.#pending;
    const isLatest = this.#requests.start();
    const [path, params] = flagsQuestion(orgId ?? accountStore.lastAccessedOrgId, orgId !== undefined);
    const pending = getAsUser<FeatureFlags>(path, params, { outlivesAccount: true })
      .then(
        (flags) => {
          if (isLatest()) this.take(flags);
        },
        (error: unknown) => {
          // The next account has flags of its own.
          if (!isLatest()) return;
          loggingService.log("The feature flags could not be loaded");
          throw error;
        },
      )
      .finally(() => {
        if (this.#pending === pending) this.#pending = undefined;
      });
    return (this.#pending = pending);
  }

  /** Many replies bring flags along. The phone app follows them, too. */
  take(flags: FeatureFlags = {}): void {
    clearTimeout(this.#retry);
    this.flags = flags;
    const message = {
      namespace: NativeNamespace.Initializer,
      action: "finishedLoadingFeatureFlags",
      parameters: { featureFlags: flags },
    };
    if (NativeBridge.canSendMessage(message)) void NativeBridge.sendMessage(message);
  }

  /** Replies still on their way are those of the last account. */
  clearUserData(): void {
    clearTimeout(this.#retry);
    this.#requests.cancel();
    this.#pending = undefined;
    this.flags = {};
    if (accountStore.status !== "LOADING") void this.#load();
  }

  async #load(): Promise<void> {
    try {
      await this.refresh();
    } catch (error) {
      // A lost reply must not take the account switcher away until the next sign-in.
      const mayCome = error instanceof ApiError && error.suggestedAction === "retry";
      if (mayCome) this.#retry = setTimeout(() => void this.#load(), RETRY_MS);
    }
    this.isReady = true;
  }
}

export const flagStore = new FlagStore();
