import type { LocalizationKey } from "../../strings";
import { DONE_LONG_AGO, INVALID_SESSION_CODES, type ErrorDict } from "../records/errors";

/** What a person can do about an error: try again, sign in again, change what they sent, or nothing. */
export type SuggestedAction = "retry" | "logout" | "edit" | "cancel";

/** Why a request runs: errors of background work show no alert, those of a page load offer to go back. */
export type RequestReason = "userAction" | "pageLoad" | "backgroundAction";

/** A text of ours by its key, or the service's own words. */
export type UiText = LocalizationKey | string;

/** Every failed request ends as one of these, with the words to show. */
export class ApiError extends Error {
  /** The HTTP status or the service's code; -1 when the request never got that far. */
  code?: number;
  suggestedAction?: SuggestedAction;
  uiTitle?: UiText;
  uiMessage?: UiText;
  uiSubmessage?: UiText;
  /** The code of a GraphQL error. */
  errorCode?: string;
  debugMessage?: string;
  underlyingError?: unknown;
  /** The person is being led elsewhere for it already, and needs no words. */
  movesPerson?: boolean;

  /** What it was about has been deleted. */
  get isGone(): boolean {
    return this.code === 404;
  }

  /** It has been deleted, or is no longer theirs to see. */
  get isOutOfReach(): boolean {
    return this.isGone || this.code === 403;
  }

  /** All is well, but for the answer, which nobody knows any more. */
  get isDone(): boolean {
    return this.code === DONE_LONG_AGO;
  }

  /** Something has come in between, and the same once more won't do either. */
  get isOvertaken(): boolean {
    return this.code === 409;
  }
}

/** The service refused, and says why. */
export class BackendError extends ApiError {
  constructor(readonly errorDict: ErrorDict) {
    super(JSON.stringify(errorDict));
    this.code = errorDict.error_code;
    this.suggestedAction = INVALID_SESSION_CODES.includes(errorDict.error_code) ? "logout" : "cancel";
    this.uiTitle = errorDict.error_title;
    this.uiMessage = errorDict.error_message;
    this.debugMessage = errorDict.error_debug_message;
  }
}

/** Something failed on this side of the service. */
class ClientError extends ApiError {
  constructor(failure: unknown, text: "clientNetworkError" | "clientRequestError" | "apiResponseParseError") {
    super(failure instanceof Error ? failure.message : String(failure));
    this.code = -1;
    this.suggestedAction = "retry";
    this.uiTitle = { i18nKey: `common:${text}Title` as const };
    this.uiMessage = { i18nKey: `common:${text}Message` as const };
    this.underlyingError = failure;
  }
}

export class ClientNetworkError extends ClientError {
  constructor(failure: unknown) {
    super(failure, "clientNetworkError");
  }
}

/** For callers that fail while they prepare a request. */
export class ClientRequestError extends ClientError {
  constructor(failure: unknown) {
    super(failure, "clientRequestError");
  }
}

export class ParseError extends ClientError {
  constructor(failure: unknown) {
    super(failure, "apiResponseParseError");
  }
}

/** Nobody waits for the reply any more: its account has gone, or the page that asked. Nobody needs to hear of it. */
export class OutdatedError extends ApiError {}

export class HttpError extends ApiError {
  constructor({ status, statusText }: { status: number; statusText: string }, action?: SuggestedAction) {
    super(`${status}: ${statusText}`);
    this.code = status;
    this.suggestedAction = action ?? (status >= 500 && status <= 599 ? "retry" : "cancel");
    if (action === "logout") {
      this.uiTitle = { i18nKey: "common:requireLoginErrorTitle" };
      this.uiMessage = { i18nKey: "common:requireLoginErrorMessage" };
    } else if (status === 503) {
      this.uiTitle = { i18nKey: "common:offlineErrorAlertTitle" };
    } else if (status === 403) {
      this.uiTitle = { i18nKey: "common:notAuthorizedErrorTitle" };
    } else if (status === 404) {
      this.uiTitle = { i18nKey: "common:notFoundErrorTitle" };
    } else {
      this.uiTitle = { i18nKey: "common:genericErrorTitle" };
      this.uiMessage = {
        i18nKey: "common:genericErrorMessage",
        values: { error: `${status} ${statusText}` },
      };
    }
  }
}

/** Whether it passes by itself, once there is a connection. Whether something sent may have arrived asks `isUnanswered`. */
export function isLineLost(error: unknown): error is ApiError {
  return error instanceof ClientNetworkError || (error instanceof HttpError && error.code === 503);
}
