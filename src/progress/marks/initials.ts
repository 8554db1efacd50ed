const LETTER = /^[A-Za-z\u00c0-\u00d6\u00d8-\u00f6\u00f8-\u00ff]/;

/** Three at most, of the words that begin with a letter. */
export function initialsOf(name: string): string {
  return name
    .split(" ")
    .flatMap((word) => LETTER.exec(word)?.[0] ?? [])
    .slice(0, 3)
    .join("")
    .toLocaleUpperCase();
}
