import { accountStore } from "../../core/account/account_store";
import { OutdatedError } from "../../core/api/api_error";
import { GqlResultError, isGqlErrorPayload } from "../../core/api/gql_error";
import { firstField, gqlPost } from "../../core/api/gql_post";
import { readServiceTiming, type Timing } from "../../core/api/service_timing";
import { withFragments } from "./fragments";

declare const answer: unique symbol;
declare const declared: unique symbol;

/**
 * GraphQL text, with all its fragments. `Result` is what its root field answers, or all of several; `Variable` what it can
 * be asked with, where the compiler knows.
 */
export type GqlDocument<Result, Variable extends string = string> = string & {
  [answer]?: Result;
  [declared]?: Variable;
};

type VariablesIn<Text extends string> = Text extends `${string}$${infer Name}:${infer Rest}`
  ? Name | VariablesIn<Rest>
  : never;

export const ERROR = "... on Error { debugMessage errorCode }";

export function gqlDocument<Result, Variable extends string = string>(
  text: string,
): GqlDocument<Result, Variable> {
  return withFragments(text);
}

/**
 * One root field with one input, which holds the variables under their own names:
 *
 *     const hide = mutation<{ isHidden: boolean }>()("hide", "$id: ConversationID!", "... on HidePayload { isHidden }");
 */
const documentOf =
  (kind: string) =>
  <Result>() =>
  <Variables extends string>(
    name: string,
    variables: Variables,
    selection: string,
    { field = name, error = ERROR } = {},
  ): GqlDocument<Result, VariablesIn<Variables>> => {
    const input = [...variables.matchAll(/\$(\w+)/g)].map(([variable, key]) => `${key}: ${variable}`);
    return gqlDocument(`${kind} ${name}(${variables}) {
      ${field}(input: { ${input.join(", ")} }) { __typename ${selection} ${error} }
    }`);
  };

export const mutation = documentOf("mutation");
export const subscription = documentOf("subscription");

/** Whether the page still belongs to whom it does now. */
export function watchPerson(): () => boolean {
  const personOf = () => accountStore.authUser?.person_id;
  const person = personOf();
  return () => person === personOf();
}

/**
 * Takes only variables that the document declares: others would be dropped without a word. Those that are undefined aren't
 * sent. Rejects with an `ApiError`, also when the service refuses. People may go from the console to their messages and
 * back meanwhile.
 */
export function ask<Result, Variable extends string, Given extends string>(
  query: GqlDocument<Result, Variable>,
  variables: { [Name in Given]?: Name extends Variable ? unknown : never } = {},
  {
    onTimed,
    ...options
  }: { keepalive?: boolean; onlyNow?: boolean; onTimed?: (timing: Timing) => void } = {},
): Promise<Result> {
  return whileSamePerson(async () => {
    const start = performance.now();
    const reply = await gqlPost<Record<string, unknown>>(
      { query, variables },
      { ...options, outlivesAccount: true },
    );
    const totalClientRequestTimeMs = performance.now() - start;
    onTimed?.({ ...readServiceTiming(reply.extensions), totalClientRequestTimeMs });
    return firstField<Result>(reply);
  });
}

/** For documents with several root fields. An error in any of them fails the request. */
export function askForAll<Data extends object>(
  query: GqlDocument<Data>,
  variables: Record<string, unknown> = {},
): Promise<Data> {
  return whileSamePerson(async () => {
    const { data } = await gqlPost<Data>({ query, variables }, { outlivesAccount: true });
    const refusal = Object.values(data).find(isGqlErrorPayload);
    if (refusal) throw new GqlResultError(refusal);
    return data;
  });
}

async function whileSamePerson<Result>(work: () => Promise<Result>): Promise<Result> {
  const isSamePerson = watchPerson();
  const [outcome] = await Promise.allSettled([work()]);
  if (!isSamePerson()) throw new OutdatedError();
  if (outcome.status === "rejected") throw outcome.reason;
  return outcome.value;
}
