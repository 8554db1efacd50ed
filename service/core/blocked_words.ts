import { folded, type Database } from "../database/database";
import { ServiceError } from "../http/errors";

/** The first is for links, codes, and the names of schools and blogs; the second for messages. */
export const BLOCKLISTS = ["default_bad_words", "gc_bad_words"] as const;
type Blocklist = (typeof BLOCKLISTS)[number];

/** As words are kept and compared. */
export function plainWord(text: string): string {
  return folded(text).replaceAll(/\s+/g, " ").trim();
}

/** Whole words and phrases only: "dumb" is refused, "dumbbell" isn't. */
export function hasBlockedWord(db: Database, list: Blocklist, text: string): boolean {
  const plain = plainWord(text);
  return db
    .all<{ word: string }>(
      "SELECT word FROM blocked_word WHERE list = @list AND is_blocked AND instr(@plain, word)",
      { list, plain },
    )
    .some(({ word }) => standsAlone(plain, word));
}

function standsAlone(text: string, word: string): boolean {
  const isLetter = (character = "") => /[\p{L}\p{M}\p{N}]/u.test(character);
  for (let at = text.indexOf(word); at >= 0; at = text.indexOf(word, at + 1)) {
    if (!isLetter(text[at - 1]) && !isLetter(text[at + word.length])) return true;
  }
  return false;
}

/** For what everybody will read. */
export function refuseBlockedName(db: Database, name: string | undefined): void {
  if (!name || !hasBlockedWord(db, "default_bad_words", name)) return;
  throw new ServiceError(
    400,
    "Please choose another name.",
    `"${name}" has words that don't belong in a classroom.`,
  );
}

/** A code has no ends of words, so here a word counts wherever it stands. */
export function isRudeCode(db: Database, code: string): boolean {
  return db.has(
    `SELECT 1 FROM blocked_word WHERE list = 'default_bad_words' AND is_blocked AND length(word) > 2
     AND instr(@plain, word)`,
    { plain: plainWord(code) },
  );
}
