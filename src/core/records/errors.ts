/** How the service says what went wrong, in its own words. The console tells of a missing connection in the same form. */
export interface ErrorDict {
  /** Absent when the service never spoke. */
  error_code?: number;
  error_title?: string;
  error_message?: string;
  error_debug_message?: string;
  /** With the action "continue" the request may be sent again, which then passes. */
  error_alert_button?: { title: string; action: string; is_destructive?: boolean };
  is_warning?: boolean;
  /** Of HTTP, or -1 without any reply. */
  status_code?: number;
  url?: string;
  [detail: string]: unknown;
}

/** The reply of every address under /api/. */
export interface ApiResponseEnvelope<Response> {
  /** "OK" comes with a response, all else with an error. */
  status: string;
  response?: Response;
  error_dict?: ErrorDict;
}

/** The codes of a session that no longer holds: the person must sign in again. */
export const INVALID_SESSION_CODES: readonly (number | undefined)[] = [610, 611];

/** It has been done, but so long ago that nobody knows the answer any more: screens show how it is now. */
export const DONE_LONG_AGO = 709;

export const WRONG_PASSWORD = 900;
/**
 * Within a learning platform another account may do better: the password was wrong, somebody else uses the account, or
 * it isn't for what the person came for.
 */
export const NEEDS_OTHER_ACCOUNT: readonly (number | undefined)[] = [WRONG_PASSWORD, 1201, 1218];

/** A window event by which code without a screen has an error shown; its detail is an `ErrorDict`. */
export const UTIL_SERVICE_HANDLE_REQUEST_ERROR = "angular.utilService.handleRequestError";
