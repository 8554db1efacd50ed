import { getDocument } from "pdfjs-dist/legacy/build/pdf.mjs";
import { expect, test } from "vitest";
import { PdfPages } from "./pdf_pages";

test("a mark that only steers machines takes no words along", async () => {
  const pages = await PdfPages.start("Garden");
  await pages.text("Seven\u0000 beans\ncame up.", { size: 12 });
  const document = await getDocument({ data: await pages.finish() }).promise;
  const { items } = await (await document.getPage(1)).getTextContent();
  expect(items.map((item) => ("str" in item ? item.str : "")).join("")).toBe("Seven beanscame up.");
  await document.destroy();
});
