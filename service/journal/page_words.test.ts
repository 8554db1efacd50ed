import { expect, test } from "vitest";
import { startTestService } from "../test_service";
import { readOlderPages, wordsOn } from "./page_words";

const { service } = await startTestService();
const { db } = service;

test("a page is heard as one reads it, without what its author keeps from being read out", () => {
  const label = (text: string, left: number, top: number, more = {}) => ({
    type: "textbox",
    ...{ text, left, top, height: 20, ...more },
  });
  const words = wordsOn([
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

test("pages from before their words were kept are read once", async () => {
  await Promise.all(service.running);
  const words = () => db.column("SELECT words FROM item_page ORDER BY item_id, item_page_id");
  const before = words();
  expect(before.join()).toContain("Day 12");
  db.run("UPDATE item_page SET words = NULL");
  readOlderPages(service);
  await Promise.all(service.running);
  expect(words()).toEqual(before);
});
