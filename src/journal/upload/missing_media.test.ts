/*
 * Puts one canvas object at a time on the second page of a post and checks whether
 * `findMissingMedia` reports that page.
 */
import { expect, test } from "vitest";
import type { SavedObject } from "../../canvas";
import type { PageUploadData } from "../../creative_tools";
import { findMissingMedia } from "./missing_media";

const upload = (object: SavedObject) => {
  // Voice and film of the page itself are left empty, so a finding can only come from the object.
  const page = { action: "update", fabricData: { objects: [object] }, videoData: null, captionData: {} };
  return {
    sortedPageIds: ["one", "two"],
    pages: { one: { action: "keep" as const }, two: page as unknown as PageUploadData },
    deletedPages: [],
  };
};

/**
 * Only the key counts, since the lookup asks whether the address is in the record.
 */
const stored = { "blob:up": {} };

test.each<[string, SavedObject, boolean]>([
  ["a photo that is up", { type: "image", src: "blob:up", src_S3id: "1.png" }, false],
  ["one whose bytes never arrived", { type: "image", src: "blob:lost", src_S3id: "1.png" }, true],
  ["one of the service", { type: "image", src: "http://files/1.png", src_S3id: "1.png" }, false],
  ["one from elsewhere", { type: "image", src: "http://elsewhere/1.png" }, true],
  ["the voice of a label", { type: "textbox", audioSrc: "blob:lost" }, true],
  ["a film without its poster", { type: "kivoraVideo", src: "data:x", videoSrc: "blob:up" }, true],
  ["a photo in a group", { type: "group", objects: [{ type: "image", src: "blob:lost" }] }, true],
  ["a stroke", { type: "path" }, false],
])("what the service lacks: %s", (_, object, isMissing) => {
  // The kept first page still counts, hence 2. The film gives one finding, not two, because its
  // `videoSrc` is stored and only its `src` is missing.
  expect(findMissingMedia(upload(object), stored).map(({ pageNumber }) => pageNumber)).toEqual(
    isMissing ? [2] : [],
  );
});
