import type { Browser, BrowserContext, BrowserContextOptions, Page } from "playwright-core";
import { newDevice } from "./chromium";

/** Opens the pages of a test in a browser that many tests share. An error that no code catches fails the test. */
export class OpenedPages {
  readonly pageErrors: Error[] = [];
  readonly #devices: BrowserContext[] = [];

  constructor(protected readonly browser: Browser) {}

  protected async newPage(options: BrowserContextOptions): Promise<Page> {
    const device = await newDevice(this.browser, options);
    this.#devices.push(device);
    const page = await device.newPage();
    page.on("pageerror", (error) => this.pageErrors.push(error));
    return page;
  }

  async closePages(): Promise<void> {
    await Promise.all(this.#devices.splice(0).map((device) => device.close()));
    const [error] = this.pageErrors.splice(0);
    if (error) throw error;
  }
}
