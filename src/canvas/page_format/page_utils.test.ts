/*
 * Pins down which media addresses of a page and its caption count as local, how font families are
 * gathered from several pages, and the order of both results.
 */
import { expect, test } from "vitest";
import { getFontFamiliesFromPages } from "./fonts_of_pages";
import { getOutstandingAssetUploads } from "./page_utils";

test("media of this device are still to be uploaded, those of the service aren't", () => {
  const page = {
    objects: [
      { type: "image", src: "blob:http://localhost/1" },
      { type: "image", src: "https://assets.example/2.png" },
      { type: "kivoraVideo", src: "data:image/png;base64,AA", videoSrc: "blob:http://localhost/3" },
      { type: "textbox", audioSrc: "blob:http://localhost/4" },
    ],
  };
  const caption = { audio: { audioUrl: "file:///voices/5.m4a" } };
  // Each object gives audioSrc, videoSrc and src in that order, so the video's blob comes before
  // its data URL; the caption's address is put last.
  expect(getOutstandingAssetUploads(page, caption)).toEqual([
    "blob:http://localhost/1",
    "blob:http://localhost/3",
    "data:image/png;base64,AA",
    "blob:http://localhost/4",
    "file:///voices/5.m4a",
  ]);
});

test("the fonts of a post are those of all its pages, also inside groups", () => {
  const pages = [
    { canvas_json: { objects: [{ type: "textbox", fontFamily: "Baloo 2" }, { type: "rect" }] } },
    { canvas_json: null },
    {
      canvas_json: {
        objects: [
          { type: "group", objects: [{ type: "text", fontFamily: "Lora" }] },
          { type: "textbox", fontFamily: "Baloo 2" },
        ],
      },
    },
  ];
  // The null page adds nothing, and the second "Baloo 2" is dropped because a Set keeps a value at
  // its first place.
  expect(getFontFamiliesFromPages(pages)).toEqual(["Baloo 2", "Lora"]);
});
