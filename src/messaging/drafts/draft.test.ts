// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { callbacksService } from "../../core/callbacks/callbacks_service";
import { EVENTS } from "../../core/store/user_data";
import { Draft, draftOf } from "./draft";

const KEY = "messaging:draftText:person.a:conv.b";
const stored = () => localStorage.getItem(KEY);
let draft: Draft;

beforeEach(() => {
  vi.useFakeTimers();
  localStorage.clear();
  draft = new Draft(["person.a", "conv.b"]);
});
afterEach(() => vi.useRealTimers());

test("letters are saved when nobody types, and an emptied field at once", () => {
  draft.write({ text: "H" });
  vi.advanceTimersByTime(400);
  draft.write({ text: "Hi" });
  vi.advanceTimersByTime(400);
  expect(stored()).toBeNull();
  vi.advanceTimersByTime(100);
  expect(stored()).toBe('"Hi"');
  expect(new Draft(["person.a", "conv.b"]).text).toBe("Hi");
  draft.write({ text: "" });
  expect(stored()).toBeNull();
});

test("what was sent doesn't come back from a save that was still to come", () => {
  draft.write({ text: "Sent" });
  draft.clear();
  vi.advanceTimersByTime(1000);
  expect(stored()).toBeNull();
});

test("whoever signs in after somebody else finds their own words again", () => {
  const mine = draftOf("conv.b");
  mine.write({ text: "Half", editingMessageId: "1767000000000" });
  callbacksService.notify(EVENTS.CLEAR_USER_DATA);
  expect(draftOf("conv.b")).not.toBe(mine);
  expect(draftOf("conv.b")).toMatchObject({ text: "Half", editingMessageId: "1767000000000" });
});

test("drafts are saved when the page may end, and follow other tabs while nobody writes here", () => {
  const mine = draftOf("conv.b");
  mine.write({ text: "Half" });
  window.dispatchEvent(new Event("pagehide"));
  const [key] = Object.keys(localStorage);
  expect(localStorage.getItem(key!)).toBe('"Half"');
  const changeElsewhere = (text: string) => {
    localStorage.setItem(key!, JSON.stringify(text));
    window.dispatchEvent(new StorageEvent("storage", { key }));
  };
  changeElsewhere("Half a word");
  expect(mine.text).toBe("Half a word");
  mine.write({ text: "Mine" });
  changeElsewhere("Theirs");
  expect(mine.text).toBe("Mine");
});

test("words on their way rest, and stay if they don't arrive", async () => {
  draft.write({ text: "See you" });
  const seen: unknown[] = [];
  const deliver = (answer?: string) => async () => {
    seen.push(draft.isOnItsWay);
    return answer;
  };
  await draft.send(deliver());
  seen.push(draft.isOnItsWay, draft.text);
  await draft.send(deliver("conv.c"));
  expect([...seen, draft.isOnItsWay, draft.text]).toEqual([true, false, "See you", true, false, ""]);
});
