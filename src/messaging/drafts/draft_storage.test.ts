// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import {
  cleanUpEmptyDrafts,
  clearConversationDrafts,
  DraftStorageKey as Key,
  getDraftValue,
  setDraftValue,
} from "./draft_storage";

beforeEach(() => localStorage.clear());
afterEach(() => vi.restoreAllMocks());

test("drafts keep the keys under which earlier versions stored them", () => {
  setDraftValue(Key.DRAFT_TEXT, "Hi", "person.a", "conv.b", "msg.c");
  setDraftValue(Key.HAS_SEEN_EDIT_WARNING, true, "person.a");
  expect(Object.fromEntries(Object.entries(localStorage))).toEqual({
    "messaging:draftText:person.a:conv.b:msg.c": '"Hi"',
    "messaging:hasSeenEditWarning:person.a": "true",
  });
});

test("clearing takes no more than it should", () => {
  setDraftValue(Key.DRAFT_TEXT, "New", "person.a", "conv.b");
  setDraftValue(Key.REPLY_ID, { id: "conv.x" }, "person.a", "conv.b");
  setDraftValue(Key.DRAFT_TEXT, "Edited", "person.a", "conv.b", "msg.c");
  setDraftValue(Key.VISIBLE_BLOCKED_MESSAGES, ["msg.d"], "person.a");
  localStorage.setItem("other", "1");
  clearConversationDrafts("person.a", "conv.b");
  expect(getDraftValue(Key.DRAFT_TEXT, "person.a", "conv.b")).toBeUndefined();
  expect(getDraftValue(Key.REPLY_ID, "person.a", "conv.b")).toBeUndefined();
  expect(getDraftValue(Key.DRAFT_TEXT, "person.a", "conv.b", "msg.c")).toBe("Edited");
  expect(getDraftValue(Key.VISIBLE_BLOCKED_MESSAGES, "person.a")).toEqual(["msg.d"]);
  expect(localStorage.getItem("other")).toBe("1");
});

test("the clean-up takes only what is empty", () => {
  setDraftValue(Key.DRAFT_TEXT, "", "a", "b");
  setDraftValue(Key.DRAFT_ITEM_EDIT_COUNT, -1, "a", "b");
  setDraftValue(Key.DRAFT_ITEM_ID, "", "a", "b");
  setDraftValue(Key.DRAFT_TEXT, " ", "a", "c");
  cleanUpEmptyDrafts();
  expect(Object.keys(localStorage).sort()).toEqual(["messaging:draftItemId:a:b", "messaging:draftText:a:c"]);
});

test("a storage that is full, closed or broken counts as empty", () => {
  localStorage.setItem("messaging:draftText:a", "{");
  expect(getDraftValue(Key.DRAFT_TEXT, "a")).toBeUndefined();
  vi.spyOn(Storage.prototype, "setItem").mockImplementation(() => {
    throw new DOMException("", "QuotaExceededError");
  });
  setDraftValue(Key.DRAFT_TEXT, "Hi", "a");
  expect(getDraftValue(Key.DRAFT_TEXT, "a")).toBeUndefined();
});
