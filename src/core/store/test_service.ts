import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
// @ts-expect-error jsdom comes without types.
import { JSDOM } from "jsdom";
import { vi } from "vitest";
import { type RunningService, startServer } from "../../../service/server";

const PAGE_GLOBALS = [
  "document",
  "location",
  "localStorage",
  "sessionStorage",
  "XMLHttpRequest",
  "WebSocket",
] as const;

/**
 * A real service of the test's own, and as much of a page from it as stores need. Import them afterwards: some look
 * at the page when they load.
 */
export async function startTestService(): Promise<RunningService> {
  const dataFolder = await mkdtemp(join(tmpdir(), "kivora-unit-"));
  const running = await startServer({ port: 0, dataFolder });
  const { window } = new JSDOM("", { url: running.url }) as { window: typeof globalThis };
  for (const name of PAGE_GLOBALS) vi.stubGlobal(name, window[name]);
  const { fetch } = globalThis;
  vi.stubGlobal("fetch", (path: string, settings?: RequestInit) =>
    fetch(new URL(path, running.url), settings),
  );
  return {
    ...running,
    async stop() {
      vi.unstubAllGlobals();
      window.close();
      await running.stop();
      await rm(dataFolder, { recursive: true });
    },
  };
}
