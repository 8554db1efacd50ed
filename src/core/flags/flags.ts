import type { FeatureFlagKey, FeatureFlags, FeatureFlagValue } from "./feature_flags";

/** How flags are read, wherever they stand. */
export abstract class Flags {
  abstract value(key: FeatureFlagKey): FeatureFlagValue | undefined;

  isOn(key: FeatureFlagKey): boolean {
    return Boolean(this.value(key));
  }

  /** `usual` where the service names none. */
  number(key: FeatureFlagKey, usual: number): number {
    return Number(this.value(key)) || usual;
  }
}

/** The flags as they were when somebody began: a tool must not vanish while they work with it. */
export class FlagSnapshot extends Flags {
  readonly #values: FeatureFlags;

  constructor(values: FeatureFlags = {}) {
    super();
    this.#values = values;
  }

  override value(key: FeatureFlagKey): FeatureFlagValue | undefined {
    return this.#values[key];
  }
}
