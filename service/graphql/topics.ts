import { on } from "node:events";
import type { Service } from "../service";

/** Everything that is sent to a topic from now on, as the values of the subscription's root field. */
export function subscribeTo(
  { events }: Service,
  field: string,
  topic: string,
): AsyncIterableIterator<Record<string, unknown>> {
  const messages = on(events, topic);
  const values: AsyncIterableIterator<Record<string, unknown>> = {
    async next() {
      const { value, done } = (await messages.next()) as IteratorResult<[unknown]>;
      return done ? { value: undefined, done } : { value: { [field]: value[0] }, done: false };
    },
    async return() {
      await messages.return!();
      return { value: undefined, done: true };
    },
    [Symbol.asyncIterator]: () => values,
  };
  return values;
}

export function publish({ events }: Service, topic: string, value: unknown): void {
  events.emit(topic, value);
}
