/*
 * Ties the error in a store's request state to the alert for API errors. The component draws
 * nothing: it runs the hook inside observer, so that a change of the observable request shows or
 * updates the alert.
 */
import { runInAction } from "mobx";
import { observer } from "mobx-react-lite";
import type { RequestReason } from "../../core/api/api_error";
import type { RequestState } from "../../core/store/request_state";
import type { ApiErrorAlertOptions } from "./use_alert";
import { useApiErrorAlert } from "./use_api_error_alert";

const IDLE: RequestState = { isLoading: false };

/** Shows the error of a store's request. Once people have closed it, the request has no error any more. */
export function useStoreErrorAlert(
  reason: RequestReason,
  request: RequestState = IDLE,
  options: ApiErrorAlertOptions = {},
): void {
  useApiErrorAlert(reason, request.error, {
    retryHandler: request.retry && (() => void request.retry?.()),
    ...options,
    // Stands after the spread options so that theirs can't replace it; it calls theirs at the end,
    // once the error is cleared.
    onClose(buttonId) {
      // A failed page load keeps its error, and so does a retry.
      if (reason === "userAction" && buttonId !== "retry") {
        runInAction(() => Object.assign(request, { error: undefined, isLoading: false }));
      }
      options.onClose?.(buttonId);
    },
  });
}

export interface StoreErrorAlertProps extends ApiErrorAlertOptions {
  requestReason: RequestReason;
  requestState?: RequestState;
}

export const StoreErrorAlert = observer(function StoreErrorAlert({
  requestReason,
  requestState,
  ...options
}: StoreErrorAlertProps) {
  useStoreErrorAlert(requestReason, requestState, options);
  return null;
});
