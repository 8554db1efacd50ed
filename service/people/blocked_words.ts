import type { Database } from "../database/database";
import { refused } from "../http/errors";

/** The first is for links, codes, and the names of schools and blogs; the second for messages. */
export const BLOCKLISTS = ["default_bad_words", "gc_bad_words"] as const;
type Blocklist = (typeof BLOCKLISTS)[number];

/** As words are kept and compared. Accents stay: the town of Morón and a Spanish "año" are no insults. */
export function plainWord(text: string): string {
  return text.normalize("NFC").toLowerCase().replaceAll(/\s+/g, " ").trim();
}

/** A blank, a dash or a single letter would stand in nearly every text. */
export function isBlockable(word: string): boolean {
  return word.length > 1 && /[\p{L}\p{N}\p{Extended_Pictographic}]/u.test(word);
}

/** Whole words and phrases only: "dumb" is refused, "dumbbell" isn't. */
export function hasBlockedWord(db: Database, list: Blocklist, text: string): boolean {
  const plain = plainWord(withReadableLinks(text));
  return db
    .all<{ word: string }>(
      "SELECT word FROM blocked_word WHERE list = @list AND is_blocked AND instr(@plain, word)",
      { list, plain },
    )
    .some(({ word }) => isBlockable(word) && standsAlone(plain, word));
}

/** Links write "é" as "%C3%A9", which would cut a word in two. */
function withReadableLinks(text: string): string {
  return text.replaceAll(/(?:%[\da-f]{2})+/gi, (encoded) => {
    try {
      return decodeURIComponent(encoded);
    } catch {
      return encoded;
    }
  });
}

function standsAlone(text: string, word: string): boolean {
  const isLetter = (character = "") => /[\p{L}\p{M}\p{N}]/u.test(character);
  const isWithinWord = (place: number) => isLetter(text[place - 1]) && isLetter(text[place]);
  for (let at = text.indexOf(word); at >= 0; at = text.indexOf(word, at + 1)) {
    if (!isWithinWord(at) && !isWithinWord(at + word.length)) return true;
  }
  return false;
}

/** For what everybody will read. A name that stands there already may stay. */
export function refuseBlockedName(db: Database, name: string | undefined, before?: string): void {
  if (!name || name === before || !hasBlockedWord(db, "default_bad_words", name)) return;
  throw refused("Please choose another name.", `"${name}" has words that don't belong in a classroom.`);
}

/** A code has no ends of words, so here a word counts wherever it stands. */
export function isRudeCode(db: Database, code: string): boolean {
  return db.has(
    `SELECT 1 FROM blocked_word WHERE list = 'default_bad_words' AND is_blocked AND length(word) > 2
     AND instr(@plain, word)`,
    { plain: plainWord(code) },
  );
}
