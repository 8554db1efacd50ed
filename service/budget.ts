import { AsyncLocalStorage } from "node:async_hooks";
import { tooMuch } from "./http/errors";
import { lanes } from "./lanes";

/**
 * Statements that a request may run before others have their turn: who asks for thousands of things at once would hold
 * everybody up. A school that adds three hundred teachers, all or none, needs nearly as many.
 */
const MOST_STATEMENTS = 3000;

interface Asked {
  /** Nobody knows who visitors are, so each of their requests stands for itself. */
  sender: string | symbol;
  statements: number;
}

const requests = new AsyncLocalStorage<Asked | undefined>();

/** Answers a request. When it asks too much of the database in one go, that ends it, and its transaction takes all back. */
export function withBudget<Result>(sender: string | undefined, answer: () => Result): Result {
  return requests.run({ sender: sender ?? Symbol("visitor"), statements: 0 }, answer);
}

/** Of one sender as many questions as a browser asks. Half-finished replies to hundreds would fill the memory. */
export const someAtOnce = lanes(Infinity, 6);

/** Whose request goes on here; nobody's for what goes on besides. */
export const senderNow = () => requests.getStore()?.sender;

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
