/*
 * Builds small PDFs, some with other documents appended, and reads them back to see which words
 * end up on which page. `wordsInPdf` gives one text for each page, so the length of its result is
 * the number of pages. The demo's diary is found by a path from the folder that the tests are run
 * in.
 */
import { rm, truncate, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { deflateSync } from "node:zlib";
import { getDocument } from "pdfjs-dist/legacy/build/pdf.mjs";
import sharp from "sharp";
import { expect, test } from "vitest";
import { PdfPages } from "./pdf_pages";
import { PdfWriter } from "./pdf_writer";
import { wordsInPdf } from "./test_pdf";

test("a mark that only steers machines takes no words along", async () => {
  const pages = await PdfPages.start("Garden");
  await pages.text("Seven\u0000 beans\ncame up.", { size: 12 });
  expect(await wordsInPdf(await pages.finish())).toEqual(["Seven beanscame up."]);
});

test("a long name ends beside the logo, and the lines below have all the width", async () => {
  const pages = await PdfPages.start("Codes");
  await pages.logo();
  // These 180 letters need several lines. The first begins at 794, above the logo's end at 774,
  // and has 499 - 90 = 409 points; the second begins at 794 - 22.4 = 771.6 and has all 499.
  await pages.text("Longname ".repeat(20), { size: 16, weight: 700 });
  const document = await getDocument({ data: await pages.finish() }).promise;
  const { items } = await (await document.getPage(1)).getTextContent();
  const ends = new Map<number, number>();
  for (const item of items) {
    if (!("str" in item) || !item.str.includes("Longname")) continue;
    const [, , , , x, y] = item.transform as number[];
    ends.set(y!, Math.max(ends.get(y!) ?? 0, x! + item.width));
  }
  const logo = items.find((item) => "str" in item && item.str === "Kivora") as { transform: number[] };
  const [first, second] = ends.values();
  expect(first).toBeLessThan(logo.transform[4]! - 25);
  expect(second).toBeGreaterThan(logo.transform[4]!);
  await document.destroy();
});

test("a photo from a phone leaves room for the words below it", async () => {
  const photo = join(tmpdir(), `kivora-${process.pid}.png`);
  await sharp({ create: { width: 30, height: 40, channels: 3, background: "#ffffff" } }).toFile(photo);
  const writer = new PdfWriter("Garden");
  writer.text("Felix", { size: 16 });
  writer.picture(photo);
  // The last line break makes this 13 lines of 16.8 points, 218.4 in all. At its full 626 points
  // the picture would leave only 97.6 for them, so it shrinks to 505.2.
  writer.text("Seven beans came up.\n".repeat(12), { size: 12 });
  expect(await wordsInPdf(await writer.finish())).toHaveLength(1);
  await rm(photo);
});

test("a name needs no sheet before a PDF: it stands above its first page", async () => {
  const pages = await PdfPages.start("Garden");
  await pages.text("Felix", { size: 16 });
  await pages.append("service/journal/demo/files/bean_diary.pdf", 0);
  const [first, ...others] = await wordsInPdf(await pages.finish());
  expect(first).toMatch(/Our bean diary.*Felix/);
  expect(others).toHaveLength(1);
});

test("a PDF that is too large to print takes the room of no other", async () => {
  const large = join(tmpdir(), `kivora-${process.pid}.pdf`);
  await writeFile(large, "");
  // This takes the file past the limit of 100,000,000 bytes without writing them. Its size must
  // not be added to the sum, or the diary would be refused too.
  await truncate(large, 150_000_000);
  const pages = await PdfPages.start("Garden");
  await pages.append(large, 0);
  await rm(large);
  pages.newPage();
  await pages.text("Felix", { size: 16 });
  await pages.append("service/journal/demo/files/bean_diary.pdf", 0);
  const [own, ...others] = await wordsInPdf(await pages.finish());
  expect(own).toContain("This PDF can't be printed here.");
  expect(others).toHaveLength(2);
});

test.each([
  { size: 1_000, isPrinted: true },
  { size: 40_000_000, isPrinted: false },
])("whether a PDF is printed whose parts unpack to $size bytes: $isPrinted", async ({ size, isPrinted }) => {
  const parts =
    "<</Type/Catalog/Pages 2 0 R>> <</Type/Pages/Kids[3 0 R]/Count 1>> <</Type/Page/Parent 2 0 R>>";
  // Each pair is an object's number and where it begins in `parts`: 1 0 2 29 3 65. Padded to 20
  // letters, they fill what `/First 20` skips.
  const places = [1, 2, 3].map((id) => `${id} ${parts.split(" <<", id - 1).join(" <<").length}`);
  // Spaces pack well, so the file stays small, and only unpacking shows that 40,000,000 is more
  // than 2 ** 25 = 33,554,432.
  const packed = deflateSync(`${places.join(" ").padEnd(20)}${parts}`.padEnd(size));
  const path = join(tmpdir(), `kivora-${process.pid}.pdf`);
  const list = `4 0 obj <</Type/ObjStm/N 3/First 20/Filter/FlateDecode/Length ${packed.length}>>`;
  const end = "\nendstream\nendobj\ntrailer <</Root 1 0 R>>\n%%EOF";
  await writeFile(path, [`%PDF-1.5\n${list}\nstream\n`, packed, end]);
  const pages = await PdfPages.start("Garden");
  await pages.append(path, 0);
  await rm(path);
  const [own, ...others] = await wordsInPdf(await pages.finish());
  // A printed page comes second, after a sheet that stays empty; a refused one leaves the notice
  // on the only sheet.
  expect([!own, others.length]).toEqual([isPrinted, isPrinted ? 1 : 0]);
});
