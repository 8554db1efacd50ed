const keyOf = (personId: string, place: string) => `unsent:${personId}:${place}`;

/**
 * Short texts that people have begun and not yet sent. Unlike `UnfinishedWork` they are kept before the next letter, so
 * that a page may end at any moment.
 */
export function findUnsentWords(personId: string, place: string): string | undefined {
  return localStorage.getItem(keyOf(personId, place)) ?? undefined;
}

/** All of theirs, by their places. */
export function allUnsentWords(personId: string): { place: string; text: string }[] {
  const start = keyOf(personId, "");
  const keys = Object.keys(localStorage).filter((key) => key.startsWith(start));
  return keys.map((key) => ({ place: key.slice(start.length), text: localStorage.getItem(key) ?? "" }));
}

/** Without a text it forgets them, and what is noted about them: its place ends with theirs. */
export function keepUnsentWords(text: string | undefined, personId: string, place: string): void {
  try {
    if (text) localStorage.setItem(keyOf(personId, place), text);
    else for (const key of keysOf(personId)) if (key.endsWith(`:${place}`)) localStorage.removeItem(key);
  } catch {
    // The device is full. They still stand on the page.
  }
}

/** Also as drafts of messages and as those that wait for an answer, which messaging keeps in its own way. */
export function hasUnsentWords(personId: string): boolean {
  return keysOf(personId).some((key) => /^(unsent|messaging:(draftText|unansweredMessages)):/.test(key));
}

/** With all that messaging remembers of them here. */
export function forgetUnsentWords(personId: string): void {
  for (const key of keysOf(personId)) localStorage.removeItem(key);
}

function keysOf(personId: string): string[] {
  return Object.keys(localStorage).filter((key) => {
    const [kind, first, second] = key.split(":");
    return (kind === "unsent" && first === personId) || (kind === "messaging" && second === personId);
  });
}
