import { takeReply } from "./ahead";
import { isIOSWebviewApp } from "../environment/environment";
import { rateLimiter } from "../utils/rate_limiter";
import { ClientNetworkError, HttpError, OutdatedError, ParseError } from "./api_error";
import { SilenceError, transfer, type TransferProgress } from "./transfer";

/** For whom requests speak. */
interface Identity {
  authToken?: string;
  personId?: string;
}

export interface ExchangeOptions {
  /** Once somebody has left the screen that asked, or taken back what they sent, the request ends. */
  signal?: AbortSignal;
  /** Their names in small letters. */
  headers?: Record<string, string | undefined>;
  /** For what must arrive although the page closes. */
  keepalive?: boolean;
  /** The reply matters whoever uses the page by then: to uploads, to a sign-out, to requests with a token of their own. */
  outlivesAccount?: boolean;
  /** It goes out again only when its sender says so: something else may have to arrive before it. */
  triesOnce?: boolean;
  /** How far a file is on its way up. */
  onProgress?: (progress: TransferProgress) => void;
  /** In which somebody pressed: it goes out in their name, whenever that is. Questions are those of the moment. */
  visit?: Visit;
}

const RETRY_MS = 150;
const OWN_ADDRESS = /^\/(api\/|kv2_gql\b)/;

let readIdentity = (): Identity => ({});

/** The account store names itself here, so that requests needn't know it. */
export function identifyRequests(reader: () => Identity): void {
  readIdentity = reader;
}

/** From when somebody comes until somebody else does. */
class Visit {
  #atTheEnd?: Identity;

  get lasts(): boolean {
    return this === visit;
  }

  /** Tokens are renewed, so it isn't the one of the beginning. */
  get identity(): Identity {
    return this.#atTheEnd ?? readIdentity();
  }

  get bearer(): string | undefined {
    const { authToken } = this.identity;
    return authToken && `Bearer ${authToken}`;
  }

  end(): void {
    this.#atTheEnd = readIdentity();
  }
}

export type { Visit };

let visit = new Visit();
let questions = 0;

export const currentVisit = (): Visit => visit;
export const identity = (): Identity => visit.identity;

/** Somebody else follows: replies to what was asked or sent until now reach nobody. */
export function startVisit(): void {
  visit.end();
  visit = new Visit();
  dropQuestions();
}

/** The screens that asked are gone, and their person has only gone on: what they have sent still concerns them. */
export function dropQuestions(): void {
  questions++;
}

/** Answers whether the visit of this moment still lasts, whenever asked. */
export function watchVisit(): () => boolean {
  const mine = visit;
  return () => mine.lasts;
}

function watchQuestion(): () => boolean {
  const mine = questions;
  return () => mine === questions;
}

// Who has gone catches nothing. That is no fault, of which the logs would want to hear.
globalThis.window?.addEventListener(
  "unhandledrejection",
  (event) => {
    if (!(event.reason instanceof OutdatedError)) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  },
  true,
);

/** Requests that leave the web view of the iOS app in one burst get lost. */
const waitForTurn = rateLimiter(() => Promise.resolve(), 200);

/**
 * Sends a request to our own service, the only one that ever gets the token, and reads the whole reply. It leaves at
 * once: whoever signs out may close the page in the same moment.
 */
export async function exchange<Reply>(
  address: string,
  { method, body }: Pick<RequestInit, "method" | "body">,
  { signal, headers = {}, keepalive, outlivesAccount, onProgress, triesOnce, visit: sentIn }: ExchangeOptions,
): Promise<Reply> {
  // An address of anybody else would take the token along.
  if (!OWN_ADDRESS.test(address)) throw new Error(`This is only for our own service: ${address}`);
  // What was sent in a visit is wanted by whoever sends it.
  const isAwaited = outlivesAccount || sentIn ? () => true : watchQuestion();
  const isWanted = () => !signal?.aborted && isAwaited();
  const given = Object.entries({ authorization: (sentIn ?? visit).bearer, ...headers });
  const init: RequestInit = {
    method,
    body,
    signal,
    keepalive,
    headers: given.filter((entry): entry is [string, string] => Boolean(entry[1])),
  };
  let reply: Awaited<ReturnType<typeof reach>>;
  try {
    if (method === "POST" && isIOSWebviewApp()) await waitForTurn();
    // A large file may have arrived, which `doOnce` asks first.
    reply = await reach(address, init, onProgress, triesOnce || body instanceof Blob);
  } catch (failure) {
    throw isWanted() ? new ClientNetworkError(failure) : new OutdatedError();
  }
  if (!isWanted()) throw new OutdatedError();
  if (!reply.ok) throw new HttpError(reply);
  try {
    return JSON.parse(reply.text) as Reply;
  } catch (failure) {
    throw new ParseError(failure);
  }
}

/**
 * Tries again when no reply came, or only a part of it; one that reports an error stands. Who has waited for a line that
 * hangs is told.
 */
async function reach(
  address: string,
  init: RequestInit,
  onProgress: ExchangeOptions["onProgress"],
  isLastTry: boolean,
): ReturnType<typeof transfer> {
  try {
    return await (takeReply(address, init) ?? transfer(address, init, onProgress));
  } catch (failure) {
    if (
      isLastTry ||
      failure instanceof SilenceError ||
      init.signal?.aborted ||
      globalThis.navigator?.onLine === false
    ) {
      throw failure;
    }
    await new Promise((done) => setTimeout(done, RETRY_MS));
    return reach(address, init, onProgress, true);
  }
}
