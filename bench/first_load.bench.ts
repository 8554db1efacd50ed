import { readFileSync } from "node:fs";
import { join } from "node:path";
import { gzipSync } from "node:zlib";
import { median, type Bench } from "./bench";
import { timeToFirstContent } from "./unwatched_page";

const RUNS = 5;

/** What a visitor waits for: the scripts of the signed-out page, and its first words on a slow device. */
export default {
  name: "First load",
  async run(kivora) {
    const { page } = await kivora.openSlowly("/", 1);
    await page.waitForLoadState("networkidle");
    const addresses = await page.evaluate(() =>
      performance.getEntriesByType("resource").map((entry) => new URL(entry.name).pathname),
    );
    const scripts = new Set(addresses.filter((path) => path.endsWith(".js")));
    await page.context().close();
    const times: number[] = [];
    for (let run = 0; run < RUNS; run++) times.push(await timeToFirstContent(kivora.url, 4));
    const bytes = [...scripts].reduce(
      (sum, script) => sum + gzipSync(readFileSync(join(kivora.page, script))).length,
      0,
    );
    return [
      { what: "Script of the signed-out page, compressed", value: bytes / 1024, unit: "KB", limit: 200 },
      {
        what: "First screen on a four times slower processor",
        value: median(times),
        unit: "ms",
        limit: 1000,
      },
    ];
  },
} satisfies Bench;
