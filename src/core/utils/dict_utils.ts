/**
 * Rebuilds a record under the same keys with other values: one function transforms them at once,
 * the other awaits them.
 */
export function transformDictValues<Value, Result, Key extends string>(
  record: Record<Key, Value>,
  transform: (value: Value, key: Key) => Result,
): Record<Key, Result> {
  const entries = Object.entries(record) as [Key, Value][];
  return Object.fromEntries(entries.map(([key, value]) => [key, transform(value, key)])) as Record<
    Key,
    Result
  >;
}

/** Waits for all values together; the first failure fails the whole. */
export async function awaitDict<Promises extends Record<string, unknown>>(
  record: Promises,
): Promise<{ [Key in keyof Promises]: Awaited<Promises[Key]> }> {
  // Each callback starts before any is awaited, so the waits overlap. Values that aren't promises
  // pass through.
  const entries = Object.entries(record).map(async ([key, value]) => [key, await value]);
  return Object.fromEntries(await Promise.all(entries));
}
