import {
  createSourceEventStream,
  defaultFieldResolver,
  execute,
  GraphQLError,
  parse,
  visit,
  type DocumentNode,
  type ExecutionArgs,
  type ExecutionResult,
  type GraphQLFieldResolver,
  type Source,
} from "graphql";
import { grouped } from "../database/grouped";
import { lanes } from "../lanes";
import type { GraphqlContext } from "./schema";

/**
 * No query holds up other people, whatever it asks for: messages lead to their conversation and back, so a short one
 * could ask for each of them thousands of times.
 */

/** Words and signs of a query. The page asks for 200 people at once. */
const LONGEST = 10_000;
/** Queries and fragments, which are all compared with each other. The page has 10. */
const MOST_PARTS = 50;
/** Fields of one name, which are, too. The page asks for the state of 30 conversations at once. */
const MOST_EQUAL_FIELDS = 50;
/** Fields of all the records in a reply. Fifteen conversations with 100 people and 100 classes each have 24,000. */
const MOST_FIELDS = 30_000;
/** Milliseconds, enough for nearly all queries. */
const TURN = 15;

const inTurn = lanes(2);

/** The answer to one query, or to one event for a subscription. */
class Execution {
  #fields = 0;
  #turnEnd = performance.now() + TURN;
  /** What is still to be looked up, the next at the end. */
  #waiting: (() => void)[] = [];
  /** What was asked for since then. It goes first, so that few records are half done at a time. */
  #asked: (() => void)[] = [];

  constructor(private readonly refuse: (error: GraphQLError) => void) {}

  /** Whether one more field is answered. Once it is too much, nothing is any more, and nobody waits for it. */
  takes(): boolean {
    if (++this.#fields === MOST_FIELDS) {
      this.#waiting = [];
      this.#asked = [];
      this.refuse(new GraphQLError("This query asks for too much at once."));
    }
    return this.#fields < MOST_FIELDS;
  }

  inTurn(find: () => unknown): unknown {
    if (performance.now() <= this.#turnEnd) return find();
    return new Promise((answer, fail) => {
      if (!this.#waiting.length && !this.#asked.length) setImmediate(this.#goOn);
      this.#asked.push(() => {
        try {
          answer(find());
        } catch (error) {
          fail(error);
        }
      });
    });
  }

  /** After others have been answered. */
  readonly #goOn = () => {
    this.#turnEnd = performance.now() + TURN;
    this.#next();
  };

  readonly #next = () => {
    if (performance.now() > this.#turnEnd) {
      setImmediate(this.#goOn);
      return;
    }
    this.#waiting.push(...this.#asked.reverse());
    this.#asked = [];
    this.#waiting.pop()?.();
    // That is after all which follows from this one.
    if (this.#waiting.length) process.nextTick(this.#next);
  };
}

type Context = GraphqlContext & { execution: Execution };

const resolveField: GraphQLFieldResolver<unknown, Context> = (source, args, context, info) => {
  const { execution } = context;
  if (!execution.takes()) return new Promise(() => {});
  const value = (source as Record<string, unknown>)[info.fieldName];
  // All else is there already.
  if (typeof value !== "function") return value;
  return execution.inTurn(() => defaultFieldResolver(source, args, context, info));
};

function answer(args: ExecutionArgs): Promise<ExecutionResult> {
  const context = args.contextValue as GraphqlContext;
  return inTurn(
    context.session.sessionId,
    () =>
      new Promise((finish, fail) => {
        const execution = new Execution((error) => finish({ data: null, errors: [error] }));
        const contextValue: Context = { ...context, execution };
        Promise.resolve(execute({ ...args, contextValue, fieldResolver: resolveField })).then(finish, fail);
      }),
  );
}

/** Each event is answered like a query. */
async function listen(
  args: ExecutionArgs,
): Promise<AsyncIterableIterator<ExecutionResult> | ExecutionResult> {
  const source = await createSourceEventStream(args);
  if (!(Symbol.asyncIterator in source)) return source;
  const events = source[Symbol.asyncIterator]();
  const answers: AsyncIterableIterator<ExecutionResult> = {
    async next() {
      const { value: rootValue, done } = await events.next();
      return done ? { value: undefined, done } : { value: await answer({ ...args, rootValue }), done: false };
    },
    async return() {
      await events.return?.();
      return { value: undefined, done: true };
    },
    [Symbol.asyncIterator]: () => answers,
  };
  return answers;
}

function read(source: string | Source): DocumentNode {
  const query = parse(source, { maxTokens: LONGEST });
  const fields: string[] = [];
  visit(query, { Field: ({ alias, name }) => void fields.push((alias ?? name).value) });
  const equalFields = [...grouped(fields, (name) => name).values()];
  if (
    query.definitions.length > MOST_PARTS ||
    equalFields.some((equal) => equal.length > MOST_EQUAL_FIELDS)
  ) {
    throw new GraphQLError("This query has too many parts.");
  }
  return query;
}

/** How both endpoints read and answer a query. */
export const LIMITED = {
  parse: read,
  execute: answer,
  subscribe: listen,
};
