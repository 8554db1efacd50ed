import { observable, runInAction } from "mobx";
import { CREATION_LIMITS, type ObjectCreationLimits } from "../../core/records/creation_limits";

/** How much the current account may make. The service tells with each dashboard. */
export const creationLimits: Readonly<ObjectCreationLimits> = observable({ ...CREATION_LIMITS });

/** A limit that the service leaves out is the usual one, not that of the account before. */
export function setCreationLimits(given?: Partial<ObjectCreationLimits> | null): void {
  const told = Object.entries(given ?? {}).filter(([, limit]) => typeof limit === "number");
  runInAction(() => Object.assign(creationLimits, CREATION_LIMITS, Object.fromEntries(told)));
}
