import { scriptOnDemand } from "../core/utils/load_on_demand";
import type { Screen } from "./screen";

type ApartScreens = typeof import("./apart_screens");
type ScreenScript = { default: Screen };

/** Screens that share a script: `const linked = together(() => import("../accounts/linked_screens"))`. */
export function together<Screens extends Record<string, Screen>>(load: () => Promise<Screens>) {
  const fetchScreens = scriptOnDemand(load);
  return (name: keyof Screens) => async () => (await fetchScreens())[name]!;
}

/** A screen of the console's second script. */
export const later = together(() => import("./later_screens"));

const fetchApartScreens = scriptOnDemand<ApartScreens>(() => import("./apart_screens"));

/** A screen that comes in a script of its own. */
export function apart(name: keyof ApartScreens): () => Promise<Screen> {
  return async () => {
    const fetchScreen: () => Promise<ScreenScript> = (await fetchApartScreens())[name];
    return (await fetchScreen()).default;
  };
}

/** As `apart`, but a step sooner, for those who sign in: `alone(() => import("../accounts/student_login_screen"))`. */
export function alone(load: () => Promise<ScreenScript>): () => Promise<Screen> {
  const fetchScreen = scriptOnDemand(load);
  return async () => (await fetchScreen()).default;
}
