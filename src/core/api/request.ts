import { INVALID_SESSION_CODES, type ApiResponseEnvelope } from "../records/errors";
import { BackendError, HttpError, OutdatedError, ParseError, type ApiError } from "./api_error";
import { pause } from "../network/pause";
import type { Fate } from "../records/fate";
import { doOnce, isUnanswered, type Deed, type DeedOptions, type Judgement } from "./do_once";
import { encodeForm, encodeQuery } from "./encoding";
import { currentVisit, exchange, type ExchangeOptions } from "./exchange";
import { lockForTabs } from "./lock_for_tabs";

/** What is undefined or null isn't sent. */
export type Params = object;

export interface RequestOptions extends ExchangeOptions, DeedOptions {
  /** Parameters that stand in the address of a POST. */
  query?: Params;
  /** A file or form in place of the parameters. */
  body?: BodyInit;
  /** A refusal that would lead elsewhere, for lack of access or of a session, is left to the caller. */
  movesNobody?: boolean;
}

/** What the app adds to every request, and does about refusals that concern the whole page. */
interface RequestPolicy {
  /** A caller's own parameter of the same name wins. */
  params(): Params;
  /** Their names in small letters. */
  headers(): Record<string, string>;
  /** The service has answered with a reason; `headers` are those that the request carried. */
  onRefusal(error: BackendError, headers: Record<string, string>): void;
  onNoAccess(): void;
  onSessionEnd(): void;
}

const NO_POLICY: RequestPolicy = {
  params: () => ({}),
  headers: () => ({}),
  onRefusal: () => {},
  onNoAccess: () => {},
  onSessionEnd: () => {},
};
let policy = NO_POLICY;

/** In place of the last one. */
export function setRequestPolicy(own: Partial<RequestPolicy>): void {
  policy = { ...NO_POLICY, ...own };
}

const FORM = "application/x-www-form-urlencoded; charset=UTF-8";

/** Asks our own service. Resolves to the reply, and rejects only with an `ApiError`. */
export function get<Reply>(path: string, params?: Params | null, options?: RequestOptions): Promise<Reply> {
  return request(addQuery(path, { ...policy.params(), ...params }), { method: "GET" }, options);
}

/** For a GET that does something, such as sending a mail: when its reply is lost, it is still done once. */
export function getOnce<Reply>(path: string, params?: Params | null): Promise<Reply> {
  return doOnce(
    ({ key, visit }) => get(path, params, { visit, headers: { "idempotency-key": key } }),
    askForFate,
  );
}

/** Has the service do something, once: see `doOnce`. */
export function post<Reply>(
  path: string,
  params?: Params | null,
  { query, body, headers, ...options }: RequestOptions & Judgement<Reply> = {},
): Promise<Reply> {
  // All of this moment: later somebody else may have come.
  const own = policy.params();
  const ownHeaders = policy.headers();
  const hasForm = body === undefined;
  const address = addQuery(path, hasForm ? query : { ...own, ...query });
  const init = { method: "POST", body: body ?? encodeForm({ ...own, ...params }) };
  const type = hasForm ? FORM : undefined;
  const send = ({ key, visit, isLate }: Deed) => {
    const allHeaders = { ...ownHeaders, "content-type": type, "idempotency-key": key, ...headers };
    return request<Reply>(address, init, {
      ...options,
      visit,
      isLate,
      triesOnce: options.endsSession,
      headers: allHeaders,
    });
  };
  const outcome = doOnce(send, askForFate, options);
  if (options.key) void lockForTabs(nameOf(options.key), () => outcome.catch(() => {}));
  return outcome;
}

/** Work with a key of its own is locked while its page sends it, also for other places of that page. */
const nameOf = (key: string) => `sent:${key}`;

/**
 * Whether something arrived of which the page that sent it has never heard. That is asked only once it has given up, or has
 * ended: what hasn't arrived by then never will, unless it `mayStillCome`.
 */
export async function hasArrived(key: string, mayStillCome = false): Promise<boolean> {
  await lockForTabs(nameOf(key), () => {});
  for (;;) {
    try {
      const { fate } = await askForFate({ key, visit: currentVisit() }, mayStillCome);
      if (fate !== "at work") return fate === "done";
    } catch (error) {
      if ((error as ApiError).isDone) return true;
      if (!isUnanswered(error) && !(error instanceof OutdatedError)) throw error;
    }
    await pause(1000);
  }
}

const FATE_PATIENCE_MS = 5000;

/** What has become of something that was sent under a key. */
export function askForFate({ key, visit }: Deed, mayStillCome = false): Promise<Fate> {
  return request(
    "/api/deed/fate",
    { method: "POST", body: encodeForm({ may_still_come: mayStillCome }) },
    {
      visit,
      headers: { "content-type": FORM, "idempotency-key": key },
      signal: AbortSignal.timeout(FATE_PATIENCE_MS),
      movesNobody: true,
    },
  );
}

async function request<Reply>(
  address: string,
  init: Pick<RequestInit, "method" | "body">,
  { movesNobody, isLate, ...options }: RequestOptions & Pick<Deed, "isLate"> = {},
): Promise<Reply> {
  const { visit = currentVisit() } = options;
  const headers = policy.headers();
  try {
    const envelope = await exchange<ApiResponseEnvelope<Reply> | null>(address, init, {
      ...options,
      headers: { ...headers, ...options.headers },
    });
    // Some have nothing to say but that it is done, which mustn't look like a failure.
    if (envelope?.status === "OK") return (envelope.response ?? {}) as Reply;
    throw envelope?.error_dict
      ? new BackendError(envelope.error_dict)
      : new ParseError("The reply has no content.");
  } catch (error) {
    // What an earlier account may not see says nothing about this one, nor does the end of its session.
    if (!movesNobody && visit.lasts) {
      if (error instanceof HttpError && error.code === 403) {
        // Whoever has gone on is told what it is about, and stays where they are.
        if (isLate) error.uiTitle = { i18nKey: "common:lateRefusal" };
        else {
          error.movesPerson = true;
          policy.onNoAccess();
        }
      }
      if (error instanceof BackendError) {
        policy.onRefusal(error, headers);
        if (INVALID_SESSION_CODES.includes(error.code)) policy.onSessionEnd();
      }
    }
    throw error;
  }
}

export function addQuery(path: string, params: Params = {}): string {
  const query = encodeQuery(params);
  return query ? `${path}${path.includes("?") ? "&" : "?"}${query}` : path;
}
