import { observableRef, runInAction } from "mobx";
import { OutdatedError } from "../../core/api/api_error";
import { get } from "../../core/api/request";
import { callbacksService } from "../../core/callbacks/callbacks_service";
import { isMobileWebviewApp } from "../../core/environment/environment";
import { FEATURE_FLAGS, type FeatureFlags, type FeatureFlagValue } from "../../core/flags/feature_flags";
import { NativeBridge, NativeNamespace } from "../../core/host/native_bridge";
import { loggingService } from "../../core/logging/logging_service";
import { clearWithUser } from "../../core/store/user_data";
import { setAmplitudeEnabled } from "../../core/tracking/analytics";
import { LatestOnly } from "../../core/utils/latest_only";
import { accountService } from "../account/account_service";
import { classDataManager } from "../data/class_data_manager";
import { router } from "../router/console_router";

/** The longest side of a picture, where the service names no other. */
const USUAL_IMAGE_SIZE = 2048;

/** The flags of the current account, by the service's keys. A class may have values of its own. */
export class FeatureFlagsService {
  readonly FEATURE_FLAGS = FEATURE_FLAGS;
  /** Components that ask for a flag are drawn again when it changes. */
  @observableRef accessor #flags: FeatureFlags | undefined;
  #pending?: Promise<void>;
  readonly #requests = new LatestOnly();

  constructor() {
    clearWithUser({ clearUserData: () => this.clearCache() });
    const analytics = this.getCallbackEventForFlag(FEATURE_FLAGS.ENABLE_AMPLITUDE);
    callbacksService.register(analytics, setAmplitudeEnabled);
  }

  /** The event of `callbacksService` that tells the flag's value whenever flags come. */
  getCallbackEventForFlag(key: string): string {
    return `featureFlagsService.${key}`;
  }

  /** Rejects with an `ApiError`. A refresh under way serves everybody, unless forced. */
  refresh(force = false, includeDistrictId = false): Promise<void> {
    if (this.#pending && !force) return this.#pending;
    const isLatest = this.#requests.start();
    const params = {
      org_id: router.current?.params.orgId ?? accountService.lastAccessedOrgId,
      user_id: accountService.currentStudentId || null,
      include_district_id: includeDistrictId,
    };
    const pending = get<FeatureFlags>("/api/app/features", params).then(
      (flags) => {
        if (isLatest()) this.update(flags);
      },
      (error: unknown) => {
        // The next account has flags of its own.
        if (error instanceof OutdatedError) return;
        loggingService.log("FeatureFlagsService: Unable to load latest feature variations");
        throw error;
      },
    );
    this.#pending = pending;
    const forget = () => {
      if (this.#pending === pending) this.#pending = undefined;
    };
    pending.then(forget, forget);
    return pending;
  }

  /** Takes new flags and tells everybody: the console, who follows a single flag, and the phone app. */
  update(flags: FeatureFlags = {}): void {
    runInAction(() => (this.#flags = flags));
    callbacksService.notify("featureFlagsLoaded");
    for (const [key, value] of Object.entries(flags)) {
      callbacksService.notify(this.getCallbackEventForFlag(key), value);
    }
    const message = {
      namespace: NativeNamespace.Initializer,
      action: "finishedLoadingFeatureFlags",
      parameters: { featureFlags: flags },
    };
    if (NativeBridge.canSendMessage(message)) void NativeBridge.sendMessage(message);
  }

  /** Nothing before the first flags have come. */
  variation(key: string): FeatureFlagValue | undefined {
    if (!this.#flags) return undefined;
    const ofClass = this.#classOverrides()?.[key];
    // A class may also switch something off by null.
    return ofClass === undefined ? this.#flags[key] : (ofClass as FeatureFlagValue);
  }

  /** Of the class on show, else of the last one. */
  #classOverrides(): Record<string, unknown> | undefined {
    const classId = router.current?.params.classId ?? accountService.lastAccessedClassId;
    const classes = classDataManager;
    return classId ? classes?.getClassCachedInfo(classId)?.feature_flag_class_overrides : undefined;
  }

  /** Asks the service when the value is missing. */
  async safeGetVariation(key: string): Promise<FeatureFlagValue | undefined> {
    if (this.variation(key) == null) await this.refresh();
    return this.variation(key);
  }

  allVariations(): FeatureFlags {
    return Object.fromEntries(Object.keys(this.#flags ?? {}).map((key) => [key, this.variation(key)]));
  }

  clearCache(): void {
    this.#requests.cancel();
    this.#pending = undefined;
    runInAction(() => (this.#flags = {}));
  }

  /** On unless the service says otherwise. */
  isGoogleIdentityServicesEnabled(): boolean {
    return Boolean(this.variation(FEATURE_FLAGS.ENABLE_GOOGLE_IDENTITY_SERVICES) ?? true);
  }

  isNewGoogleButtonEnabled(): boolean {
    return (
      !isMobileWebviewApp() &&
      this.isGoogleIdentityServicesEnabled() &&
      this.variation(FEATURE_FLAGS.ENABLE_NEW_GOOGLE_SIGN_IN_BUTTON) === true
    );
  }

  getImageResizeMaxDimension(): number {
    return Number(this.variation(FEATURE_FLAGS.IMAGE_RESIZE_MAX_DIMENSION)) || USUAL_IMAGE_SIZE;
  }
}

export const featureFlagsService = new FeatureFlagsService();
