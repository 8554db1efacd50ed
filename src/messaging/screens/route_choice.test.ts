/*
 * Pins down which conversation the chooser picks, one row for each situation. A row names only
 * what differs from a wide screen with no filter, no search and no words for beginners. The
 * expected value has three kinds: an id to open, an empty text for the list alone, and undefined
 * for no change.
 */
import { expect, test } from "vitest";
import { chooseConversation, type ShownConversations } from "./route_choice";

const two = ["conv.1", "conv.2"];

test.each<[string, Partial<ShownConversations>, string | undefined]>([
  ["a wide screen opens the first", { listedIds: two }, "conv.1"],
  ["a phone shows the list alone", { listedIds: two, isWidescreen: false }, undefined],
  ["nothing happens while the list loads", {}, undefined],
  ["an empty list leads to a new conversation", { listedIds: [] }, "conv.draft"],
  ["a filter that finds nothing doesn't", { listedIds: [], hasFilter: true }, undefined],
  ["nor does it where the list explains itself", { listedIds: [], hasReplyEducation: true }, undefined],
  ["a link leads also to what isn't listed", { listedIds: two, openId: "conv.999" }, undefined],
  ["even when nothing is", { listedIds: [], openId: "conv.999" }, undefined],
  ["who searches leaves the conversation", { openId: "conv.1", isSearching: true, listedIds: two }, ""],
  ["but not what they write", { openId: "conv.draft", isSearching: true }, undefined],
  [
    "with words for beginners there is no welcome",
    { openId: "conv.welcome-to-messages", hasReplyEducation: true },
    "",
  ],
])("%s", (_, shown, choice) => {
  // openId and listedIds are missing here on purpose: a row that sets neither stands for an
  // address without a conversation and a list that is still loading.
  const usual = { isWidescreen: true, hasFilter: false, isSearching: false, hasReplyEducation: false };
  expect(chooseConversation({ ...usual, ...shown })).toBe(choice);
});
