/*
 * Exercises the shared post store: which object a reply ends up in, what a merge keeps or replaces
 * by version, and how decisions and a change of user affect it. The tests share one store and
 * don't reset it between them, so each takes fresh post ids. The builders stand in for replies,
 * and their fields decide which branch of the merge runs.
 */
import { expect, test } from "vitest";
import { callbacksService } from "../../core/callbacks/callbacks_service";
import type { ItemComment, ItemRecord } from "../../core/records/item";
import { EVENTS } from "../../core/store/user_data";
import { posts } from "./posts";

let lastId = 0;
const newId = () => `item.${(lastId += 1)}`;

const page = (item_page_id: string) => ({ item_page_id, composite_image_map: {} });
/**
 * The id comes from the date, so equal dates mean one held comment, even across tests; 50 and 60
 * each serve a single test.
 */
const comment = (create_date: number, fields: Partial<ItemComment> = {}) =>
  ({ comment_id: `comment.${create_date}`, create_date, version: 1, ...fields }) as ItemComment;

/** As a list sends it: with the first page and the last comments. */
const record = (item_id: string, fields: object = {}) =>
  ({
    item_id,
    version: 2,
    num_pages: 3,
    num_comments: 3,
    approval_status: 1,
    text: "Beans",
    pages: { objects: [page("a")] },
    comments: { objects: [comment(2), comment(3)] },
    ...fields,
  }) as ItemRecord;

const whole = {
  pages: { objects: ["a", "b", "c"].map(page) },
  comments: { objects: [1, 2, 3].map((date) => comment(date)) },
};

test("a post is one record, wherever it arrives", () => {
  const id = newId();
  const post = posts.take(record(id));
  const [first] = post.pages!.objects;
  post.isBusy = true;
  // Same version but three pages against one: the longer list wins, while the page already held
  // keeps its place in it.
  expect(posts.take(record(id, { ...whole, liked_by: { objects: [{}] } }))).toBe(post);
  expect(posts.find(id)).toBe(post);
  expect(post.pages!.objects).toHaveLength(3);
  // Who looks at a page goes on looking at it.
  expect(post.pages!.objects[0]).toBe(first);
  expect(post).toMatchObject({ isBusy: true, liked_by: { objects: [{}] } });
});

// Comments merge by date whatever the newer version says: with 2 and 3 sent out of three, the held
// 1 stays in front. If num_comments is 2, the two sent are all there are, so 1 goes. Pages survive
// a shorter list only within the same version.
test.each([
  ["the same version, whose words are gone", { text: undefined }, [undefined, "abc", "123"]],
  ["the same version without comments", { comments: { objects: [] } }, ["Beans", "abc", "123"]],
  ["the same version with one comment deleted", { num_comments: 2 }, ["Beans", "abc", "23"]],
  ["a newer version", { version: 3, text: "8 beans" }, ["8 beans", "a", "123"]],
  ["a newer version without words", { version: 3, text: undefined }, [undefined, "a", "123"]],
  [
    "an older version",
    { version: 1, text: "?", comments: { objects: [] }, num_comments: 0 },
    ["Beans", "abc", "123"],
  ],
])("what is known of a post after %s", (_what, fields, known) => {
  const id = newId();
  const post = posts.take(record(id, whole));
  // The round trip drops undefined keys, so missing words arrive as a missing key.
  posts.take(JSON.parse(JSON.stringify(record(id, fields))));
  const pages = post.pages!.objects.map(({ item_page_id }) => item_page_id).join("");
  const comments = post.comments.objects.map(({ create_date }) => create_date).join("");
  expect([post.text, pages, comments]).toEqual(known);
});

test("a list that was kept takes back nothing that was heard since", () => {
  const kept = record(newId());
  const post = posts.take(kept);
  posts.take(record(post.item_id, { comments: { objects: [comment(4)] }, num_comments: 4 }));
  // The same object again is recognised and skipped. Merged anew, its comments 2 and 3 would push
  // out 4, since only held ones dated before 2 are kept.
  posts.take(kept);
  expect(post.comments.objects.map(({ create_date }) => create_date)).toEqual([2, 3, 4]);
});

test("a translation stays while the words do", () => {
  const id = newId();
  const post = posts.take(record(id));
  Object.assign(post, { text: "Bohnen", original_text: "Beans", showing_translation: true });
  posts.take(record(id));
  expect(post.text).toBe("Bohnen");
  posts.take(record(id, { version: 3 }));
  expect([post.text, post.showing_translation]).toEqual(["Beans", undefined]);
});

test("a comment below its post is the same as in the queue", () => {
  const id = newId();
  const item = { item_id: id } as ItemComment["item"];
  const [entry] = posts.takeEntries([
    { type: "comment", comment: comment(50, { item, is_approved: false }) },
  ]);
  // Version 2 is written into the comment held from the queue; it brings no item, so the earlier
  // one stays.
  const post = posts.take(
    record(id, { comments: { objects: [comment(50, { version: 2, is_approved: true })] } }),
  );
  expect(entry).toEqual({ type: "comment", comment: post.comments.objects[0] });
  expect(post.comments.objects[0]).toMatchObject({ is_approved: true, item });
});

test("one's own decisions hold until the post changes again, also when its record has gone", () => {
  const [approved, deleted] = [newId(), newId()];
  // A decision is kept by id, apart from the records, so it needs no held post. Version 3 covers 2
  // and 3 but not 4.
  posts.noteDecision(approved, 3);
  const versions = [2, 3, 4].map((version) => posts.isDecided({ obj_id: approved, version }));
  expect(versions).toEqual([true, true, false]);
  posts.noteDecision(deleted);
  const entries = posts.takeEntries([
    { type: "item", item: record(approved) },
    { type: "item", item: record(deleted) },
    { type: "comment", comment: comment(60, { item: { item_id: deleted } as ItemComment["item"] }) },
  ]);
  // Only a decision without a version counts as a deletion, and it hides the comment below that
  // post too.
  expect(entries.map((entry) => posts.isThere(entry))).toEqual([true, false, false]);
});

// Runs once for each event, so one added to EVENTS must clear the store as well.
test.each(Object.values(EVENTS))("after %s nothing is left of what somebody knew", (event) => {
  const id = newId();
  posts.take(record(id));
  callbacksService.notify(event);
  expect(posts.find(id)).toBeUndefined();
});
