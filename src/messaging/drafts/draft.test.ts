// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { callbacksService } from "../../core/callbacks/callbacks_service";
import { EVENTS } from "../../core/store/user_data";
import type { ClassRoleKey } from "../audiences/class_role_key";
import { Draft, draftOf } from "./draft";

const KEY = "messaging:draftText:person.a:conv.b";
const stored = () => localStorage.getItem(KEY);
let draft: Draft;

beforeEach(() => {
  vi.useFakeTimers();
  localStorage.clear();
  draft = new Draft(["person.a", "conv.b"]);
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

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

const to = (id: string, text: string) => ({ personRecipients: [{ id, displayName: id }], text });
const [KWAME, ROSA, NOTHING] = [to("kwame", "Dear Kwame"), to("rosa", "Dear Rosa"), { text: "" }];
const TO_ALL = {
  ...KWAME,
  classRoleKeyRecipients: [
    { classFilter: { id: "class.12" }, role: "families" },
  ] as unknown as ClassRoleKey[],
};
type Deed = Parameters<Draft["write"]>[0] | "send" | "hold";

test.each<[string, { one?: Deed; other?: Deed }[], one: object, other: object]>([
  ["shows in a tab where nobody has written", [{ one: KWAME }], KWAME, KWAME],
  [
    "loses its words for good when another tab sends them",
    [{ one: TO_ALL }, { other: { text: "Hi" } }, { other: "send" }, { other: ROSA }],
    { ...TO_ALL, text: "" },
    ROSA,
  ],
  [
    "stays when another tab makes one to others of it",
    [{ one: KWAME }, { other: { text: "Dear Rosa" } }, { other: ROSA }],
    KWAME,
    ROSA,
  ],
  [
    "stays when another tab is emptied for one to others",
    [{ one: KWAME }, { other: { text: "" } }, { other: { personRecipients: [] } }, { other: ROSA }],
    KWAME,
    ROSA,
  ],
  [
    "stays for whom it is while somebody chooses when to send it, and stores nothing",
    [{ other: KWAME }, { one: "hold" }, { other: ROSA }],
    KWAME,
    ROSA,
  ],
  ["stays when that to others is sent", [{ one: KWAME }, { other: ROSA }, { other: "send" }], KWAME, NOTHING],
  [
    "leaves that to others alone, also when nothing comes of the next one",
    [{ one: KWAME }, { other: ROSA }, { one: "send" }, { one: { personRecipients: [] } }, { one: "send" }],
    ROSA,
    ROSA,
  ],
])("a new message %s", (_, deeds, ...expected) => {
  const [one, other] = [0, 1].map(() => new Draft(["person.a", "conv.draft"]));
  let writer: Draft | undefined;
  // Each change is heard by itself: the people may have gone, and the class be still there.
  for (const name of ["setItem", "removeItem"] as const) {
    const change = Storage.prototype[name] as (...values: string[]) => void;
    vi.spyOn(Storage.prototype, name).mockImplementation(function (this: Storage, ...values: string[]) {
      change.apply(this, values);
      (writer === one ? other : one)!.follow(values[0]!);
    });
  }
  for (const deed of deeds) {
    writer = deed.one ? one! : other!;
    const changes = (deed.one ?? deed.other)!;
    if (changes === "hold") writer.hold();
    else if (changes !== "send") writer.write(changes);
    // Who goes on to the conversation that has begun forgets the draft once more.
    else [1, 2].forEach(() => writer!.clear());
    vi.runAllTimers();
  }
  one!.catchUp();
  expect([one, other]).toMatchObject(expected);
  expect(new Draft(["person.a", "conv.draft"])).toMatchObject(expected[1]!);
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
