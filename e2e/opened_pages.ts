import type { Browser, BrowserContextOptions, Page } from "playwright-core";

/** Opens the pages of a test in a browser that many tests share. An error that no code catches fails the test. */
export class OpenedPages {
  readonly pageErrors: Error[] = [];
  readonly #pages: Page[] = [];

  constructor(protected readonly browser: Browser) {}

  protected async newPage(options: BrowserContextOptions): Promise<Page> {
    const page = await this.browser.newPage(options);
    this.#pages.push(page);
    page.on("pageerror", (error) => this.pageErrors.push(error));
    return page;
  }

  async closePages(): Promise<void> {
    await Promise.all(this.#pages.splice(0).map((page) => page.close()));
    const [error] = this.pageErrors.splice(0);
    if (error) throw error;
  }
}
