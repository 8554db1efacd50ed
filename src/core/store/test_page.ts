// @ts-expect-error jsdom comes without types.
import { JSDOM } from "jsdom";
import { afterAll, vi } from "vitest";
import { startTestService } from "../../../service/test_service";

const PAGE_GLOBALS = [
  "document",
  "location",
  "localStorage",
  "sessionStorage",
  "WebSocket",
  "MutationObserver",
] as const;

/**
 * A real service, and as much of a page from it as stores need. Import them afterwards: some look at the page when
 * they load.
 */
export async function startTestPage() {
  const kivora = await startTestService();
  const { window } = new JSDOM("", { url: kivora.url }) as { window: typeof globalThis };
  for (const name of PAGE_GLOBALS) vi.stubGlobal(name, window[name]);
  const { fetch } = globalThis;
  vi.stubGlobal("fetch", (path: string, settings?: RequestInit) =>
    fetch(new URL(path, kivora.url), settings),
  );
  afterAll(() => window.close());
  return kivora;
}
