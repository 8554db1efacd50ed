/*
 * Prepares what all journeys share: inside one temporary folder it builds the page, sets up the
 * workbench and has the service fill a folder with demo data. The results reach the tests through
 * project.provide, under the names that ProvidedContext declares. The returned function stops the
 * workbench before it removes the folder.
 */
import { mkdir, mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { TestProject } from "vitest/node";
import { buildPage } from "../scripts/build_page";
import { startServer } from "../service/server";
import { serveWorkbench } from "./serve_workbench";

declare module "vitest" {
  export interface ProvidedContext {
    page: string;
    demoData: string;
    workbench: { url: string; folder: string };
  }
}

/** One page, one set of demo data and one workbench for all journeys; each file copies the data and starts its own service. */
export default async function setup(project: TestProject): Promise<() => Promise<void>> {
  const folder = await mkdtemp(join(tmpdir(), "kivora-e2e-"));
  const page = join(folder, "page");
  const demoData = join(folder, "data");
  const pieces = join(folder, "workbench");
  await Promise.all([mkdir(page), mkdir(pieces)]);
  // The service runs just long enough to start and stop. Port 0 lets the system pick a free one.
  const [workbench] = await Promise.all([
    serveWorkbench(pieces, page),
    buildPage(page),
    startServer({ port: 0, dataFolder: demoData }).then((running) => running.stop()),
  ]);
  project.provide("page", page);
  project.provide("demoData", demoData);
  project.provide("workbench", { url: workbench.url, folder: pieces });
  return async () => {
    workbench.stop();
    await rm(folder, { recursive: true, force: true });
  };
}
