// @vitest-environment jsdom
import { expect, test } from "vitest";
import { entryId, type PostEntry } from "../records/posts";
import { feedStateService } from "./feed_state_service";
import { showFirst, withNewPostFirst } from "./new_post";

// In the first case the state service already lists the draft as the one being edited, so
// showFirst notes no id and the order stays. In the second it notes "draft", which then moves
// ahead of the pinned post.
test.each([
  { opened: "from the journal", place: "in its place", order: ["pinned", "draft"] },
  { opened: "by its address", place: "on top", order: ["draft", "pinned"] },
])("a draft that was opened $opened is $place once it is finished", ({ opened, order }) => {
  const entries = ["pinned", "draft"].map((item_id) => ({ type: "item", item: { item_id } }) as PostEntry);
  feedStateService.reset();
  feedStateService.items = entries;
  if (opened === "from the journal") feedStateService.editingItemId = "draft";
  showFirst("draft");
  expect(withNewPostFirst(entries).map(entryId)).toEqual(order);
});
