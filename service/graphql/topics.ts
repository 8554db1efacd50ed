import { on } from "node:events";
import { withoutBudget } from "../budget";
import { nextTurn } from "../pauses";
import type { Service } from "../service";

/** Each takes as long as a request, and hundreds may come at once. */
const MOST_IN_A_ROW = 20;

/**
 * Everything that is sent to a topic from now on, as the values of the subscription's root field. `present` gives it the
 * form for this listener; nothing leaves it out.
 */
export function subscribeTo(
  { events }: Service,
  field: string,
  topic: string,
  present: (value: unknown) => unknown = (value) => value,
): AsyncIterableIterator<Record<string, unknown>> {
  const messages = on(events, topic);
  let inARow = 0;
  const values: AsyncIterableIterator<Record<string, unknown>> = {
    async next() {
      for (;;) {
        const { value, done } = (await messages.next()) as IteratorResult<[unknown]>;
        if (done) return { value: undefined, done };
        if (!inARow) setImmediate(() => (inARow = 0));
        // No sooner: pages count on hearing of what came before the answer to what they do next. All pages wait as one sender: others
        // would wait for a step of each.
        if (++inARow > MOST_IN_A_ROW) await withoutBudget(nextTurn);
        const presented = present(value[0]);
        if (presented !== undefined) return { value: { [field]: presented }, done: false };
      }
    },
    async return() {
      await messages.return!();
      return { value: undefined, done: true };
    },
    [Symbol.asyncIterator]: () => values,
  };
  return values;
}

/** What there is to say at once, before the rest. */
export function beginWith(
  first: Record<string, unknown>,
  values: AsyncIterableIterator<Record<string, unknown>>,
): AsyncIterableIterator<Record<string, unknown>> {
  let isFirst = true;
  return {
    async next() {
      if (!isFirst) return values.next();
      isFirst = false;
      return { value: first, done: false };
    },
    return: () => values.return!(),
    [Symbol.asyncIterator]() {
      return this;
    },
  };
}

export function publish({ events }: Service, topic: string, value: unknown): void {
  events.emit(topic, value);
}
