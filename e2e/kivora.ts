import type { EventEmitter } from "node:events";
import { cp, mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { BrowserContext, BrowserContextOptions, Dialog, Page } from "playwright-core";
import { inject } from "vitest";
import { startServer, type RunningService } from "../service/server";
import { newDevice, type Browsers, type DeviceOptions } from "./chromium";
import { test as base } from "./worker_browser";

export { expect } from "vitest";

/** A Kivora of the test's own file: its service, its data, and people who open it in browsers of their own. */
export class Kivora {
  readonly #contexts = new Set<BrowserContext>();
  #running!: RunningService;

  private constructor(
    private readonly browser: Browsers | undefined,
    private readonly dataFolder: string,
  ) {}

  /** Without a browser people come by those of their own. */
  static async start(browser?: Browsers): Promise<Kivora> {
    const kivora = new Kivora(browser, await mkdtemp(join(tmpdir(), "kivora-data-")));
    await kivora.#fill();
    return kivora;
  }

  async #fill(): Promise<void> {
    await cp(inject("demoData"), this.dataFolder, { recursive: true });
    await this.startService();
  }

  /** Without what a test has left that broke off. */
  async beginAnew(): Promise<void> {
    await this.stop();
    await this.#fill();
  }

  get service(): RunningService["service"] {
    return this.#running.service;
  }

  get url(): string {
    return this.#running.url;
  }

  /** After a stop it comes back at the same address, with the same data. */
  async startService(): Promise<void> {
    const port = this.#running ? Number(new URL(this.url).port) : 0;
    this.#running = await startServer({ port, dataFolder: this.dataFolder }, { page: inject("page") });
  }

  async stopService(): Promise<void> {
    await this.#running.stop();
  }

  /** A new person at a device of their own. An error that no code catches fails the test. */
  async open(path = "/", options: DeviceOptions = {}): Promise<Page> {
    const context = await newDevice(this.browser!, { baseURL: this.url, ...options });
    this.#contexts.add(context);
    context.on("dialog", (dialog) => this.#answer(dialog));
    const page = await context.newPage();
    page.on("pageerror", (error) => this.pageErrors.push(error));
    await page.goto(path);
    return page;
  }

  /** Whoever is asked whether to leave a page loses work, or was asked in vain. Journeys that expect it answer themselves. */
  #answer(dialog: Dialog): void {
    const page = dialog.page() as EventEmitter | null;
    if (page?.listenerCount("dialog")) return;
    const isLeaving = dialog.type() === "beforeunload";
    if (isLeaving) this.pageErrors.push(new Error("The browser has asked whether to leave the page."));
    void (isLeaving ? dialog.accept() : dialog.dismiss());
  }

  readonly pageErrors: Error[] = [];

  async closeBrowsers(): Promise<void> {
    await Promise.all([...this.#contexts].map((context) => context.close()));
    this.#contexts.clear();
    const [error] = this.pageErrors.splice(0);
    if (error) throw error;
  }

  async stop(): Promise<void> {
    await this.stopService();
    await rm(this.dataFolder, { recursive: true, force: true });
  }
}

export const PHONE: BrowserContextOptions = {
  viewport: { width: 390, height: 844 },
  deviceScaleFactor: 2,
  hasTouch: true,
  isMobile: true,
};

/** `test("…", async ({ kivora }) => …)`: one Kivora for each test file, new browsers for each test. */
export const test = base
  .extend("runningKivora", { scope: "file" }, async ({ browser }, { onCleanup }) => {
    const kivora = await Kivora.start(browser);
    onCleanup(() => kivora.stop());
    return kivora;
  })
  .extend("kivora", async ({ runningKivora, task }, { onCleanup }) => {
    if (task.result?.retryCount) await runningKivora.beginAnew();
    onCleanup(() => runningKivora.closeBrowsers());
    return runningKivora;
  });
