/*
 * Swaps the post store for one that holds posts in memory, and asks `hasContent` about drawings
 * beside their stored pages. `kept` belongs to the whole file and is not emptied between tests, so
 * a further test that saves would find earlier posts in it.
 */
import { expect, test, vi } from "vitest";
import type { SavedObject } from "../../canvas";
import { savePost } from "./save_post";
import { hasContent, type PostContent, type UnfinishedPost } from "./unfinished_post";

const kept: UnfinishedPost[] = [];
// Vitest moves this call above the imports. The factory may therefore mention `kept` only inside
// `save`, which runs later, when the array exists.
vi.mock("./post_store", () => ({
  postStore: {
    save: async (post: UnfinishedPost) => {
      const { files = {} } = (post as { data: { files?: object } }).data;
      // The second argument becomes the error's name, the one browsers use for full storage. It is
      // thrown before the push, so a refused post never gets into `kept`.
      if (Object.keys(files).length) throw new DOMException("", "QuotaExceededError");
      kept.push(post);
    },
  },
}));

const drawing = (ids: string[], objects: SavedObject[] = []) => {
  const captionData = { text: null, audio: null, audioCaptionDuration: null };
  const pageData = ids.map((id) => ({ id, fabricData: { objects }, videoData: null, captionData }));
  return { type: "canvas", data: { pageData, unSavedObjects: [] }, attachment: null } as PostContent & {
    type: "canvas";
  };
};

test("a device without room for a photo keeps what was drawn beside it", async () => {
  const stroke = { type: "path" };
  const content = drawing(["page"], [stroke, { type: "image", src: "blob:photo" }]);
  const data = { ...content.data, files: { "blob:photo": new Blob(["photo"]) } };
  const post = { ...content, data, personId: "person", classId: "class", id: "1", timestamp: 1 };
  await savePost(post);
  expect(kept).toMatchObject([
    { data: { pageData: [{ fabricData: { objects: [stroke] } }], unSavedObjects: [{ url: "blob:photo" }] } },
  ]);
});

test.for([
  ["only opened", ["a", "b"], false],
  ["put into another order", ["b", "a"], true],
  ["reduced by its last page", ["a"], true],
] as const)("a stored post that was %s", ([, ids, isWorth]) => {
  const stored = ["a", "b"].map((item_page_id) => ({ item_page_id }));
  // With no recording and no page marked `isDirty`, the answer rests on the comparison of page ids
  // alone.
  expect(hasContent(drawing([...ids]), stored as never)).toBe(isWorth);
});
