// @vitest-environment jsdom
import { beforeAll, expect, test, vi } from "vitest";
import { BackendError, HttpError, OutdatedError } from "../../core/api/api_error";
import { dialogStack, type OpenDialog } from "../../design/dialogs/open_dialog";
import { loadi18nNamespaces } from "../../strings";
import { Draft } from "./draft";

beforeAll(loadi18nNamespaces);

/**
 * Kept words are stored by `person_id` and place, so a second person is needed to show that nobody
 * finds another writer's words.
 */
const [ana, ben] = [{ person_id: "person.ana" }, { person_id: "person.ben" }];
const arrives = () => Promise.resolve(true);
/** As a page that has just opened finds it. */
const open = (place: string, options: Partial<ConstructorParameters<typeof Draft>[0]> = {}) =>
  new Draft({ writer: ana, place, send: arrives, ...options });

test("words outlive their page for whoever wrote them, until they have arrived", async () => {
  // Each test writes under a place of its own, as stored words would otherwise turn up in another
  // test's drafts.
  const draft = open("a");
  draft.write("Well d");
  expect([open("a").text, open("b").text, open("a", { writer: ben }).text]).toEqual(["Well d", "", ""]);
  draft.write("Well done");
  expect(await draft.send()).toBe(true);
  expect([draft.text, open("a").text]).toEqual(["", ""]);
});

test("what is on its way is locked, however long that takes, and stands in its field again after a refusal", async () => {
  let refuse!: (error: Error) => void;
  // The answer stays open until the test rejects it. `refuse` is only set once `send` has been
  // called, so `draft.send()` has to get that far before its first pause.
  const send = () => new Promise<boolean>((_, reject) => (refuse = reject));
  const draft = open("c", { original: () => "Well", send });
  expect(draft.canSend).toBe(false);
  draft.write("Well done");
  const sent = draft.send();
  // Both calls return early while the draft is busy, so neither changes the text.
  draft.write("Never mind");
  draft.drop();
  expect([draft.text, draft.isBusy, draft.canSend]).toEqual(["Well done", true, false]);
  refuse(new BackendError({ error_code: 400, error_title: "No", error_message: "" }));
  expect(await sent).toBe(false);
  expect([draft.text, draft.canSend]).toEqual(["Well done", true]);
  // Dropping goes back to "Well" and removes the stored words. The second draft has no `original`,
  // so it shows nothing.
  draft.drop();
  expect([draft.text, open("c").text]).toEqual(["Well", ""]);
});

test("what has arrived while somebody else took the device isn't offered to its writer again", async () => {
  // `OutdatedError` ends the sending without settling it, so the words and the key under which
  // they were sent both stay stored.
  const draft = open("d", { send: () => Promise.reject(new OutdatedError()) });
  draft.write("Well done");
  expect(await draft.send()).toBe(false);
  // This has to be in place before the next draft is opened: its constructor finds the sent key
  // and asks at once what became of it.
  const fate = { status: "OK", response: { fate: "done" } };
  vi.stubGlobal("fetch", () => Promise.resolve(Response.json(fate)));
  const next = open("d");
  await expect.poll(() => next.text).toBe("");
});

test("words of a visitor who signs in wait for those that are still on their way", async () => {
  let arrive!: (isDone: boolean) => void;
  const draft = open("e", { send: () => new Promise((resolve) => (arrive = resolve)) });
  // Without a `person_id` nothing is stored, so these words live in this object alone.
  const visitor = open("e", { writer: undefined });
  draft.write("First");
  const sent = draft.send();
  visitor.write("Second");
  // Were the words joined at once, the arrival of "First" would clear "Second" with it. After the
  // wait nothing is left to join, so the text is "Second" without a line break.
  void draft.takeOver(visitor);
  expect([draft.text, visitor.text]).toEqual(["First", "Second"]);
  arrive(true);
  await sent;
  await expect.poll(() => draft.text).toBe("Second");
  expect(visitor.isBegun).toBe(false);
});

test("whoever may write there no longer gets the words of a late refusal: their field is out of reach", async () => {
  const draft = open("f", { send: () => Promise.reject(new HttpError({ status: 403, statusText: "" })) });
  draft.write("Goodbye");
  const copy = vi.fn<(text: string) => Promise<void>>().mockResolvedValue();
  vi.stubGlobal("navigator", { clipboard: { writeText: copy } });
  expect(await draft.send()).toBe(false);
  // `send` doesn't wait for this dialog, so it has answered false while the dialog is still open.
  const alert = dialogStack.open.at(-1) as OpenDialog<string>;
  alert.close("copy");
  await expect.poll(() => copy.mock.calls).toEqual([["Goodbye"]]);
  await expect.poll(() => open("f").text).toBe("");
});
