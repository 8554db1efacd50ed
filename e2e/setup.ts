import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { chromium } from "playwright-core";
import type { TestProject } from "vitest/node";
import { buildPage } from "../scripts/build_page";
import { startServer } from "../service/server";
import { findChromium } from "./chromium";

declare module "vitest" {
  export interface ProvidedContext {
    browser: string;
    page: string;
    demoData: string;
  }
}

/** One page, one browser and one set of demo data for all journeys; each worker copies the data and starts its own service. */
export default async function setup(project: TestProject): Promise<() => Promise<void>> {
  const folder = await mkdtemp(join(tmpdir(), "kivora-e2e-"));
  const page = join(folder, "page");
  const demoData = join(folder, "data");
  const [browser] = await Promise.all([
    chromium.launchServer({
      executablePath: findChromium(),
      args: [
        "--use-fake-device-for-media-stream",
        "--use-fake-ui-for-media-stream",
        "--disable-background-networking",
        "--disable-component-update",
        "--disable-quic",
      ],
    }),
    buildPage(page),
    startServer({ port: 0, dataFolder: demoData }).then((running) => running.stop()),
  ]);
  project.provide("browser", browser.wsEndpoint());
  project.provide("page", page);
  project.provide("demoData", demoData);
  return async () => {
    await browser.close();
    await rm(folder, { recursive: true, force: true });
  };
}
