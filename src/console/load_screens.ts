import { scriptOnDemand } from "../core/utils/load_on_demand";
import type { Screen } from "./screen";

type LaterScreens = typeof import("./later_screens");

const fetchLaterScreens = scriptOnDemand<LaterScreens>(() => import("./later_screens"));

/** A screen of the console's second script. */
export function later(name: keyof LaterScreens): () => Promise<Screen> {
  return async () => (await fetchLaterScreens())[name];
}

/** A screen that comes alone: `apart(() => import("../staff/backend_browser"))`. */
export function apart(load: () => Promise<{ default: Screen }>): () => Promise<Screen> {
  const fetchScreen = scriptOnDemand(load);
  return async () => (await fetchScreen()).default;
}
