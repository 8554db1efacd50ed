// @vitest-environment jsdom
import { Rect } from "fabric";
import { expect, test } from "vitest";
import type { SavedObject } from "../../canvas";
import { compositeImageMapOf } from "./composite_image_map";

const size = { width: 800, height: 600 };
/**
 * At a scale of 2 on a picture of 800 by 600, a page point is doubled and then moved by 400 and
 * 300: x 40 becomes 480.
 */
const hotspots = (object: object) => compositeImageMapOf({ objects: [object as SavedObject] }, size, 2);

test.each([
  { originX: "left", originY: "top", angle: 0 },
  { originX: "center", originY: "center", angle: 30 },
  { originX: "left", originY: "top", angle: 90 },
  { originX: "right", originY: "bottom", angle: 200 },
] as const)("a hotspot lies on its object: %o", (place) => {
  const box = { left: 40, top: -25, width: 50, height: 20, scaleX: 2, scaleY: 0.5, ...place };
  // Fabric's own corners are the reference, so turning and origins are checked against what the
  // canvas would draw. Its default stroke would widen the box, hence the width of 0.
  const corners = new Rect({ ...box, strokeWidth: 0 }).getCoords();
  const { tl, tr, br, bl } = hotspots({ type: "rect", audioSrc_S3id: "sound", ...box })[0]!.coords;
  // Fabric gives the corners clockwise from the top left, so the names have to be listed in that
  // order.
  for (const [index, corner] of [tl, tr, br, bl].entries()) {
    expect(corner.x).toBeCloseTo(corners[index]!.x * 2 + 400);
    expect(corner.y).toBeCloseTo(corners[index]!.y * 2 + 300);
  }
});

test("an object's link comes before its sound, and what does nothing has no hotspot", () => {
  const kivoraLink = { type: "external", destination: "https://example.org" };
  const [hotspot] = hotspots({ type: "rect", kivoraLink, audioSrc_S3id: "sound" });
  expect(hotspot!.actions).toEqual([
    { action: "link", payload: kivoraLink },
    { action: "audio", payload: { audioSrc_S3id: "sound" } },
  ]);
  expect(hotspots({ type: "rect" })).toEqual([]);
});
