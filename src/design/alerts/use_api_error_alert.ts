import { useEffect, useEffectEvent } from "react";
import type { ApiError, RequestReason } from "../../core/api/api_error";
import { tellApiError } from "../dialogs/tell_api_error";

interface Options {
  retryHandler?: () => void;
  onClose?: (buttonId: string) => void;
}

/** For components that still hold the error of a request; others tell it where they catch it. */
export function useApiErrorAlert(
  reason: RequestReason,
  error: ApiError | undefined,
  { retryHandler, onClose }: Options = {},
): void {
  const present = useEffectEvent(async (failure: ApiError) => {
    const action = await tellApiError(failure, { isPageLoad: reason === "pageLoad", retry: retryHandler });
    if (action) onClose?.(action);
  });
  useEffect(() => {
    if (error && reason !== "backgroundAction") void present(error);
  }, [reason, error]);
}
