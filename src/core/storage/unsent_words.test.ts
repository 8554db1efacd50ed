// @vitest-environment jsdom
import { expect, test } from "vitest";
import { findUnsentWords, forgetUnsentWords, hasUnsentWords, keepUnsentWords } from "./unsent_words";

// Five keys are set and two belong to `person.1`, so three remain: the words and draft of
// `person.10`, and the unanswered messages of `person.2`.
test("who signs out takes along their own words and drafts, and nobody else's", () => {
  keepUnsentWords("Mine", "person.1", "comment:item.a");
  // "person.10" begins with "person.1", so this would go too if `keysOf` compared beginnings
  // instead of whole parts between colons.
  keepUnsentWords("Theirs", "person.10", "comment:item.a");
  localStorage.setItem("messaging:draftText:person.1:conv.b", '"Mine"');
  localStorage.setItem("messaging:draftText:person.10:conv.b", '"Theirs"');
  localStorage.setItem("messaging:unansweredMessages:person.2", "[{}]");
  forgetUnsentWords("person.1");
  expect(["person.1", "person.2", "person.10"].map(hasUnsentWords)).toEqual([false, true, true]);
  expect(findUnsentWords("person.10", "comment:item.a")).toBe("Theirs");
  expect(localStorage).toHaveLength(3);
});
