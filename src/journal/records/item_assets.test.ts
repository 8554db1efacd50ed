// @vitest-environment jsdom
import { expect, test } from "vitest";
import { findItemAssets, getFileExtensionFromAssetUrl } from "./item_assets";

test("each file of a post is named after its place", () => {
  const pages = [
    { composite_image_url: "/1.jpg", audio_caption_url: "/say.mp3" },
    {
      composite_image_url: "/2.jpg",
      video_url: "/2.mp4",
      composite_image_map: {
        compositeImageMap: [
          {
            actions: [
              { action: "audio", payload: { audioSrc: "/a.mp3" } },
              { action: "link", payload: {} },
            ],
          },
          { actions: [{ action: "audio", payload: { audioSrc: "/b.mp3" } }] },
        ],
      },
    },
  ];
  // Sounds are counted across all hotspots of a page, so the one in the second hotspot gets number
  // 2. The link, and the video that page 1 lacks, leave no entry.
  const assets = findItemAssets({ pages: { objects: pages }, attachment: { url: "/plan.pdf" } } as never);
  expect(assets.map(({ name, url }) => `${name} ${url}`)).toEqual([
    "page-1-drawing /1.jpg",
    "page-1-voice-caption /say.mp3",
    "page-2-video /2.mp4",
    "page-2-drawing /2.jpg",
    "page-2-audio-attachment-1 /a.mp3",
    "page-2-audio-attachment-2 /b.mp3",
    "attachment /plan.pdf",
  ]);
});

// The query and the fragment are cut off before the ending is looked for, and its case is kept. A
// dot in a folder's name doesn't count, `%2F` stays encoded so that the path ends in dots, and an
// address that can't be parsed gives nothing instead of throwing.
test.each([
  ["https://files.test/a/kite.mp4?token=x.y", ".mp4"],
  ["/files/kite.JPG#top", ".JPG"],
  ["/files.old/kite", ""],
  ["/files/kite.sh%2F..", ""],
  ["http://[", ""],
])("only a plain ending of the address goes into the file's name: %s", (url, extension) => {
  expect(getFileExtensionFromAssetUrl(url)).toBe(extension);
});
