/*
 * Wraps an array in a record under `objects`, without copying it.
 */
import type { RecordList } from "../../src/core/records/account";

/** Lists travel wrapped. */
export function list<Item>(objects: Item[]): RecordList<Item> {
  return { objects };
}
