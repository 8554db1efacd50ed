import type { BrowserContext, Page } from "playwright-core";
import { newDevice, type Browsers, type DeviceOptions } from "./chromium";

/** Opens pieces of the workbench for a test, in a browser that many tests share. An error that no code catches fails the test. */
export class OpenedPages {
  readonly pageErrors: Error[] = [];
  readonly #devices: BrowserContext[] = [];

  constructor(protected readonly browser: Browsers) {}

  protected async openPage(address: string, options: DeviceOptions): Promise<Page> {
    const device = await newDevice(this.browser, options);
    this.#devices.push(device);
    const page = await device.newPage();
    page.on("pageerror", (error) => this.pageErrors.push(error));
    await page.goto(address);
    // Browsers call a page loaded while it still waits for its fonts and words.
    await page.waitForSelector("[data-piece=shown]", { state: "attached" });
    return page;
  }

  async closePages(): Promise<void> {
    await Promise.all(this.#devices.splice(0).map((device) => device.close()));
    const [error] = this.pageErrors.splice(0);
    if (error) throw error;
  }
}
