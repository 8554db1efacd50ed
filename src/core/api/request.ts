import { INVALID_SESSION_CODES, type ApiResponseEnvelope } from "../records/errors";
import { BackendError, HttpError, ParseError } from "./api_error";
import { sendOnce } from "./deed_keys";
import { encodeForm, encodeQuery } from "./encoding";
import { exchange, watchVisit, type ExchangeOptions } from "./exchange";

/** What is undefined or null isn't sent. */
export type Params = object;

export interface RequestOptions extends ExchangeOptions {
  /** Parameters that stand in the address of a POST. */
  query?: Params;
  /** A file or form in place of the parameters. */
  body?: BodyInit;
  /**
   * Stands for what is being made as long as that is wanted: a form, a recording, or the id of a work that may outlive its
   * page. However often it is sent, and whatever it says by then, the service makes one thing of it.
   */
  of?: object | string;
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
  return get(path, params, { headers: { "idempotency-key": crypto.randomUUID() } });
}

/** Has the service do something, once: see `sendOnce`. */
export function post<Reply>(
  path: string,
  params?: Params | null,
  { query, body, of, headers, ...options }: RequestOptions = {},
): Promise<Reply> {
  const own = policy.params();
  const hasForm = body === undefined;
  const address = addQuery(path, hasForm ? query : { ...own, ...query });
  const init = { method: "POST", body: body ?? encodeForm({ ...own, ...params }) };
  const send = (key: string) => {
    const allHeaders = { "content-type": hasForm ? FORM : undefined, "idempotency-key": key, ...headers };
    return request<Reply>(address, init, { ...options, headers: allHeaders });
  };
  if (typeof of === "string") return send(of);
  // What the app adds to all says nothing about this one, and each try brings a new proof that a person sends it.
  const deed = `${addQuery(path, query)} ${encodeForm({ ...params, g_recaptcha_response: undefined })}`;
  return sendOnce(deed, send, of ?? (hasForm ? deed : {}));
}

async function request<Reply>(
  address: string,
  init: Pick<RequestInit, "method" | "body">,
  { movesNobody, ...options }: RequestOptions = {},
): Promise<Reply> {
  const isSameVisit = watchVisit();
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
    if (!movesNobody && isSameVisit()) {
      if (error instanceof HttpError && error.code === 403) {
        error.movesPerson = true;
        policy.onNoAccess();
      }
      if (error instanceof BackendError) {
        policy.onRefusal(error, headers);
        if (INVALID_SESSION_CODES.includes(error.code)) policy.onSessionEnd();
      }
    }
    throw error;
  }
}

function addQuery(path: string, params: Params = {}): string {
  const query = encodeQuery(params);
  return query ? `${path}${path.includes("?") ? "&" : "?"}${query}` : path;
}
