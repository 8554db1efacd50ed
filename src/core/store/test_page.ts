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
  endTimersWithPage();
  const kivora = await startTestService();
  const { window } = new JSDOM("", { url: kivora.url }) as { window: typeof globalThis };
  for (const name of PAGE_GLOBALS) vi.stubGlobal(name, window[name]);
  const { fetch } = globalThis;
  let isOpen = true;
  // A page that has closed hears of no reply, nor that the service has gone.
  const hear = () => (isOpen ? undefined : new Promise<never>(() => {}));
  vi.stubGlobal("fetch", (path: string, settings?: RequestInit) =>
    fetch(new URL(path, kivora.url), settings).finally(hear),
  );
  afterAll(() => {
    isOpen = false;
    window.close();
  });
  return kivora;
}

/** What the page would try again some seconds later would reach the tests of the next file. */
function endTimersWithPage(): void {
  const { setTimeout } = globalThis;
  const timers: NodeJS.Timeout[] = [];
  vi.stubGlobal("setTimeout", (...begun: Parameters<typeof setTimeout>) => {
    const timer = setTimeout(...begun);
    timers.push(timer);
    return timer;
  });
  afterAll(() => timers.forEach(clearTimeout));
}
