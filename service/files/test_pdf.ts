/*
 * Reads a PDF back into one string for each page.
 */
import { getDocument } from "pdfjs-dist/legacy/build/pdf.mjs";

/** The words on each page. */
export async function wordsInPdf(data: Uint8Array): Promise<string[]> {
  const document = await getDocument({ data, verbosity: 0 }).promise;
  const words: string[] = [];
  for (let page = 1; page <= document.numPages; page++) {
    const { items } = await (await document.getPage(page)).getTextContent();
    // Items that only mark content have no `str`; the pieces are joined without spaces.
    words.push(items.map((item) => ("str" in item ? item.str : "")).join(""));
  }
  await document.destroy();
  return words;
}
