// @vitest-environment jsdom
import { expect, test } from "vitest";
import type { CanvasSceneData, SavedObject } from "../../canvas";
import { cleanPastedObject, cleanPastedPage, isOwnMedia } from "./clean_pasted";

// A blob address carries the origin that made it, which is what gets compared. Of the data URLs
// the PNG passes, while HTML and SVG don't, as they can hold script.
test.each([
  [`blob:${location.origin}/1`, true],
  ["data:image/png;base64,AA", true],
  ["data:text/html,<script>", false],
  ["data:image/svg+xml,<svg>", false],
  ["https://tracker.example/pixel.png", false],
  ["javascript:alert(1)", false],
])("media at %s may be pasted: %s", (url, isGood) => expect(isOwnMedia(url)).toBe(isGood));

const link = (destination: string) => ({ type: "external", destination });
const rect = (more: object) => ({ type: "rect", ...more }) as SavedObject;

test("a pasted object leaves foreign media and dangerous links behind", () => {
  expect(cleanPastedObject(rect({ kivoraLink: link("https://example.org") }))?.kivoraLink).toBeTruthy();
  // A refused link costs the object only its link; an unknown type, as in the next case, costs the
  // whole object.
  expect(cleanPastedObject(rect({ kivoraLink: link("javascript:alert(1)") }))?.kivoraLink).toBeNull();
  expect(cleanPastedObject(rect({ type: "noSuchThing" }))).toBeUndefined();
  // Of three parts one is left: null has no type, and the picture has a foreign src. The group
  // itself stays.
  const group = rect({
    type: "group",
    objects: [rect({}), null, rect({ src: "https://tracker.example/1.png" })],
  });
  expect(cleanPastedObject(group)?.objects).toHaveLength(1);
});

test("a pasted page is read, whatever has written it", () => {
  expect(cleanPastedPage({} as CanvasSceneData)).toBeUndefined();
  // Only backgroundColor holds this paper, yet cleaning turns both paper fields white.
  const paper = { type: "pattern", source: "https://tracker.example/1.png" };
  const page = { objects: [null, rect({})], background: null, backgroundColor: paper };
  expect(cleanPastedPage(page as unknown as CanvasSceneData)).toMatchObject({
    objects: [{ type: "rect" }],
    backgroundColor: "#ffffff",
  });
});
