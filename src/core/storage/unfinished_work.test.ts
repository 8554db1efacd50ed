/*
 * Follows a voice recording through saving, reading and sending, with a fake store that refuses
 * Blobs and a server that has received everything.
 */
import { expect, test, vi } from "vitest";
import { Database } from "./database";
import { UnfinishedWork } from "./unfinished_work";

vi.mock("../api/request", () => ({ hasArrived: async () => true }));

test("a voice that has arrived isn't offered again where the browser stores no files", async () => {
  let stored: unknown;
  // One record whatever the key. Throwing in put makes save try again with bytes.
  const store = {
    get: () => ({ result: stored }),
    put: (work: { audioFile: unknown }) => {
      if (work.audioFile instanceof Blob) throw new Error("No files here");
      stored = work;
      return {};
    },
    delete: () => ((stored = undefined), {}),
  };
  vi.spyOn(Database.prototype, "run").mockImplementation(async (_, __, ask) =>
    ask(store as unknown as IDBObjectStore).map(({ result }) => result as unknown),
  );
  const voices = new UnfinishedWork<{ audioFile: Blob }>("voices");
  await voices.save({ audioFile: new Blob(["bean"]) }, "person.felix", "comment");
  expect(await (await voices.get("person.felix", "comment"))!.audioFile.text()).toBe("bean");
  // Had this tried to store the file itself, the refusal would be swallowed, sentAs lost and the
  // voice offered again.
  await voices.nameSending("person.felix", "comment");
  expect(await voices.get("person.felix", "comment")).toBeUndefined();
});
