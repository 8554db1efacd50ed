import { useCallback, useEffect, useRef, useState } from "react";
import { LatestOnly } from "../utils/latest_only";
import type { RequestReason, SuggestedAction } from "./api_error";
import { showErrorOnHost } from "./host_error_alert";
import { type ApiResult, constructPayload, type Params, request, type RequestOptions } from "./rest_client";

/** A failed result brings along what alerts need. */
export type RequestResult<Result> = ApiResult<Result> & {
  retryHandler?(): void;
  onDismissError?(action: SuggestedAction): void;
};

export interface RequestRun<Result, Extras extends unknown[] = []> {
  run(...extras: Extras): void;
  /** What the last run that ended has brought; it stays while the next one is under way. */
  data?: RequestResult<Result>;
  isLoading: boolean;
}

type Extras = [
  params?: Params,
  headers?: Record<string, string>,
  settings?: RequestInit,
  body?: RequestOptions["body"],
];

/** Sends nothing until `run` is called; its arguments add to the options. */
export function useGet<Result>(
  path: string,
  options?: Params | RequestOptions,
  reason?: RequestReason,
  onDismiss?: (action: SuggestedAction) => void,
): RequestRun<Result, Extras> {
  return useRequest(path, constructPayload("GET", options), reason, onDismiss);
}

export function usePost<Result>(
  path: string,
  options?: Params | RequestOptions,
  reason?: RequestReason,
  onDismiss?: (action: SuggestedAction) => void,
): RequestRun<Result, Extras> {
  return useRequest(path, constructPayload("POST", options), reason, onDismiss);
}

function useRequest<Result>(
  path: string,
  options: RequestOptions,
  reason: RequestReason = "userAction",
  onDismiss?: (action: SuggestedAction) => void,
): RequestRun<Result, Extras> {
  const requestRun = useLatestRun<Result, Extras>(
    (params, headers, settings, body) =>
      request<Result>(path, {
        ...options,
        params: withoutUndefined({ ...options.params, ...params }),
        customHeaders: { ...options.customHeaders, ...headers },
        customConfig: { ...options.customConfig, ...settings },
        body: body ?? options.body,
      }),
    // Headers and settings were those of one run.
    ([params, , , body]) => [params, undefined, undefined, body],
    onDismiss,
  );
  const { data } = requestRun;
  useEffect(() => {
    if (!data?.error) return;
    void showErrorOnHost(data.error, reason).then((action) => {
      if (!action) return;
      if (action === "retry") data.retryHandler?.();
      data.onDismissError?.(action);
    });
    // Once for each failure, whatever else changes.
    // oxlint-disable-next-line react/exhaustive-deps
  }, [data]);
  return requestRun;
}

/** Runs a request on demand; only the latest run counts, and none after the component is gone. */
export function useLatestRun<Result, Extras extends unknown[]>(
  send: (...extras: Extras) => Promise<ApiResult<Result>>,
  getRetryExtras: (extras: Extras) => Extras,
  onDismiss?: (action: SuggestedAction) => void,
): RequestRun<Result, Extras> {
  const [state, setState] = useState<{ data?: RequestResult<Result>; isLoading: boolean }>({
    isLoading: false,
  });
  const [runs] = useState(() => new LatestOnly());
  const latest = useRef({ send, onDismiss });
  useEffect(() => {
    latest.current = { send, onDismiss };
  });
  useEffect(() => () => runs.cancel(), [runs]);

  const run = useCallback(
    function start(...extras: Extras): void {
      const isLatest = runs.start();
      setState(({ data }) => ({ data, isLoading: true }));
      void latest.current.send(...extras).then((result) => {
        if (!isLatest()) return;
        const help = {
          retryHandler: () => start(...getRetryExtras(extras)),
          onDismissError: (action: SuggestedAction) => {
            if (action !== "retry") latest.current.onDismiss?.(action);
          },
        };
        setState({ data: result.error ? { ...result, ...help } : result, isLoading: false });
      });
    },
    // oxlint-disable-next-line react/exhaustive-deps -- Always the same function.
    [runs],
  );
  return { run, ...state };
}

/** Forms of the console hand over the word for what they don't have. */
function withoutUndefined(params: Params): Params {
  return Object.fromEntries(
    Object.entries(params).filter(([, value]) => value !== undefined && value !== "undefined"),
  );
}
