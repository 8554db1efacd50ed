const PREFIX = "unsent:";

const keyOf = (personId: string, place: string) => `${PREFIX}${personId}:${place}`;

/**
 * Short texts that people have begun and not yet sent. Unlike `UnfinishedWork` they are kept before the next letter, so
 * that a page may end at any moment.
 */
export function findUnsentWords(personId: string, place: string): string | undefined {
  return localStorage.getItem(keyOf(personId, place)) ?? undefined;
}

/** Without a text it forgets them. */
export function keepUnsentWords(text: string | undefined, personId: string, place: string): void {
  const key = keyOf(personId, place);
  try {
    if (text) localStorage.setItem(key, text);
    else localStorage.removeItem(key);
  } catch {
    // The device is full. They still stand on the page.
  }
}

/** Of everybody who has used this device, and the drafts of their messages. */
export function clearUnsentWords(): void {
  for (const key of Object.keys(localStorage)) {
    if (key.startsWith(PREFIX) || key.startsWith("messaging:")) localStorage.removeItem(key);
  }
}
