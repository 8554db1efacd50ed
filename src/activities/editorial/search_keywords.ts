/** One on each line, as people type them; stored, those with a blank stand in quotes. */
export function toLines(stored = ""): string {
  const words = stored.matchAll(/"([^"]*)"|(\S+)/g);
  return [...words].map(([, phrase, word]) => phrase ?? word).join("\n");
}

export function toStored(lines: string): string {
  const words = lines.split("\n").map((line) => line.trim().replaceAll('"', ""));
  return words
    .filter(Boolean)
    .map((word) => (/\s/.test(word) ? `"${word}"` : word))
    .join(" ");
}

/** The activity that a link leads to; nothing where there is none, or more than one. */
export function findActivityId(link: string): string | undefined {
  const ids = link.match(/prompt\.[\w-]+/g) ?? [];
  return ids.length === 1 ? ids[0] : undefined;
}
