import type { Page } from "playwright-core";
import { inject } from "vitest";
import type { DeviceOptions } from "./chromium";
import { test as base } from "./worker_browser";
import { OpenedPages } from "./opened_pages";

export { expect } from "vitest";

/** Opens single parts of Kivora in the browser, without the app around them. */
export class Workbench extends OpenedPages {
  /** `piece` names a module in `workbench/` that shows the part, such as "canvas/pens.tsx", or "design/gallery.tsx#dialogs". */
  open(piece: string, options: DeviceOptions = {}): Promise<Page> {
    return this.openPage(`${inject("workbench").url}/${piece.replace(/(?=#|$)/, "/")}`, options);
  }

  async stop(): Promise<void> {
    await this.browser.close();
  }
}

/** `test("…", async ({ workbench }) => { const page = await workbench.open("canvas/pens.tsx"); … })` */
export const test = base
  .extend("runningWorkbench", { scope: "file" }, ({ browser }) => new Workbench(browser))
  .extend("workbench", async ({ runningWorkbench }, { onCleanup }) => {
    onCleanup(() => runningWorkbench.closePages());
    return runningWorkbench;
  });
