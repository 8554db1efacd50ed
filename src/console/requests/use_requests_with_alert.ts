/*
 * Hooks that send a request and show its error in an alert on the caller's behalf. Both take a run
 * from a shared hook, hand its `data` to an inner hook that feeds the alert, and return the run to
 * the caller.
 */
import type { RequestReason, SuggestedAction } from "../../core/api/api_error";
import { gqlPost, type GqlRequest } from "../../core/api/gql_post";
import type { Params, RequestOptions } from "../../core/api/rest_client";
import { type RequestRun, useLatestRun, usePost } from "../../core/api/use_request";
import { useApiErrorAlert } from "../../design/alerts/use_api_error_alert";

/** Sends a GraphQL request whenever `run` is called, and shows its errors itself. */
export function useGqlQuery<Result>(
  request: GqlRequest,
  reason: RequestReason = "userAction",
  onDismiss?: (action: SuggestedAction) => void,
  wholeData = false,
): RequestRun<Result> {
  const run = useLatestRun<Result, []>(
    () => gqlPost(request, wholeData),
    () => [],
    onDismiss,
  );
  useRunAlert(run, reason);
  return run;
}

export function usePostWithErrorAlert<Result>(
  path: string,
  options?: Params | RequestOptions,
  reason: RequestReason = "userAction",
  onDismiss?: (action: SuggestedAction) => void,
) {
  const run = usePost<Result>(path, options, reason, onDismiss);
  useRunAlert(run, reason);
  return run;
}

/**
 * While a run has no `data`, the error and the retry handler are both undefined.
 */
function useRunAlert({ data }: Pick<RequestRun<unknown>, "data">, reason: RequestReason): void {
  useApiErrorAlert(reason, data?.error, {
    retryHandler: data?.retryHandler,
    // The button that closed the alert is passed on as the suggested action, so `onDismiss` learns
    // which one it was.
    onClose: (button) => data?.onDismissError?.(button as SuggestedAction),
  });
}
