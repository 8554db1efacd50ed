import { assertValidSchema, buildSchema, type ExecutionResult, type GraphQLSchema } from "graphql";
import type { Database } from "../database/database";
import type { Session } from "../rights";
import type { Service } from "../service";

export interface GraphqlContext {
  service: Service;
  db: Database;
  session: Session;
}

/** A root field: it gets the field's arguments. A subscription's answers what `subscribeTo` makes. */
export type Resolver<Args = never> = (args: Args, context: GraphqlContext) => unknown;

/** What a subsystem adds to the schema. Objects answer their own fields, by value or by method. */
export interface GraphqlPart {
  /** In the schema language; the root types are extended: "extend type Query { … }". */
  types: string;
  resolvers: Record<string, Resolver>;
}

const REFUSALS = [
  "NotFound",
  "NotAllowed",
  "InvalidArgument",
  "InvalidAuth",
  "TooManyRequests",
  "ServiceUnavailable",
];

/** The root fields of all subsystems answer a union of their payload and the kinds of error. */
const ROOT = `
  type Query
  type Subscription

  scalar DateTime

  interface Error {
    errorCode: String
    debugMessage: String
  }
  ${REFUSALS.map((name) => `type ${name} implements Error { errorCode: String debugMessage: String }`).join("\n")}
`;

export function makeSchema(parts: GraphqlPart[]): {
  schema: GraphQLSchema;
  rootValue: GraphqlPart["resolvers"];
} {
  const schema = buildSchema([ROOT, ...parts.map((part) => part.types)].join("\n"));
  assertValidSchema(schema);
  return {
    schema,
    rootValue: Object.assign({}, ...parts.map((part) => part.resolvers)) as GraphqlPart["resolvers"],
  };
}

export function refusal(
  kind: "NotFound" | "NotAllowed" | "InvalidArgument" | "TooManyRequests",
  debugMessage: string,
  errorCode: string = kind,
) {
  return { __typename: kind, errorCode, debugMessage };
}

/** Whether every field of a reply did what it was asked to. */
export function isDone({ data, errors }: ExecutionResult): boolean {
  const fields = Object.values(data ?? {}) as ({ __typename?: string } | null)[];
  return !errors && !fields.some((field) => REFUSALS.includes(field?.__typename ?? ""));
}
