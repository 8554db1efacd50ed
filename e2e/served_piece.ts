import { cp, mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { inject } from "vitest";
import { startServer, type RunningService } from "../service/server";
import type { DeviceOptions } from "./chromium";
import { test as base } from "./worker_browser";
import { OpenedPages } from "./opened_pages";

export { expect } from "vitest";

/**
 * Pieces of the workbench as people get Kivora: from the real service, with its content policy. Recorders need that, as
 * a test can't answer for the threads in which they work.
 */
export class ServedPieces extends OpenedPages {
  readonly #services = new Map<string, Promise<RunningService>>();
  readonly #folders: string[] = [];

  /** The piece reads what to show from the hash. */
  async open(piece: string, hash: string, options: DeviceOptions = {}): Promise<Page> {
    const { url } = await this.serviceOf(piece);
    return this.openPage(`${url}/#${hash}`, options);
  }

  /** Each piece has a Kivora of its own. */
  serviceOf(piece: string): Promise<RunningService> {
    if (!this.#services.has(piece)) this.#services.set(piece, this.#serve(piece));
    return this.#services.get(piece)!;
  }

  async #serve(piece: string): Promise<RunningService> {
    const { url, folder } = inject("workbench");
    // Builds it.
    await fetch(`${url}/${piece}/`);
    const dataFolder = await mkdtemp(join(tmpdir(), "kivora-data-"));
    this.#folders.push(dataFolder);
    await cp(inject("demoData"), dataFolder, { recursive: true });
    return startServer({ port: 0, dataFolder }, { page: join(folder, piece) });
  }

  async stop(): Promise<void> {
    for (const service of this.#services.values()) await (await service).stop();
    for (const folder of this.#folders) await rm(folder, { recursive: true, force: true });
  }
}

/** `test("…", async ({ pieces }) => { const page = await pieces.open("media/voices.tsx", "caption"); … })` */
export const test = base
  .extend("servedPieces", { scope: "file" }, async ({ browser }, { onCleanup }) => {
    const pieces = new ServedPieces(browser);
    onCleanup(() => pieces.stop());
    return pieces;
  })
  .extend("pieces", async ({ servedPieces }, { onCleanup }) => {
    onCleanup(() => servedPieces.closePages());
    return servedPieces;
  });
