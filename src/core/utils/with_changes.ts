/**
 * A list that somebody has changed, as it is now that others may have changed it, too: what each has done stays. It stands in
 * the order of whoever is the last; what others have added follows.
 */
export function withChanges<Entry>(
  stored: readonly Entry[],
  { before, after }: Record<"before" | "after", readonly Entry[]>,
): Entry[] {
  const [known, held] = [new Set(before), new Set(stored)];
  const mine = after.filter((entry) => held.has(entry) || !known.has(entry));
  return [...new Set([...mine, ...stored.filter((entry) => !known.has(entry))])];
}
