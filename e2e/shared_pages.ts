import type { Page } from "playwright-core";
import type { TestContext } from "vitest";
import { LAPTOP, type DeviceOptions } from "./chromium";
import type { OpenedPages } from "./opened_pages";
import { test as served } from "./served_piece";
import { test as plain } from "./workbench";

export { expect } from "vitest";

declare global {
  /** A piece that can put everything back by itself does it here. The others are loaded again. */
  var beginAnew: () => void | Promise<void>;
}

/**
 * Pages in which the tests of a file follow each other: to open a new one takes longer than most of them. Each test
 * begins anew there. What it can't put back, such as a clock or another camera, needs a page of its own. That closes
 * the shared ones, too, so such tests stand at the end of their file.
 */
export class SharedPages {
  readonly #pages = new Map<string, Page>();

  constructor(
    private readonly opened: OpenedPages,
    private readonly openNew: (piece: string, hash: string, options: DeviceOptions) => Promise<Page>,
  ) {}

  /** The address is that of a piece, such as "canvas/pens.tsx" or "design/gallery.tsx#dialogs". */
  async open(address: string, options: DeviceOptions = {}): Promise<Page> {
    const [piece, hash = ""] = address.split("#");
    const name = JSON.stringify([piece, options]);
    const earlier = this.#pages.get(name);
    if (earlier && !earlier.isClosed()) {
      await beginAnewIn(earlier, hash, options);
      return earlier;
    }
    const page = await this.openNew(piece, hash, options);
    this.#pages.set(name, page);
    return page;
  }

  /** Nobody goes on where a test has failed. */
  async endTest({ result }: TestContext["task"]): Promise<void> {
    if (result?.errors?.length || this.opened.pageErrors.length) await this.opened.closePages();
  }
}

async function beginAnewIn(page: Page, hash: string, { viewport }: DeviceOptions): Promise<void> {
  await page.unrouteAll();
  await page.setViewportSize(viewport ?? LAPTOP);
  const isAnew = await page.evaluate(async (piece) => {
    // Otherwise a press where the last test made its last one could still belong to that.
    dispatchEvent(new Event("pointercancel"));
    if ("beginAnew" in window) {
      await beginAnew();
      return true;
    }
    localStorage.clear();
    sessionStorage.clear();
    history.replaceState(null, "", `#${piece}`);
    return false;
  }, hash);
  if (isAnew) return;
  await page.reload();
  await page.waitForSelector("[data-piece=shown]", { state: "attached" });
}

/** `test("…", async ({ shared }) => { const page = await shared.open("canvas/editor.tsx"); … })` */
export const test = plain
  .extend("sharedPages", { scope: "file" }, ({ runningWorkbench }, { onCleanup }) => {
    onCleanup(() => runningWorkbench.closePages());
    return new SharedPages(runningWorkbench, (piece, hash, options) =>
      runningWorkbench.open(hash ? `${piece}#${hash}` : piece, options),
    );
  })
  .extend("shared", ({ sharedPages, task }, { onCleanup }) => {
    onCleanup(() => sharedPages.endTest(task));
    return sharedPages;
  });

/** The same for pieces that the real service serves. */
export const testServed = served
  .extend("sharedPages", { scope: "file" }, ({ servedPieces }, { onCleanup }) => {
    onCleanup(() => servedPieces.closePages());
    return new SharedPages(servedPieces, (piece, hash, options) => servedPieces.open(piece, hash, options));
  })
  .extend("shared", ({ sharedPages, task }, { onCleanup }) => {
    onCleanup(() => sharedPages.endTest(task));
    return sharedPages;
  });
