/*
 * Adds words to the blocklists and takes them off. Both ways first check the list's name and bring
 * the word into the form of `plainWord`, so that a word is found again however it was typed. A
 * removed word keeps its row with `is_blocked` at 0, and adding it again switches that row back
 * on.
 */
import type { AddedWords, RemovedWord } from "../../../../src/core/records/staff_content";
import { BLOCKLISTS, isBlockable, plainWord } from "../../../people/blocked_words";
import { refused } from "../../../http/errors";
import { noteDeed } from "../../../core/deeds";
import type { StaffRequest } from "../../rights";

const LONGEST = 200;

function requestedList({ parameters }: StaffRequest): string {
  const list = parameters.text("bad_words_list_id");
  if (!BLOCKLISTS.some((name) => name === list)) throw refused("There is no such blocklist.");
  return list;
}

export function addWords(request: StaffRequest): AddedWords {
  const { db, parameters } = request;
  const list = requestedList(request);
  const words = parameters.text("bad_words").split(":::").map(plainWord).filter(isBlockable);
  if (!words.length) throw refused("Please enter at least one word.");
  // Checked before anything is written, so one word that is too long turns away the whole request.
  const long = words.find((word) => word.length > LONGEST);
  if (long) throw refused("This is too long for a word.", `${long.slice(0, LONGEST)}…`);
  return db.transaction(() => {
    // A word counts if its row was inserted or switched back on. One that is blocked already fails
    // the `WHERE`, changes no row and is filtered out: with "frumpy" on the list, "frumpy:::dowdy"
    // gives 1.
    const added = words.filter((word) =>
      db.run(
        `INSERT INTO blocked_word (list, word) VALUES (@list, @word)
         ON CONFLICT DO UPDATE SET is_blocked = 1 WHERE NOT is_blocked`,
        { list, word },
      ),
    );
    for (const word of added) noteDeed(request, list, `has "${word}" now`);
    return { new_bad_words_count: added.length };
  });
}

export function removeWord(request: StaffRequest): RemovedWord {
  const { db, parameters } = request;
  const list = requestedList(request);
  const word = plainWord(parameters.text("bad_word"));
  // `AND is_blocked` makes a second removal change no row, so it reports false and notes no deed.
  const was_removed =
    db.run("UPDATE blocked_word SET is_blocked = 0 WHERE list = @list AND word = @word AND is_blocked", {
      list,
      word,
    }) > 0;
  if (was_removed) noteDeed(request, list, `no longer has "${word}"`);
  return { was_removed };
}
