import { readFile, rm } from "node:fs/promises";
import { extname, join } from "node:path";
import { chromium, type BrowserContextOptions, type Page } from "playwright-core";
import { inject, test as base } from "vitest";
import { buildPiece } from "./build_piece";
import { OpenedPages } from "./opened_pages";

export { expect } from "vitest";

const ORIGIN = "http://localhost";
const TYPES: Record<string, string> = {
  ".html": "text/html",
  ".js": "text/javascript",
  ".css": "text/css",
  ".svg": "image/svg+xml",
  ".woff2": "font/woff2",
};

/** Opens single parts of Kivora in the browser, without the app around them. */
export class Workbench extends OpenedPages {
  readonly #builds = new Map<string, Promise<string>>();

  /** `piece` names a module in `workbench/` that shows the part, such as "canvas/pens.tsx". */
  async open(piece: string, options: BrowserContextOptions = {}): Promise<Page> {
    if (!this.#builds.has(piece)) this.#builds.set(piece, buildPiece(piece));
    const folder = await this.#builds.get(piece)!;
    const page = await this.newPage(options);
    await page.route(`${ORIGIN}/**`, async (route) => {
      const { pathname } = new URL(route.request().url());
      const file = pathname === "/" ? "/index.html" : pathname;
      // Pictures are the same everywhere, and were made with the whole page.
      const root = file.startsWith("/images/") ? inject("page") : folder;
      const body = await readFile(join(root, file)).catch(() => undefined);
      await route.fulfill(body ? { body, contentType: TYPES[extname(file)] } : { status: 404 });
    });
    await page.goto(ORIGIN);
    return page;
  }

  async stop(): Promise<void> {
    await this.browser.close();
    for (const folder of await Promise.all(this.#builds.values()))
      await rm(folder, { recursive: true, force: true });
  }
}

/** `test("…", async ({ workbench }) => { const page = await workbench.open("canvas/pens.tsx"); … })` */
export const test = base
  .extend("runningWorkbench", { scope: "file" }, async ({}, { onCleanup }) => {
    const workbench = new Workbench(await chromium.connect(inject("browser")));
    onCleanup(() => workbench.stop());
    return workbench;
  })
  .extend("workbench", async ({ runningWorkbench }, { onCleanup }) => {
    onCleanup(() => runningWorkbench.closePages());
    return runningWorkbench;
  });
