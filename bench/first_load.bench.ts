import { readFileSync } from "node:fs";
import { join } from "node:path";
import { gzipSync } from "node:zlib";
import { median, type Bench } from "./bench";

const RUNS = 5;

/** What a visitor waits for: the scripts of the signed-out page, and its first words on a slow device. */
export default {
  name: "First load",
  async run(kivora) {
    const scripts = new Set<string>();
    const times: number[] = [];
    for (let run = 0; run < RUNS; run++) {
      const { page } = await kivora.openSlowly("/");
      await page.waitForFunction(() => document.getElementById("root")!.innerText.trim().length > 0);
      times.push(await page.evaluate(() => performance.now()));
      for (const script of await page.evaluate(() =>
        performance
          .getEntriesByType("resource")
          .map((entry) => new URL(entry.name).pathname)
          .filter((path) => path.endsWith(".js")),
      )) {
        scripts.add(script);
      }
      await page.context().close();
    }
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
