/*
 * Checks what leaves the journal as a file: a PDF of the posts, a zip of the parts of one post, or
 * a single drawn picture. The files are read back in the test process with pdf-lib, fflate and
 * sharp, so the checks are about their contents and not just about a button that works. Too many
 * posts and posts without files are set up in the database first.
 */
import { buffer } from "node:stream/consumers";
import { unzipSync } from "fflate";
import { PDFDocument } from "pdf-lib";
import type { Page } from "playwright-core";
import sharp from "sharp";
import { DEMO } from "../service/people/demo";
import { choose, findPost, openAs } from "./journal_page";
import { expect, test } from "./kivora";

/**
 * Fetches the file from the test process instead of the page, so the link must hold a full address
 * that opens without the page's cookies.
 */
async function readPdf(page: Page): Promise<PDFDocument> {
  const address = await page.getByRole("link", { name: "View and Print PDF" }).getAttribute("href");
  return PDFDocument.load(await (await fetch(address!)).arrayBuffer());
}

test("a filtered journal goes on paper; of too many posts the most recent ones", async ({ kivora }) => {
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}/person.beatriz`);
  await page.getByRole("button", { name: "Print PDF" }).click();
  const pages = (await readPdf(page)).getPageCount();
  expect(pages).toBeGreaterThan(1);
  await page.getByRole("button", { name: "Exit" }).click();

  const { db } = kivora.service;
  // Only the columns of item are selected, so the row can be put back as it is under another
  // item_id.
  const post = db.get<object>(
    "SELECT item.* FROM item JOIN item_person USING (item_id) WHERE person_id = 'person.beatriz' AND approval_status = 1",
  )!;
  db.transaction(() => {
    // The copies come on top of the posts already there, which makes the journal long enough for
    // the offer of the most recent 80.
    for (let number = 0; number < 201; number++) {
      db.put("item", { ...post, item_id: `item.copy-${number}` });
      db.put("item_person", { item_id: `item.copy-${number}`, person_id: "person.beatriz" });
    }
  });
  await page.getByRole("button", { name: "Print PDF" }).click();
  await page.getByRole("button", { name: "Print Recent 80 Items" }).click();
  // At most four posts fit on a page by this reckoning, so 80 posts need 20 pages or more.
  expect((await readPdf(page)).getPageCount()).toBeGreaterThanOrEqual(80 / 4);
});

test("the pages, films and voices of a post are saved in one zip", async ({ kivora }) => {
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}/person.chloe`);
  // Waiting starts before Save is chosen, or a quick download could be missed.
  const download = page.waitForEvent("download");
  await choose(findPost(page, "My fish have a song"), "Save");
  const file = await download;
  expect(file.suggestedFilename()).toBe("collection.zip");
  const files = unzipSync(await buffer(await file.createReadStream()));
  // Sorted, because the order inside the zip doesn't matter. The length below rules out an empty
  // picture.
  expect(Object.keys(files).sort()).toEqual(["page-1-drawing.jpg", "page-1-voice-caption.mp3"]);
  expect(files["page-1-drawing.jpg"]!.length).toBeGreaterThan(1000);
});

test("a note without a picture is drawn, and what has nothing to save says so", async ({ kivora }) => {
  const page = await openAs(kivora, "teacher", `/class/${DEMO.room12}/person.chloe`);
  const download = page.waitForEvent("download");
  await choose(findPost(page, "Today we counted the beans"), "Save");
  const file = await download;
  expect(file.suggestedFilename()).toBe("drawing.png");
  const { width, height } = await sharp(await buffer(await file.createReadStream())).metadata();
  expect([width, height]).toEqual([868, 439]);

  const { db, now } = kivora.service;
  // Without an image the link post has nothing to save. The new date brings it to the top of the
  // journal, where it is drawn without scrolling.
  db.run("UPDATE item SET image = NULL, create_date = @now WHERE primary_item_type = 'link'", { now: now() });
  await page.goto(`/#/class/${DEMO.room12}`);
  await choose(findPost(page, "For rainy afternoons"), "Save");
  await page.getByText("This post has no files to save.").waitFor();
});
