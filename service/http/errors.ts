export interface ErrorDict {
  error_code: number;
  error_title: string;
  error_message: string;
  error_alert_button?: { title: string; action: string };
  is_warning?: boolean;
  [detail: string]: unknown;
}

/** A refusal with words for the person. It goes out in the reply envelope with HTTP 200. The page goes by its code. */
export class ServiceError extends Error {
  readonly errorDict: ErrorDict;

  constructor(code: number, title: string, message = "", details: Partial<ErrorDict> = {}) {
    super(`${code}: ${title}`);
    this.errorDict = { error_code: code, error_title: title, error_message: message, ...details };
  }
}

type Words = [title: string, message?: string, details?: Partial<ErrorDict>];

/** People may correct what they said: it stays in its field. */
export const refused = (...words: Words) => new ServiceError(400, ...words);

/** What it is about isn't there, or no more. */
export const gone = (...words: Words) => new ServiceError(404, ...words);

/** Something has come in between. */
export const overtaken = (...words: Words) => new ServiceError(409, ...words);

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
