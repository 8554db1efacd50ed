import type { Database } from "../database/database";
import { letOthersIn, nextTurn } from "../pauses";

/** A request waits for several slices: when it arrives, and again for each part of its answer. */
const SLICE_MS = 5;

/** Goes through many things, a few milliseconds at a time, so that others are answered in between. */
export async function inSlices<Item>(
  items: Iterable<Item>,
  each: (item: Item) => void,
  run = (slice: () => void): void => slice(),
): Promise<void> {
  const iterator = items[Symbol.iterator]();
  let isDone = false;
  const slice = () => {
    const end = performance.now() + SLICE_MS;
    while (!isDone && performance.now() < end) {
      const next = iterator.next();
      if (next.done) isDone = true;
      else each(next.value);
    }
  };
  while (!isDone) {
    const start = performance.now();
    run(slice);
    await (performance.now() - start > 4 * SLICE_MS ? letOthersIn() : nextTurn());
  }
}

/** For what writes something each time: a slice in one go is much faster. */
export function writeInSlices<Item>(
  db: Database,
  items: Iterable<Item>,
  each: (item: Item) => void,
): Promise<void> {
  return inSlices(items, each, (slice) => db.transaction(slice));
}
