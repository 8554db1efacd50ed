import {
  assertValidSchema,
  buildSchema,
  GraphQLError,
  isScalarType,
  isSpecifiedScalarType,
  valueFromASTUntyped,
  type ExecutionResult,
  type GraphQLSchema,
} from "graphql";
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
type RefusalKind = "NotFound" | "NotAllowed" | "InvalidArgument" | "TooManyRequests";

/** The root fields of all subsystems answer a union of their payload and the kinds of error. */
const ROOT = `
  type Query
  type Mutation
  type Subscription

  scalar DateTime

  interface Error {
    errorType: String
    errorCode: String
    debugMessage: String
  }
  ${REFUSALS.map((name) => `type ${name} implements Error { errorType: String errorCode: String debugMessage: String }`).join("\n")}
`;

export function makeSchema(parts: GraphqlPart[]): {
  schema: GraphQLSchema;
  rootValue: GraphqlPart["resolvers"];
} {
  const schema = buildSchema([ROOT, ...parts.map((part) => part.types)].join("\n"));
  assertValidSchema(schema);
  for (const type of Object.values(schema.getTypeMap())) {
    if (!isScalarType(type) || isSpecifiedScalarType(type)) continue;
    type.parseValue = textOnly;
    type.parseLiteral = (node, variables) => textOnly(valueFromASTUntyped(node, variables));
  }
  const resolvers = Object.entries(Object.assign({}, ...parts.map((part) => part.resolvers)) as object);
  return {
    schema,
    rootValue: Object.fromEntries(
      resolvers.map(([field, resolve]) => [field, answerRefusals(resolve as Resolver)]),
    ),
  };
}

/** Ids and dates. */
function textOnly(value: unknown): string {
  if (typeof value !== "string") throw new GraphQLError("This must be a text.");
  return value;
}

/** Ends a root field with an error of its union. */
export class Refusal extends Error {
  readonly payload: { __typename: RefusalKind; errorType: string; errorCode: string; debugMessage: string };

  constructor(kind: RefusalKind, debugMessage: string, errorCode: string = kind) {
    super(debugMessage);
    this.payload = { __typename: kind, errorType: kind, errorCode, debugMessage };
  }
}

function answerRefusals(resolve: Resolver): Resolver {
  return (args, context) => {
    try {
      return resolve(args, context);
    } catch (error) {
      if (error instanceof Refusal) return error.payload;
      throw error;
    }
  };
}

/** Whether every field of a reply did what it was asked to. */
export function isDone({ data, errors }: ExecutionResult): boolean {
  const fields = Object.values(data ?? {}) as ({ __typename?: string } | null)[];
  return !errors && !fields.some((field) => REFUSALS.includes(field?.__typename ?? ""));
}
