/** A list that somebody has changed, as it is now that others may have changed it, too: what each has done stays. */
export function withChanges<Entry>(
  stored: readonly Entry[],
  { before, after }: Record<"before" | "after", readonly Entry[]>,
): Entry[] {
  const [known, wanted] = [new Set(before), new Set(after)];
  const kept = stored.filter((entry) => wanted.has(entry) || !known.has(entry));
  return [...new Set([...kept, ...after.filter((entry) => !known.has(entry))])];
}
