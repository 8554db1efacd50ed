import { firstField, gqlPost } from "../../core/api/gql_post";
import { withFragments } from "./fragments";

declare const answer: unique symbol;

/** GraphQL text, with all its fragments. `Result` is what its root field answers. */
export type GqlDocument<Result> = string & { [answer]?: Result };

export const ERROR = "... on Error { debugMessage errorCode }";

export function gqlDocument<Result>(text: string): GqlDocument<Result> {
  return withFragments(text);
}

/** One root field with one input, which holds the variables under their own names. */
export function simpleDocument<Result>(
  kind: "mutation" | "subscription",
  name: string,
  variables: string,
  selection: string,
  { field = name, error = ERROR } = {},
): GqlDocument<Result> {
  const input = [...variables.matchAll(/\$(\w+)/g)].map(([variable, key]) => `${key}: ${variable}`);
  return gqlDocument(`${kind} ${name}(${variables}) {
    ${field}(input: { ${input.join(", ")} }) { __typename ${selection} ${error} }
  }`);
}

/** Variables that are undefined aren't sent. Rejects with an `ApiError`, also when the service refuses. */
export async function ask<Result>(
  query: GqlDocument<Result>,
  variables: Record<string, unknown>,
  options?: { keepalive?: boolean },
): Promise<Result> {
  return firstField<Result>(await gqlPost({ query, variables }, options));
}
