import { captureException } from "../tracking/error_reporting";
import { ClientNetworkError, OutdatedError, ParseError, type ApiError } from "./api_error";
import { doOnce, type Deed, type DeedOptions } from "./do_once";
import { currentVisit, exchange, watchVisit, type ExchangeOptions } from "./exchange";
import { GqlRequestError, GqlResultError, isGqlErrorPayload } from "./gql_error";
import { askForFate } from "./request";
import { explainRefusal } from "./request_as_user";

export interface GqlRequest {
  /** GraphQL text; fragments are put together as texts too. */
  query: string;
  variables?: Record<string, unknown>;
}

interface GqlReply<Data> {
  data: Data;
  /** How long the service's parts took, for instance. */
  extensions?: unknown;
}

const QUERY_ATTEMPTS = 3;
const QUERY_DELAY_MS = 500;

/** Sends a query or mutation in the name of whoever uses the page. Resolves to everything that the reply holds. */
export async function gqlPost<Data>(
  request: GqlRequest,
  options: ExchangeOptions & DeedOptions = {},
): Promise<GqlReply<Data>> {
  const body = JSON.stringify(request);
  const send = ({ key, visit }: Partial<Deed> = {}) => {
    const headers = {
      "content-type": "application/json; charset=utf-8",
      classCodeStudentId: (visit ?? currentVisit()).identity.personId,
      "idempotency-key": key,
      ...options.headers,
    };
    return exchange<Partial<GqlReply<Data>> & { errors?: { message?: string }[] }>(
      "/kv2_gql",
      { method: "POST", body },
      { ...options, visit, headers },
    );
  };
  const read = async (answer: ReturnType<typeof send>) => {
    const reply = await explainRefusal(answer, options);
    if (reply?.errors) throw new GqlRequestError(reply.errors);
    if (!reply?.data) throw new ParseError("The reply has no content.");
    return reply as GqlReply<Data>;
  };
  try {
    return await (isMutation(request)
      ? read(doOnce(send, askForGqlFate, options))
      : askAgain(() => read(send())));
  } catch (error) {
    if (!(error instanceof OutdatedError)) captureException(error);
    throw error;
  }
}

/** Kept is the whole reply, as text. */
async function askForGqlFate(...question: Parameters<typeof askForFate>) {
  const fate = await askForFate(...question);
  return fate.fate === "done"
    ? { ...fate, answer: JSON.parse((fate.answer as { text: string }).text) as unknown }
    : fate;
}

/** Gateways are too busy for a moment. Lost lines have been tried again already, and nobody asks in another's name. */
async function askAgain<Reply>(ask: () => Promise<Reply>): Promise<Reply> {
  const isSameVisit = watchVisit();
  for (let attempt = 1; ; attempt++) {
    try {
      return await ask();
    } catch (error) {
      const mayPass =
        (error as ApiError).suggestedAction === "retry" && !(error instanceof ClientNetworkError);
      if (!mayPass || attempt === QUERY_ATTEMPTS) throw error;
      await new Promise((done) => setTimeout(done, attempt * QUERY_DELAY_MS));
      if (!isSameVisit()) throw error;
    }
  }
}

/** What the first field of a reply holds; a typed error there fails the request. */
export function firstField<Result>({ data }: GqlReply<Record<string, unknown>>): Result {
  const [first] = Object.values(data);
  if (first === undefined) throw new ParseError("The reply has no content.");
  if (isGqlErrorPayload(first)) throw new GqlResultError(first);
  return first as Result;
}

function isMutation({ query }: GqlRequest): boolean {
  return /^\s*mutation\b/m.test(query);
}

/** A field's alias for one of several ids in the same query. */
export function toGqlAlias(id: string): string {
  return id.replace(".", "").replaceAll("-", "_");
}
