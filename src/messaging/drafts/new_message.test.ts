/*
 * Runs isSameMessage over a table of drafts, each as it was left and as it is now. The rows cover
 * its three ways to decide: other recipients, no words left behind, and the share of old words
 * that are still there.
 */
import { expect, test } from "vitest";
import type { DraftContent } from "./draft";
import { isSameMessage } from "./new_message";

const to = (...ids: string[]) => ids.map((id) => ({ id, displayName: id }));

test.each([
  ["goes on", ["kwame"], "Dear Kwame", ["kwame"], "Dear Kwame, see you tomorrow", true],
  ["is corrected", ["kwame"], "Dear Kwame, see you tomorow", ["kwame"], "Dear Kwame, see you tomorrow", true],
  ["had only its recipients", ["kwame"], "", ["kwame"], "Dear Kwame", true],
  ["has others", ["kwame"], "See you", ["kwame", "rosa"], "See you", false],
  ["is written anew", ["kwame"], "Dear Kwame, see you", ["kwame"], "Dear Rosa, Felix has lice", false],
  ["gets its recipients", [], "See you tomorrow", ["rosa"], "See you tomorrow, Rosa", true],
  ["becomes another one", [], "Dear Kwame", [], "Dear Rosa", false],
])("a new message that %s", (_, people, text, laterPeople, laterText, isSame) => {
  // Only recipients and text are filled in, hence the cast. In "is corrected" 4 of 5 words are
  // found again, and 4 > 2.5.
  const left = { personRecipients: to(...people), text } as unknown as DraftContent;
  const later = { personRecipients: to(...laterPeople), text: laterText };
  expect(isSameMessage(left, later)).toBe(isSame);
});
