/*
 * Checks what the questions before removing an activity say will be lost, by looking for telling
 * words at the end of the latest message.
 */
import { expect, test, vi } from "vitest";
import type { Activity } from "../core/records/activity";
import { alerts } from "../design/dialogs/test_alerts";
import { confirmDeletionFromLibrary, confirmRemovalFromLibrary } from "./confirmations";

// The questions land in the list of alerts that the test reads, and no dialog opens.
vi.mock("../design/dialogs/ask", () => import("../design/dialogs/test_alerts"));

/**
 * An activity that may be deleted and is in the given libraries. The cast covers the fields left
 * out.
 */
const own = (...objects: string[]) =>
  ({ permissions: { can_delete: true }, library_audiences: { objects } }) as Activity;

test.each([
  ["a saved one", () => confirmRemovalFromLibrary(), ["changes", "links"]],
  ["one's only one", () => confirmRemovalFromLibrary(own("author")), ["deleted", "links"]],
  ["one that a school has, too", () => confirmRemovalFromLibrary(own("author", "org")), []],
  ["what nobody else has", () => confirmDeletionFromLibrary(own("author")), ["links"]],
  [
    "what editors look at",
    () => confirmDeletionFromLibrary(own("author", "community_submission_queue")),
    ["links"],
  ],
  ["what everybody has", () => confirmDeletionFromLibrary(own("community_prod_v2")), ["libraries", "links"]],
])("who removes %s reads what else goes", async (_, remove, gone) => {
  await remove();
  // What goes is named after this phrase. For an activity in "author" and "org" the message ends
  // with it, so the rest is "" and no word is found.
  const end = alerts.at(-1)!.split("won't be affected.")[1]!;
  // The words are found in the order of this array, so the expected ones must be listed in that
  // order, too.
  expect(["changes", "deleted", "libraries", "links"].filter((word) => end.includes(word))).toEqual(gone);
});
