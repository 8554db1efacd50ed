export interface ErrorDict {
  error_code: number;
  error_title: string;
  error_message: string;
  error_alert_button?: { title: string; action: string };
  is_warning?: boolean;
  [detail: string]: unknown;
}

/**
 * A refusal with words for the person. It goes out in the reply envelope with HTTP 200. The page goes by its code: with 404 what
 * it is about has gone, with 409 something has come in between, and with 400 people may correct what they said, which stays.
 */
export class ServiceError extends Error {
  readonly errorDict: ErrorDict;

  constructor(code: number, title: string, message = "", details: Partial<ErrorDict> = {}) {
    super(`${code}: ${title}`);
    this.errorDict = { error_code: code, error_title: title, error_message: message, ...details };
  }
}

/** A valid session that lacks the right: HTTP 403. */
export class NoAccess extends Error {}

/** An address or a record that isn't there, for replies that are files and not records: HTTP 404. */
export class NotFound extends Error {}

/** Said on purpose, unlike a failure. */
export function isRefusal(error: unknown): boolean {
  return [ServiceError, NoAccess, NotFound].some((refusal) => error instanceof refusal);
}

export function tooMuch(): ServiceError {
  return new ServiceError(413, "That is too much at once.");
}

const INVALID_SESSION = 610;

export function invalidSession(): ServiceError {
  return new ServiceError(INVALID_SESSION, "Please sign in again.", "You have been signed out.");
}
