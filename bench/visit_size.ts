import { readFileSync } from "node:fs";
import { join } from "node:path";
import { gzipSync } from "node:zlib";
import type { BenchedKivora } from "./bench";

/** Kilobytes, compressed, of the files of a kind that a first visit to the address loads. */
export async function sizeOfVisit(kivora: BenchedKivora, path: string, kind: RegExp): Promise<number> {
  const { page } = await kivora.openSlowly(path, 1);
  await page.waitForLoadState("networkidle");
  const addresses = await page.evaluate(() =>
    performance.getEntriesByType("resource").map((entry) => new URL(entry.name).pathname),
  );
  await page.context().close();
  const files = new Set(addresses.filter((address) => kind.test(address)));
  const bytes = [...files].map((file) => gzipSync(readFileSync(join(kivora.page, file))).length);
  return bytes.reduce((sum, size) => sum + size, 0) / 1024;
}
