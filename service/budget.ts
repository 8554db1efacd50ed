import { AsyncLocalStorage } from "node:async_hooks";
import { tooMuch } from "./http/errors";

/**
 * Statements that a request may run before others have their turn. The most that the page ever needs is 750; who asks for
 * thousands of things at once would hold everybody up.
 */
const MOST_STATEMENTS = 2000;

const requests = new AsyncLocalStorage<{ statements: number } | undefined>();

/** Answers a request. When it asks too much of the database in one go, that ends it, and its transaction takes all back. */
export function withBudget<Result>(answer: () => Result): Result {
  return requests.run({ statements: 0 }, answer);
}

/** For what goes on besides: nobody waits for it, and it lets others in by itself. */
export function withoutBudget<Result>(work: () => Result): Result {
  return requests.run(undefined, work);
}

export function countStatement(): void {
  const request = requests.getStore();
  if (!request) return;
  if (!request.statements) setImmediate(() => (request.statements = 0));
  if (++request.statements > MOST_STATEMENTS) throw tooMuch();
}
