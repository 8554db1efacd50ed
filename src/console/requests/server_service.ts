/*
 * Wraps promise-based requests in success and failure callbacks and hands back at once a
 * `ServerRequest` whose observable fields a screen can watch. The GET and POST methods only supply
 * the function that sends; one shared private method starts it, stores the outcome on the request
 * and then calls back. The questions about the phone app read the settings store and answer false
 * where it has no native configuration.
 */
import { runInAction } from "mobx";
import { accountStore } from "../../core/account/account_store";
import { OutdatedError } from "../../core/api/api_error";
import { get, post, type RequestOptions } from "../../core/api/request";
import { settingsStore } from "../../core/api/settings";
import type { NativeAppConfig } from "../../core/host/native_app_config";
import type { ErrorDict } from "../../core/records/errors";
import { errorWords } from "../alerts/or_tell";
import { watchConsole } from "../lifetime";
import { utilService } from "../utils/util_service";
import { ServerRequest } from "./server_request";

export type ServerParams = Record<string, unknown>;
type OnSuccess<Response> = (response: Response) => void;
type OnFailure = (error: ErrorDict) => void;

/** Callbacks around `get` and `post`, for screens that still know requests by them. New ones use the promises. */
export class ServerService {
  makeGetRequest<Response = unknown>(
    url: string,
    params: ServerParams | null | undefined,
    onSuccess: OnSuccess<Response>,
    onFailure?: OnFailure,
  ): ServerRequest<Response> {
    return this.#follow(url, (options) => get(url, params, options), onSuccess, onFailure);
  }

  makePostRequest<Response = unknown>(
    url: string,
    params?: ServerParams | null,
    onSuccess?: OnSuccess<Response>,
    onFailure?: OnFailure,
  ): ServerRequest<Response> {
    return this.#follow(url, (options) => post(url, params, options), onSuccess, onFailure);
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

  #follow<Response>(
    url: string,
    send: (options: RequestOptions) => Promise<Response>,
    onSuccess?: OnSuccess<Response>,
    onFailure: OnFailure = (error) => void utilService.handleRequestError(error),
  ): ServerRequest<Response> {
    // Keeps the token of this moment, so that it can still be compared once the store holds
    // another.
    const request = new ServerRequest<Response>(url, accountStore.authToken);
    // Asked when the request starts, not when it ends, so that the answer concerns the console
    // that sent it.
    const runsOn = watchConsole();
    const finish = (result: Partial<ServerRequest<Response>>, tell: () => void) =>
      runInAction(() => {
        // Runs for cancelled requests too, and before `tell`: a callback already finds the result
        // in place and `isLoading` false. The surrounding action lets observers see both changes
        // together.
        Object.assign(request, result, { isLoading: false });
        if (!request.isCancelled && runsOn()) tell();
      });
    // Both handlers go into one `then`, so an error thrown by `onSuccess` isn't passed on to
    // `onFailure` as if the request had failed.
    void send({ signal: request.signal }).then(
      (response) => finish({ response }, () => onSuccess?.(response)),
      (error: unknown) => {
        // Without words nobody is told, but spinners end.
        const errorDict = error instanceof OutdatedError ? {} : errorWords(error);
        finish({ errorDict }, () => onFailure(errorDict));
      },
    );
    return request;
  }
}

export const serverService = new ServerService();
