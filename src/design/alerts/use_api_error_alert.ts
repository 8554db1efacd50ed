import { useEffect, useEffectEvent } from "react";
import type { ApiError, RequestReason } from "../../core/api/api_error";
import { useAlert, type ApiErrorAlertOptions } from "./use_alert";

/** Shows each error once. Nobody hears of work that the page does by itself. */
export function useApiErrorAlert(
  reason: RequestReason,
  error: ApiError | undefined,
  options: ApiErrorAlertOptions = {},
): void {
  const { presentApiError } = useAlert();
  const present = useEffectEvent((failure: ApiError) => presentApiError(reason, failure, options));
  useEffect(() => {
    if (error && reason !== "backgroundAction") present(error);
  }, [reason, error]);
}
