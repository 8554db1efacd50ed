/**
 * A list that somebody has changed, as it is now that others may have changed it, too: what each has done stays. What all know
 * stands in the order of whoever is the last.
 */
export function withChanges<Entry>(
  stored: readonly Entry[],
  { before, after }: Record<"before" | "after", readonly Entry[]>,
): Entry[] {
  const [known, held] = [new Set(before), new Set(stored)];
  const isNew = (entry: Entry) => !known.has(entry);
  return [
    ...new Set([
      ...after.filter((entry) => held.has(entry)),
      ...stored.filter(isNew),
      ...after.filter(isNew),
    ]),
  ];
}
