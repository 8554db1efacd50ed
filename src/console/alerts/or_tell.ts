import {
  ApiError,
  BackendError,
  HttpError,
  isLineLost,
  OutdatedError,
  ParseError,
} from "../../core/api/api_error";
import { toErrorDict } from "../../core/api/error_dict";
import { nextChance } from "../../core/network/next_chance";
import type { ErrorDict } from "../../core/records/errors";
import type { Loaded } from "../../core/store/loaded";
import { captureException } from "../../core/tracking/error_reporting";
import { offlineWords, tellFailure } from "../../design/dialogs/tell_failure";

const WENT_WRONG = "Sorry, something went wrong. Please try again.";

type Teller = (error: ErrorDict) => Promise<void> | undefined;

let tell: Teller = tellFailure;

/** Who runs the page may do more about some failures than tell them. Answers what ends that. */
export function tellFailuresWith(own: Teller): () => void {
  tell = own;
  return () => {
    if (tell === own) tell = tellFailure;
  };
}

/**
 * Resolves to the reply, or to nothing when the request has failed and the person has been told:
 *
 *     const reply = await orTell(post<ApprovalReply>("/api/class/…", params));
 *     if (!reply) return;
 */
export async function orTell<Reply>(request: Promise<Reply>): Promise<Reply | undefined> {
  try {
    return await request;
  } catch (error) {
    void tellError(error);
    return undefined;
  }
}

/**
 * For what belongs to a page, and no `Loaded` holds. A failure that may pass is told once, and it is asked for again until
 * it comes. Rejects when it is refused, or nobody waits any more.
 */
export async function untilItComes<Reply>(
  request: () => Promise<Reply>,
  signal: AbortSignal,
): Promise<Reply> {
  for (let failures = 1; ; failures++) {
    try {
      return await request();
    } catch (error) {
      // Whoever has gone on would read of it where nothing is wrong.
      if (signal.aborted) throw new OutdatedError();
      if (!(error instanceof ApiError) || error.suggestedAction !== "retry") throw error;
      if (failures === 1) void tellError(error);
      await nextChance(failures, signal);
      if (signal.aborted) throw new OutdatedError();
    }
  }
}

/** For a press that needs what a `Loaded` holds: what didn't come is asked for again. */
export async function bringOrTell<Value>(loaded: Loaded<Value>): Promise<Value | undefined> {
  const value = await loaded.ensure();
  if (value === undefined && loaded.error) void tellError(loaded.error);
  return value;
}

/** For what was caught. Resolves when the person has closed the alert, if there was something to tell. */
export async function tellError(error: unknown): Promise<void> {
  if (error instanceof OutdatedError) return;
  if (!(error instanceof ApiError)) {
    // A fault of our own, which the logs want to hear of.
    console.error(error);
    captureException(error);
  }
  await tell(errorWords(error));
}

/** A failure in the words of the console; those of the service stand as they are. */
export function errorWords(error: unknown): ErrorDict {
  if (error instanceof BackendError) return error.errorDict;
  if (isLineLost(error)) {
    return { ...offlineWords(), status_code: error.code };
  }
  if (error instanceof ApiError && error.movesPerson) return { status_code: error.code };
  if (error instanceof HttpError && error.code !== 403) {
    return { error_title: `${error.code} Status Code`, error_message: WENT_WRONG };
  }
  if (error instanceof ApiError && !(error instanceof ParseError)) return toErrorDict(error);
  return { error_message: WENT_WRONG };
}
