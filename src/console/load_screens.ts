import { loadOnDemand } from "../core/utils/load_on_demand";
import { whenIdle } from "../core/utils/when_idle";
import type { RouteTable } from "./router/console_route";
import type { Screen } from "./screen";

type LaterScreens = typeof import("./later_screens");

/** A screen of the console's second script. */
export function later(name: keyof LaterScreens): () => Promise<Screen> {
  return async () => (await loadOnDemand(() => import("./later_screens")))[name];
}

/** A screen that comes alone: `apart(() => import("../staff/backend_browser"))`. */
export function apart(load: () => Promise<{ default: Screen }>): () => Promise<Screen> {
  return async () => (await loadOnDemand(load)).default;
}

/** Fetches all scripts while nobody waits for one, so that every screen opens at once, offline too. */
export function fetchScreensWhenIdle(table: RouteTable): void {
  const loads = new Set(Object.values(table).map(({ screen }) => screen));
  whenIdle(() => {
    // Whoever opens such a screen later hears of the failure.
    for (const load of loads) if (typeof load === "function") load().catch(() => {});
  });
}
