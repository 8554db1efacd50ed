/*
 * Runs hand-made pages through `preparePages` with a table that holds a single file, and checks
 * both parts of the result: the pages that remain and the list of what was lost. A local address
 * found in the table is replaced by the stored one; a local address that is missing from it ends
 * up in the list.
 */
import { expect, test } from "vitest";
import type { PageRecord, SavedObject } from "../../canvas";
import { preparePages } from "./prepare_pages";

const files = { "blob:up": { s3id: "up.png", signedS3URL: "http://files/up.png" } };
/**
 * `others` is spread last and replaces whole fields: a test that passes `captionData` has to give
 * all of it.
 */
const page = (objects: SavedObject[], others: Partial<PageRecord> = {}): PageRecord => ({
  id: "page",
  fabricData: { objects },
  videoData: null,
  captionData: { text: "Words", audio: null, audioCaptionDuration: null },
  ...others,
});

test("files that are up go by their lasting address; what isn't up is left out and listed", () => {
  const stroke = { type: "path" };
  const { pageData, unSavedObjects } = preparePages(
    [
      page([
        stroke,
        { type: "image", src: "blob:up" },
        { type: "image", src: "data:image/png;base64,AAAA" },
        { type: "textbox", text: "Hi", audioSrc: "blob:lost", audioSrc_S3id: "x" },
        { type: "kivoraVideo", src: "blob:up", videoSrc: "blob:lost" },
      ]),
    ],
    files,
  );
  // The textbox loses only its voice, together with the old `audioSrc_S3id`. The film goes
  // entirely although its poster is up, because `videoSrc` is checked first.
  expect(pageData[0]?.fabricData.objects).toEqual([
    stroke,
    { type: "image", src: "http://files/up.png", src_S3id: "up.png" },
    { type: "textbox", text: "Hi" },
  ]);
  // The order is that of the objects on the page. The data address names its own type, while a
  // blob address doesn't, so the film is listed under the fallback "video".
  expect(unSavedObjects.map(({ type }) => type)).toEqual(["image/png", "audioOnObject", "video"]);
});

test("voices and films of pages are unfinished in the same way", () => {
  const caption = (audioUrl: string) => ({ text: "Words", audio: { audioUrl }, audioCaptionDuration: 3 });
  const { pageData, unSavedObjects } = preparePages(
    [
      page([], { captionData: caption("blob:up"), videoData: { videoUrl: "blob:up", thumbnailUrl: "t" } }),
      page([], { captionData: caption("blob:lost"), videoData: { videoUrl: "blob:lost" } }),
    ],
    files,
  );
  expect(pageData[0]).toMatchObject({
    captionData: { audio: { audioUrl: "http://files/up.png" }, audioId: "up.png" },
    videoData: { videoId: "up.png", videoUrl: "http://files/up.png", thumbnailUrl: "t" },
  });
  expect(pageData[1]).toMatchObject({ captionData: { text: "Words", audio: null }, videoData: null });
  // Only the second page adds to the list, and its film comes first because `preparePages` handles
  // the video of a page before its caption.
  expect(unSavedObjects.map(({ type }) => type)).toEqual(["video", "audio"]);
});
