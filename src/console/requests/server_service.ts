import { runInAction } from "mobx";
import { accountStore } from "../../core/account/account_store";
import { settingsStore } from "../../core/api/settings";
import { isIOSWebviewApp } from "../../core/environment/environment";
import type { NativeAppConfig } from "../../core/host/native_app_config";
import { INVALID_SESSION_CODES, type ApiResponseEnvelope, type ErrorDict } from "../../core/records/errors";
import { rateLimiter } from "../../core/utils/rate_limiter";
import { offlineWords } from "../alerts/failure_alert";
import { watchConsole } from "../lifetime";
import { utilService } from "../utils/util_service";
import { encodeForm, encodeQuery } from "./encoding";
import { ServerRequest } from "./server_request";

export type ServerParams = Record<string, unknown>;
type OnSuccess<Response> = (response: Response) => void;
type OnFailure = (error: ErrorDict) => void;

interface Outcome<Response> {
  response?: Response;
  error?: ErrorDict;
  /** The service itself said no, in its own words. */
  isRefusal?: boolean;
}

const LOGOUT = "/api/auth/logout";
const TOKEN_CHECK = "/api/auth/is_token_valid";
const FORM = "application/x-www-form-urlencoded; charset=UTF-8";
const WENT_WRONG = "Sorry, something went wrong. Please try again.";

/**
 * The console's way to the service. Both callbacks run as MobX actions. Without one for failures, the person sees the
 * service's own words in an alert; pass `handleRequestErrorSilently` of `utilService` where nobody needs to know.
 */
export class ServerService {
  #configureParams: ((params: ServerParams) => void) | null = null;
  #configureHeaders: ((headers: Record<string, string>) => void) | null = null;
  #onLogout: (() => void) | null = null;
  #onAuthError: (() => void) | null = null;
  #onApiError: ((error: ErrorDict, request: ServerRequest) => boolean) | null = null;
  /** Requests that leave the iOS web view in one burst get lost. */
  readonly #waitForTurn = rateLimiter(() => Promise.resolve(), 200);

  makeGetRequest<Response = unknown>(
    url: string,
    params: ServerParams | null | undefined,
    onSuccess: OnSuccess<Response>,
    onFailure?: OnFailure,
  ): ServerRequest<Response> {
    const address = addQuery(url, this.addAccountParams(params));
    return this.#send(url, address, { headers: this.#headers(url) }, onSuccess, onFailure);
  }

  makePostRequest<Response = unknown>(
    url: string,
    params?: ServerParams | null,
    onSuccess?: OnSuccess<Response>,
    onFailure?: OnFailure,
  ): ServerRequest<Response> {
    const request: RequestInit = {
      method: "POST",
      headers: { ...this.#headers(url), "Content-Type": FORM },
      body: encodeForm(this.addAccountParams(params)),
      // Whoever signs out may close or reload the page at once.
      keepalive: url === LOGOUT,
    };
    return this.#send(url, url, request, onSuccess, onFailure);
  }

  /** An empty header isn't sent: the browser writes the type of a multipart form itself. */
  makeUploadRequest<Response = unknown>(
    url: string,
    body: Blob | FormData | ArrayBuffer,
    params: ServerParams | null | undefined,
    headers: Record<string, string>,
    onSuccess?: OnSuccess<Response>,
    onFailure?: OnFailure,
  ): ServerRequest<Response> {
    const given = Object.entries({ ...this.#headers(url), ...headers }).filter(([, value]) => value);
    const request: RequestInit = { method: "POST", headers: given, body };
    return this.#send(url, addQuery(url, this.addAccountParams(params)), request, onSuccess, onFailure);
  }

  /** The caller's parameters win. */
  addAccountParams(params?: ServerParams | null): ServerParams {
    // Seconds, positive in the east.
    const accountParams: ServerParams = { _tz_offset: new Date().getTimezoneOffset() * -60 };
    this.#configureParams?.(accountParams);
    return { ...accountParams, ...params };
  }

  setConfigureAccountParamsCallback(callback: ((params: ServerParams) => void) | null): void {
    this.#configureParams = callback;
  }

  setConfigureAccountHeadersCallback(callback: ((headers: Record<string, string>) => void) | null): void {
    this.#configureHeaders = callback;
  }

  setLogoutCallback(callback: (() => void) | null): void {
    this.#onLogout = callback;
  }

  setHandleAuthErrorCallback(callback: (() => void) | null): void {
    this.#onAuthError = callback;
  }

  /** Hears every refusal of the service; true keeps it from the caller. */
  setAPIErrorCallback(callback: ((error: ErrorDict, request: ServerRequest) => boolean) | null): void {
    this.#onApiError = callback;
  }

  /** Ends the session at the service, with the token of this moment, and clears up here without waiting for it. */
  logout(reason?: string): void {
    if (!this.#onLogout) return;
    this.makePostRequest(
      LOGOUT,
      { reason },
      () => {},
      () => {},
    );
    this.#onLogout();
  }

  handleAuthError(): void {
    this.#onAuthError?.();
  }

  /** What the phone app says of itself; null in a browser. */
  get mobileAppConfig(): NativeAppConfig | null {
    return settingsStore.nativeAppConfig ?? null;
  }

  isFamilyApp(): boolean {
    return this.mobileAppConfig?.isFamilyApp ?? false;
  }

  isKindleFire(): boolean {
    return this.mobileAppConfig?.isKindleFire ?? false;
  }

  /** Only our own service ever gets the token. */
  #headers(url: string): Record<string, string> {
    const { authToken } = accountStore;
    const headers: Record<string, string> = {};
    if (authToken && url.startsWith("/api/")) headers.Authorization = `Bearer ${authToken}`;
    this.#configureHeaders?.(headers);
    return headers;
  }

  #send<Response>(
    url: string,
    address: string,
    init: RequestInit,
    onSuccess?: OnSuccess<Response>,
    onFailure: OnFailure = (error) => void utilService.handleRequestError(error),
  ): ServerRequest<Response> {
    const request = new ServerRequest<Response>(url, accountStore.authToken);
    // What is on its way when the console ends still arrives at the service, but nobody waits for the answer.
    const runsOn = watchConsole();
    void this.#exchange<Response>(request, address, init).then(({ response, error, isRefusal }) =>
      runInAction(() => {
        request.isLoading = false;
        if (request.isCancelled || !runsOn()) return;
        if (!error) {
          request.response = response as Response;
          onSuccess?.(response as Response);
          return;
        }
        request.errorDict = error;
        // What an earlier account may not see says nothing about this one, nor does the end of its session.
        const isCurrent = request.authToken === accountStore.authToken;
        if (error.status_code === 403 && isCurrent) this.handleAuthError();
        if (isRefusal && (url === LOGOUT || this.#onApiError?.(error, request))) return;
        const { error_code } = error;
        onFailure(isCurrent || !INVALID_SESSION_CODES.includes(error_code) ? error : { error_code });
      }),
    );
    return request;
  }

  async #exchange<Response>(
    { url, signal }: ServerRequest,
    address: string,
    init: RequestInit,
  ): Promise<Outcome<Response>> {
    let reply: globalThis.Response;
    try {
      if (init.method && isIOSWebviewApp()) await this.#waitForTurn();
      reply = await fetch(address, { ...init, signal });
    } catch {
      return { error: offline(-1, url) };
    }
    const { status } = reply;
    if (status === 503) return { error: offline(status, url) };
    // Without words, since the person is being moved away already.
    if (status === 403 && url !== TOKEN_CHECK && url !== LOGOUT) return { error: { status_code: status } };
    if (!reply.ok) return { error: { error_title: `${status} Status Code`, error_message: WENT_WRONG } };
    const envelope = (await reply.json().catch(() => null)) as ApiResponseEnvelope<Response> | null;
    if (envelope?.status === "OK") return { response: envelope.response };
    if (envelope?.error_dict) return { error: envelope.error_dict, isRefusal: true };
    return { error: { error_message: WENT_WRONG } };
  }
}

function addQuery(url: string, params: ServerParams): string {
  return `${url}${url.includes("?") ? "&" : "?"}${encodeQuery(params)}`;
}

function offline(status_code: number, url: string): ErrorDict {
  return { ...offlineWords(), status_code, url };
}

export const serverService = new ServerService();
