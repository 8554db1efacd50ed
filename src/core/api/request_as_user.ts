import type { TokenValidity } from "../records/account";
import { HttpError } from "./api_error";
import { currentVisit, identity, type ExchangeOptions } from "./exchange";
import { get, post, type Params, type RequestOptions } from "./request";

// Requests in the name of whoever uses the page: on a class's device, that is the student who was picked. They lead
// nobody elsewhere: the error's `suggestedAction` says whether the session still holds.

/** `user_id` names somebody else than the current person, or nobody. */
export type UserParams = { user_id?: string | null } & Record<string, unknown>;

export function getAsUser<Reply>(
  path: string,
  params: UserParams = {},
  options?: RequestOptions,
): Promise<Reply> {
  return explainRefusal(get(path, withUser(params), { ...options, movesNobody: true }), options);
}

/** The parameters stand in the address; what is too long or too private for that goes into `form`. */
export function postAsUser<Reply>(
  path: string,
  params: UserParams = {},
  { form, ...options }: RequestOptions & { form?: Params } = {},
): Promise<Reply> {
  const query = withUser(params);
  return explainRefusal(post(path, form, { ...options, query, movesNobody: true }), options);
}

export function withUser(params: UserParams): UserParams {
  const user_id = ("user_id" in params ? params.user_id : identity().personId) || undefined;
  return { ...params, class_user_id: user_id, user_id };
}

export async function explainRefusal<Reply>(
  reply: Promise<Reply>,
  options?: ExchangeOptions,
): Promise<Reply> {
  // Asked about is the very token that was refused: it may be another than that of the current account.
  const authorization = options?.headers?.authorization ?? currentVisit().bearer;
  try {
    return await reply;
  } catch (error) {
    if (!(error instanceof HttpError) || error.code !== 403) throw error;
    throw (await isTokenValid(authorization).catch(() => false))
      ? error
      : new HttpError({ status: 403, statusText: "" }, "logout");
  }
}

async function isTokenValid(authorization: string | undefined): Promise<boolean> {
  if (!authorization) return false;
  const { auth_user_id, auth_class_id } = await post<TokenValidity>("/api/auth/is_token_valid", null, {
    headers: { authorization },
    movesNobody: true,
    outlivesAccount: true,
    onlyNow: true,
  });
  return Boolean(auth_user_id || auth_class_id);
}
