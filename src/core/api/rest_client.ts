import type { TokenValidity } from "../records/account";
import type { ApiResponseEnvelope } from "../records/errors";
import { ApiError, BackendError, ClientNetworkError, HttpError, ParseError } from "./api_error";
import { identity } from "./exchange";

export type Params = Record<string, unknown>;

export interface RequestOptions {
  /** Go into the address; undefined ones are left out. */
  params?: Params;
  /** JSON text or a form; only for POST. */
  body?: string | FormData | URLSearchParams;
  method?: "GET" | "POST";
  customHeaders?: Record<string, string>;
  customConfig?: RequestInit;
}

/** Requests never throw: they end in a result or in an error that carries its own texts. */
export type ApiResult<Result> =
  | { result: Result; error?: undefined; extensions?: unknown }
  | { result?: undefined; error: ApiError; extensions?: undefined };

const GRAPHQL_PATH = "/kv2_gql";
const TOKEN_CHECK_PATH = "/api/auth/is_token_valid";

export function get<Result>(path: string, options?: Params | RequestOptions): Promise<ApiResult<Result>> {
  return request(path, constructPayload("GET", options));
}

export function post<Result>(path: string, options?: Params | RequestOptions): Promise<ApiResult<Result>> {
  return request(path, constructPayload("POST", options));
}

/** What `get` and `post` do with whole options. */
export async function request<Result>(path: string, options: RequestOptions): Promise<ApiResult<Result>> {
  try {
    const reply = await api<ApiResponseEnvelope<Result> | null>(path, options);
    if (reply?.status === "OK") return { result: reply.response as Result };
    throw reply?.error_dict
      ? new BackendError(reply.error_dict)
      : new ParseError("The reply has no content.");
  } catch (error) {
    console.error(`API request \`${path}\` failed:`, error);
    return { error: error as ApiError };
  }
}

/** Callers pass either whole options or just the parameters. */
export function constructPayload(method: "GET" | "POST", options?: Params | RequestOptions): RequestOptions {
  if (!options) return { method };
  return looksLikeAnApiPayload(options) ? { method, ...options } : { method, params: options as Params };
}

export function looksLikeAnApiPayload(options: Params | RequestOptions): options is RequestOptions {
  return ["params", "method", "body", "customHeaders"].some((member) => member in options);
}

/** Sends a request to our own service, the only one that ever gets the token, and reads the whole reply. */
export async function api<Reply>(path: string, options: RequestOptions): Promise<Reply> {
  const isGraphql = path.includes(GRAPHQL_PATH);
  if (!isGraphql && !path.startsWith("/api/")) {
    throw new Error(`use fetch instead of api for non-api requests (${path})`);
  }
  const { method = "GET", body, customHeaders, customConfig } = options;
  if (body && method !== "POST") throw new Error(`Can't send body with ${method} request`);

  const { authToken, personId } = identity();
  const headers = new Headers();
  // The browser itself describes forms.
  if (!(body instanceof FormData || body instanceof URLSearchParams)) {
    headers.set("content-type", "application/json; charset=utf-8");
  }
  if (authToken) headers.set("authorization", `Bearer ${authToken}`);

  const params = { ...options.params };
  const actsFor = ("user_id" in params ? params.user_id : personId) as string | null | undefined;
  delete params.user_id;
  if (actsFor && isGraphql) headers.set("classCodeStudentId", actsFor);
  else if (actsFor) Object.assign(params, { class_user_id: actsFor, user_id: actsFor });
  for (const [name, value] of Object.entries(customHeaders ?? {})) headers.set(name, value);

  const address = `${isGraphql ? GRAPHQL_PATH : path}?${toQuery(params)}`;
  let response: Response;
  try {
    response = await fetchWithRetry(address, { method, ...customConfig, headers, body });
  } catch (failure) {
    throw new ClientNetworkError(failure);
  }
  if (response.status === 403 && path !== TOKEN_CHECK_PATH) {
    const isSignedIn = await isTokenValid(headers.get("authorization"));
    throw new HttpError(response, isSignedIn ? "cancel" : "logout");
  }
  if (!response.ok) throw new HttpError(response);
  try {
    return (await response.json()) as Reply;
  } catch (failure) {
    throw new ParseError(failure);
  }
}

function toQuery(params: Params): string {
  const given = Object.entries(params).filter(([, value]) => value !== undefined);
  return new URLSearchParams(given.map(([name, value]) => [name, String(value)])).toString();
}

/** Asks about the token of the refused request: it may be another than that of the current account. */
async function isTokenValid(authorization: string | null): Promise<boolean> {
  if (!authorization) return false;
  const { result } = await post<TokenValidity>(TOKEN_CHECK_PATH, {
    params: { user_id: null },
    customHeaders: { authorization },
  });
  return Boolean(result?.auth_user_id || result?.auth_class_id);
}

/** Tries again when there was no reply at all; a reply that reports an error stands. */
export async function fetchWithRetry(
  url: string,
  settings: RequestInit = {},
  { retries = 1, delayMs = 150 } = {},
): Promise<Response> {
  try {
    return await fetch(url, settings);
  } catch (failure) {
    if (retries <= 0 || settings.signal?.aborted) throw failure;
    if (delayMs > 0) await new Promise((done) => setTimeout(done, delayMs));
    return fetchWithRetry(url, settings, { retries: retries - 1, delayMs });
  }
}
