import { scriptOnDemand } from "../core/utils/load_on_demand";
import type { Screen } from "./screen";

type ScreenScript = { default: Screen };
/** Heavy or rare ones come in a script of their own: `export const edit = scriptOnDemand(() => import("./edit_screen"))`. */
type ListedScreen = Screen | (() => Promise<ScreenScript>);

/**
 * The screens that a feature lists in its `screens.ts`. They come together, in one script:
 *
 *   const journal = screensOf(() => import("../journal/screens"));
 *   on("/class/:classId", { screen: journal("classFeed") });
 */
export function screensOf<List extends Record<string, ListedScreen>>(
  load: () => Promise<List>,
  /** Who is likely to open one of them: see `scriptOnDemand`. */
  isLikely?: () => boolean,
) {
  const fetchList = scriptOnDemand(load, isLikely);
  return (name: keyof List & string) => async (): Promise<Screen> => {
    const screen = (await fetchList())[name]!;
    return typeof screen === "function" ? (await screen()).default : screen;
  };
}

/** For those that must not wait for the others of their feature: a step sooner than from a list. */
export function alone(load: () => Promise<ScreenScript>, isLikely?: () => boolean): () => Promise<Screen> {
  const fetchScreen = scriptOnDemand(load, isLikely);
  return async () => (await fetchScreen()).default;
}
