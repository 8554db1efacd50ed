/*
 * Checks which words of a page are kept for those who hear it, and in what order. Most tests hand
 * bare canvas objects to readObjects, where a later object lies above an earlier one and may cover
 * it. The last one spoils the stored words of the service's own pages and lets readOlderPages
 * restore them in the background.
 */
import { expect, test } from "vitest";
import { DEMO } from "../people/demo";
import { startTestService } from "../test_service";
import { readObjects, readOlderPages } from "./page_words";
import { JPEG, upload } from "./test_posts";

const kivora = await startTestService();
const { service } = kivora;
const { db } = service;

const wordsOn = async (objects: unknown[]) => (await readObjects(service, objects)).words;

test("a page is heard as one reads it, without what its author keeps from being read out", async () => {
  const label = (text: string, left: number, top: number, more = {}) => ({
    type: "textbox",
    ...{ text, left, top, height: 20, ...more },
  });
  // "Day 5" lies 5 higher than "Day 1" but is read after it: so close in height they count as one
  // line, read from the left. The label with only a zero-width space has no text left once that is
  // taken out.
  const words = await wordsOn([
    label("The root", 0, 200),
    label("Day 5", 300, 45),
    label("Day 1", 100, 50),
    { type: "image", left: 0, top: 400, height: 100, kivoraAltText: "A bean with a white root" },
    label("* * *", 0, 600, { kivoraIsAccessible: false }),
    label("\u200B", 0, 700),
    null,
  ]);
  expect(words).toBe("Day 1\nDay 5\nThe root\nA bean with a white root");
});

const teacher = kivora.as(DEMO.teacher);
const { default: sharp } = await import("sharp");
const pictureOf = (alpha: number) =>
  sharp({ create: { width: 8, height: 8, channels: 4, background: { r: 0, g: 0, b: 0, alpha } } })
    .png()
    .toBuffer();
const photo = await upload(teacher, "jpg", JPEG);
const screenshot = await upload(teacher, "png", await pictureOf(1));
const border = await upload(teacher, "png", await pictureOf(0));

const CENTRED = { originX: "center", originY: "center" };
const BLACK = { fill: "rgba(0, 0, 0, 1)" };
/**
 * Centred on the same point as the 200 by 40 text below, this reaches 5 beyond it on each side.
 * Moved to 105 it still hides half of the text, more than the quarter allowed. Moved to 190 it
 * starts at 85 and hides 15 of 200. Upright at 130 it spans 105 to 155 and misses the text, which
 * ends at 100.
 */
const bar = { type: "kivoraRoundedRect", ...CENTRED, left: 0, top: 0, width: 210, height: 50, ...BLACK };

test.each<[what: string, isCovered: boolean, above: object]>([
  ["a black bar", true, bar],
  ["one over half of it", true, { ...bar, left: 105 }],
  ["one that touches its edge", false, { ...bar, left: 190 }],
  ["one that stands upright beside it", false, { ...bar, left: 130, angle: 90 }],
  ["one that is see-through", false, { ...bar, fill: "rgba(0, 0, 0, 0.5)" }],
  ["a frame around it", false, { ...bar, fill: "rgba(0, 0, 0, 0.0)", stroke: "#000000" }],
  ["a filled label", true, { ...bar, type: "textbox", text: "", backgroundColor: "#ffffff" }],
  ["another text", false, { ...bar, type: "textbox", text: "", backgroundColor: "rgba(0, 0, 0, 0.0)" }],
  ["a heart", true, { ...bar, type: "group", kivoraGroupType: "shape", objects: [BLACK] }],
  ["a drawing", false, { ...bar, type: "group", kivoraGroupType: "drawing", objects: [BLACK] }],
  ["a photo", true, { ...bar, type: "image", src_S3id: photo }],
  ["a screenshot", true, { ...bar, type: "image", src_S3id: screenshot }],
  ["a border", false, { ...bar, type: "image", src_S3id: border }],
])("beneath %s, a text is covered: %s", async (_what, isCovered, above) => {
  const text = { ...bar, type: "textbox", text: "reads below grade", width: 200, height: 40 };
  expect(await wordsOn([text, above])).toBe(isCovered ? "" : "reads below grade");
  // The same two objects the other way round: what lies beneath the text hides nothing.
  expect(await wordsOn([above, text])).toBe("reads below grade");
});

test("what a picture shows is told as long as others see some of it", async () => {
  const picture = { ...bar, type: "image", height: 200, kivoraAltText: "Our garden", src_S3id: photo };
  // The bar hides 50 of 200 in height, a quarter. That would silence a text, but a picture is told
  // until nine tenths of it are hidden.
  expect(await wordsOn([picture, bar])).toBe("Our garden");
  expect(await wordsOn([picture, { ...bar, height: 210 }])).toBe("");
});

test("older pages are read once, and anew where their words tell more than one sees", async () => {
  await Promise.all(service.running);
  const words = () => db.column("SELECT words FROM item_page ORDER BY item_id, item_page_id");
  const before = words();
  expect(before.join()).toContain("Day 12");
  // An empty is_drawn_over marks a page as not read yet; without it readOlderPages would pass the
  // page by and the false words would stay.
  db.run("UPDATE item_page SET words = 'covered', is_drawn_over = NULL");
  readOlderPages(service);
  await Promise.all(service.running);
  expect(words()).toEqual(before);
});
