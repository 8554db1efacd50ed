/** How the service says what went wrong, in its own words. */
export interface ErrorDict {
  error_code: number;
  error_title?: string;
  error_message?: string;
  error_debug_message?: string;
  error_alert_button?: { title: string; action: string };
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
