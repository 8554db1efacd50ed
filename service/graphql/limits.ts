import { setImmediate } from "node:timers/promises";
import {
  defaultFieldResolver,
  execute,
  GraphQLError,
  parse,
  specifiedRules,
  subscribe,
  validate,
  type ExecutionArgs,
  type GraphQLFieldResolver,
  type ValidationRule,
} from "graphql";

/**
 * No query holds up other people, whatever it asks for: messages lead to their conversation and back, so a short one
 * could ask for each of them thousands of times. These are several times what the page needs at most.
 */

/** Words and signs of a query. The page asks for 200 people at once. */
const LONGEST = 10_000;
/** Under names of its own a query can ask for the same again and again. */
const MOST_OTHER_NAMES = 10;
/** Fields of all the records in a reply. */
const MOST_FIELDS = 200_000;

const limitNames: ValidationRule = (context) => {
  let names = 0;
  return {
    Field({ alias, name }) {
      // Who is known already costs little.
      if (!alias || name.value === "person" || ++names !== MOST_OTHER_NAMES) return;
      context.reportError(new GraphQLError("This query asks for the same too often."));
    },
  };
};

/** Milliseconds, enough for nearly all queries. */
const TURN = 15;

interface Execution {
  fields: number;
  /** When others are to be answered before it goes on. */
  turnEnd: number;
  /** Settles when the records that were asked for until now have had their turn. */
  waiting: Promise<void>;
}

/** By the values of their variables, which each has for itself: a subscription has one for each event. */
const executions = new WeakMap<object, Execution>();

const resolveField: GraphQLFieldResolver<unknown, unknown> = (source, args, context, info) => {
  let execution = executions.get(info.variableValues);
  if (!execution) {
    execution = { fields: 0, turnEnd: performance.now() + TURN, waiting: Promise.resolve() };
    executions.set(info.variableValues, execution);
  }
  if (++execution.fields > MOST_FIELDS) throw new GraphQLError("This query asks for too much at once.");
  const value: unknown = defaultFieldResolver(source, args, context, info);
  const isRecord = typeof value === "object" && value !== null;
  return isRecord && performance.now() > execution.turnEnd ? inTurn(execution, value) : value;
};

/** Its own fields are answered later. */
async function inTurn<Value>(execution: Execution, value: Value): Promise<Value> {
  execution.waiting = execution.waiting.then(async () => {
    if (performance.now() <= execution.turnEnd) return;
    await setImmediate();
    execution.turnEnd = performance.now() + TURN;
  });
  await execution.waiting;
  return value;
}

const withResolver = (args: ExecutionArgs) => ({ ...args, fieldResolver: resolveField });

/** How both endpoints read, check and answer a query. */
export const LIMITED = {
  parse: (source) => parse(source, { maxTokens: LONGEST }),
  validate: (schema, document) => validate(schema, document, [...specifiedRules, limitNames]),
  execute: (args) => execute(withResolver(args)),
  subscribe: (args) => subscribe(withResolver(args)),
} satisfies Partial<{
  parse: typeof parse;
  validate: typeof validate;
  execute: typeof execute;
  subscribe: typeof subscribe;
}>;
