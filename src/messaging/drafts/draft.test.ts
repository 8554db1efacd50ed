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

const ROSA = { id: "person.rosa", displayName: "Rosa" };
const KWAME = { id: "person.kwame", displayName: "Kwame" };
const newMessage = () => new Draft(["person.a", "conv.draft"]);
const TO = "messaging:draftPersonRecipients:person.a:conv.draft";

test.each([
  ["is sent elsewhere ends here, too", "Dear Kwame", []],
  ["had only its recipients keeps them", "", [KWAME]],
])("a new message that %s", (_, text, personRecipients) => {
  const own = newMessage();
  own.write({ personRecipients: [KWAME], text });
  own.save();
  newMessage().clear();
  own.follow(TO);
  expect(own).toMatchObject({ personRecipients, text: "" });
});

test("a new message that another tab makes a different one of is kept apart, and found again once that one is gone", () => {
  const own = newMessage();
  own.write({ personRecipients: [KWAME], text: "Dear Kwame" });
  own.save();
  localStorage.setItem(TO, JSON.stringify([ROSA]));
  own.follow(TO);
  expect(own).toMatchObject({ personRecipients: [KWAME], text: "Dear Kwame" });

  sessionStorage.clear();
  const other = newMessage();
  expect(other.personRecipients).toEqual([ROSA]);
  other.clear();
  expect(newMessage()).toMatchObject({ personRecipients: [KWAME], text: "Dear Kwame" });

  // Who goes on to the conversation that has begun forgets the draft once more.
  other.write({ text: "Dear all" });
  other.save();
  own.clear();
  own.clear();
  expect(newMessage().text).toBe("Dear all");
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
