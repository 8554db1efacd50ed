import type { AccountToOpen } from "../../core/account/open_account";
import type { Question } from "../../core/api/ahead";
import type { Screen } from "../screen";
import type { RouteParams, SearchParams } from "./search";

/** Resolves when the screen may open. A guard that refuses has moved the user on itself. */
export type RouteGuard = (params: RouteParams) => Promise<unknown>;

/** An address that leads on to another at once. The parameters are written as in addresses. */
interface RedirectRoute {
  redirectTo: (params: RouteParams, search: SearchParams) => string;
}

/** An address with a screen of its own. */
export interface ScreenRoute {
  /** The screen, or what loads it. */
  screen: Screen | (() => Promise<Screen>);
  guard?: RouteGuard;
  /** What the screen asks at once. Where it is the page's first, the start asks it, before the screen is there. */
  asks?: (params: RouteParams, account: AccountToOpen) => Question[];
  /** False: a change of the search part alone updates the parameters and keeps the screen. */
  reloadOnSearch?: false;
  /** The screen routes these parameters itself: their changes keep it, also from one of its patterns to another. */
  ownParams?: string[];
}

/** One entry of the route table. */
export type ConsoleRoute = ScreenRoute | RedirectRoute;

export type RouteTable = Record<string, ConsoleRoute>;
