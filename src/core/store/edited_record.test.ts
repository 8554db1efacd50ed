/*
 * Plays one form through a colleague's change, a save during typing and an undo. `take` carries
 * what is changed here over to the newer record.
 */
import { expect, test } from "vitest";
import { EditedRecord } from "./edited_record";

test("whoever edits a record sends what they have changed, and keeps what others have", () => {
  const folder = new EditedRecord({ name: "Art", color: "red", note: "" });
  folder.change({ name: "Art " });
  expect(folder.holdsWork).toBe(false);
  folder.change({ name: "Arts" });
  folder.take({ name: "Crafts", color: "blue", note: "" });
  expect([folder.edited, folder.changes]).toEqual([
    { name: "Arts", color: "blue", note: "" },
    { name: "Arts" },
  ]);

  // Saved, while they go on typing.
  const sent = folder.edited;
  folder.change({ note: "Bring glue" });
  // With `sent` as the known state only the note counts as typed since, so the service's "ARTS"
  // wins over "Arts".
  folder.take({ ...sent, name: "ARTS" }, sent);
  expect([folder.edited.name, folder.changes]).toEqual(["ARTS", { note: "Bring glue" }]);
  folder.undo();
  expect(folder.holdsWork).toBe(false);
});
