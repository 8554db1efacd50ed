import type { RequestState } from "./request_state";

/**
 * An action was called in a state in which it makes no sense. The app reports it and goes on, so throw it from
 * actions, never while rendering.
 */
export class StoreError extends Error {
  constructor(storeName: string, actionName: string, reason: string) {
    super(`Error in store \`${storeName}\` at action \`${actionName}\`: ${reason}`);
  }
}

export function checkRequestState(
  storeName: string,
  actionName: string,
  requestName: string,
  request?: RequestState,
): void {
  if (!request?.isLoading) return;
  throw new StoreError(
    storeName,
    actionName,
    `can't ${actionName} while request ${requestName} is already loading`,
  );
}
