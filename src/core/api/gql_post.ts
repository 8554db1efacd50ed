import { captureException } from "../tracking/error_reporting";
import { BackendError, ParseError } from "./api_error";
import { GqlRequestError, GqlResultError, isGqlErrorPayload } from "./gql_error";
import { api, type ApiResult } from "./rest_client";
import { settingsStore } from "./settings";

export interface GqlRequest {
  /** GraphQL text; fragments are put together as texts too. */
  query: string;
  variables?: Record<string, unknown>;
}

interface GqlReply {
  data?: Record<string, unknown> | null;
  errors?: { message?: string }[];
  extensions?: unknown;
}

/**
 * Sends a query or mutation. The result is what its first field holds, and a typed error there fails the request;
 * with `wholeData` it is everything, as the reply holds it.
 */
export async function gqlPost<Result>(request: GqlRequest, wholeData = false): Promise<ApiResult<Result>> {
  const path = settingsStore.gqlHttpUrl;
  try {
    const reply = await api<GqlReply | null>(path, { method: "POST", body: JSON.stringify(request) });
    if (reply?.errors) throw new GqlRequestError(reply.errors);
    if (wholeData && reply?.data) return { result: reply.data as Result };
    const [first] = Object.values(reply?.data ?? {});
    if (first === undefined) throw new ParseError("The reply has no content.");
    if (isGqlErrorPayload(first)) throw new GqlResultError(first);
    return { result: first as Result, extensions: reply?.extensions };
  } catch (error) {
    console.error(`API request \`${path}\` failed:`, error);
    if (!(error instanceof BackendError)) captureException(error);
    return { error: error as GqlRequestError };
  }
}

/** A field's alias for one of several ids in the same query. */
export function toGqlAlias(id: string): string {
  return id.replace(".", "").replaceAll("-", "_");
}
