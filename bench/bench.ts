import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { chromium, type Browser, type CDPSession, type Page } from "playwright-core";
import { findChromium } from "../e2e/chromium";
import { startServer, type RunningService } from "../service/server";

export interface Row {
  what: string;
  /** NaN where this system doesn't tell: the row is left out. */
  value: number;
  unit: string;
  /** The figure to stay under. */
  limit?: number;
}

export interface BenchedKivora extends RunningService {
  browser: Browser;
  /** The folder of the built page. */
  page: string;
  /** A page on a processor that is that many times slower, as on a cheap tablet. */
  openSlowly(path: string, slowdown?: number): Promise<{ page: Page; devTools: CDPSession }>;
}

export interface Bench {
  name: string;
  run(kivora: BenchedKivora): Promise<Row[]>;
}

/** A Kivora as people get it: with demo data, in a real browser. Each measurement has its own. */
export async function withKivora<Result>(
  page: string,
  work: (kivora: BenchedKivora) => Promise<Result>,
): Promise<Result> {
  const folder = mkdtempSync(join(tmpdir(), "kivora-bench-"));
  const running = await startServer({ port: 0, dataFolder: folder }, { page });
  const browser = await chromium.launch({
    executablePath: findChromium(),
    args: [
      "--use-fake-device-for-media-stream",
      "--use-fake-ui-for-media-stream",
      "--disable-background-networking",
      "--enable-precise-memory-info",
    ],
  });
  try {
    return await work({
      ...running,
      browser,
      page,
      async openSlowly(path, slowdown = 4) {
        const context = await browser.newContext({ baseURL: running.url });
        const opened = await context.newPage();
        const devTools = await context.newCDPSession(opened);
        await devTools.send("Emulation.setCPUThrottlingRate", { rate: slowdown });
        await opened.goto(path, { waitUntil: "commit" });
        return { page: opened, devTools };
      },
    });
  } finally {
    await browser.close();
    await running.stop();
    rmSync(folder, { recursive: true, force: true });
  }
}

export function median(values: number[]): number {
  return percentile(values, 50);
}

export function percentile(values: number[], percent: number): number {
  const sorted = [...values].sort((a, b) => a - b);
  return sorted[Math.min(sorted.length - 1, Math.floor((sorted.length * percent) / 100))] ?? 0;
}
