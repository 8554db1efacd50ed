import { computed, observable, observableRef, runInAction } from "mobx";
import { isOnline } from "../../core/network/lost_line";
import { nameNavigation } from "../../core/tracking/performance_traces";
import { isPageOutdated } from "../../core/utils/newer_build";
import { isSignInPath } from "../constants/routes";
import type { Frame } from "../frame/frame";
import { isCreativeToolsURL } from "../navigation/creative_tools_url";
import { defineScreen, ScreenController, type OpenRoute, type Screen } from "../screen";
import { ConsoleLocation, type Move } from "./console_location";
import type { RouteTable, ScreenRoute } from "./console_route";
import { findRoute, type FoundRoute } from "./find_route";
import { readSearch, type RouteParams, type SearchParams } from "./search";

/** A route with the parameters it was reached with. */
export interface CurrentRoute extends OpenRoute {
  route: ScreenRoute;
  /** Those of the path alone. */
  pathParams: RouteParams;
}

/** What the app does around a move, in this order. */
export interface RouterHooks {
  locationChanged(move: Move): void;
  routeSucceeded(current: CurrentRoute): void;
  /** Each new place, whether it has brought a new screen or the one on show follows the address itself. */
  arrived?(current: CurrentRoute): void;
  /**
   * A guard refused, and has moved the person on, or the device is offline. The screen before stays on show.
   * `tryAgain` does nothing once the person is elsewhere.
   */
  routeFailed(error: unknown, tryAgain: () => void): void;
}

/** The screen on show. */
interface OpenScreen {
  /** Another number for each visit, so that the page mounts it anew. */
  visit: number;
  route: CurrentRoute;
  controller: ScreenController;
  Template: Screen["Template"];
  frame: Screen["frame"];
  /** It can't be drawn. Whatever address comes next, its screen is made anew. */
  isBroken?: boolean;
}

export class ConsoleRouter {
  @observableRef accessor screen: OpenScreen | null = null;
  @observableRef accessor location!: ConsoleLocation;
  /** The next screen is on its way, and the last one stays on show. */
  @observable accessor isOpening = false;
  #table: RouteTable = {};
  #hooks!: RouterHooks;
  /** A late guard or script of an earlier move opens nothing. */
  #moves = 0;

  /** At each start of the console, before anything asks for the address. Nothing opens until `start`. */
  connect(table: RouteTable, hooks: RouterHooks): void {
    this.#moves++;
    this.#table = table;
    this.#hooks = hooks;
    runInAction(() => {
      this.screen = null;
      this.location = new ConsoleLocation((move) => this.#follow(move));
    });
  }

  @computed get current(): CurrentRoute | null {
    return this.screen?.route ?? null;
  }

  /** What the screen on show wants around it, so both change together. */
  @computed get frame(): Frame {
    if (!this.screen) return { fillsWindow: true };
    const { frame, controller } = this.screen;
    return typeof frame === "function" ? frame(controller) : (frame ?? {});
  }

  start(): void {
    const { path, search } = this.location;
    this.#follow({ path, search, keepScreen: false, isReload: false });
  }

  /** The page stays empty until the next move. */
  closeScreen(): void {
    this.#moves++;
    runInAction(() => {
      this.isOpening = false;
      this.screen?.controller.dispose();
      this.screen = null;
    });
  }

  dispose(): void {
    this.#moves++;
    this.location.dispose();
    this.screen?.controller.dispose();
  }

  /**
   * Whether a sign-in may lead back there: to one of our screens, and to none that signs out or in again. A post in the making
   * is another's, perhaps, than of who comes then: its author is offered it at home. A picture to be posted waits for its token.
   */
  canReturnTo(address: string): boolean {
    const [path = ""] = address.split("?");
    const isPost = isCreativeToolsURL(path) && !path.startsWith("/item/new/token/");
    return path.startsWith("/") && !isSignInPath(path) && !isPost && this.#find(path) !== null;
  }

  #find(path: string): FoundRoute | null {
    return findRoute(this.#table, path);
  }

  #follow(move: Move): void {
    const found = this.#find(move.path);
    if (!found) {
      this.location.setPath("/").setSearch({}).replace();
      return;
    }
    const route = this.#table[found.pattern]!;
    if ("redirectTo" in route) {
      const [path, search] = route.redirectTo(asWritten(found.pathParams), move.search).split("?");
      this.location
        .setPath(path!)
        .setSearch(readSearch(search ?? ""))
        .replace();
      return;
    }
    const params = observable({ ...searchParams(move.search), ...found.pathParams }, {}, { deep: false });
    const next: CurrentRoute = { ...found, route, params };
    const keepsScreen = move.keepScreen || (!move.isReload && this.#onlyDetailsChange(next));
    this.#hooks.locationChanged(move);
    const attempt = ++this.#moves;
    this.isOpening = false;
    if (!keepsScreen) void this.#open(next, attempt);
    else if (!move.keepScreen) this.#updateParams(next);
  }

  /** The search part of a screen that follows it, or a sub-path that the screen routes itself. */
  #onlyDetailsChange({ pattern, route, pathParams }: CurrentRoute): boolean {
    const { current } = this;
    const ownParams = route.ownParams;
    if (!current || this.screen?.isBroken) return false;
    if (ownParams ? current.route !== route : current.pattern !== pattern) return false;
    if (!ownParams && route.reloadOnSearch !== false) return false;
    const names = new Set([...Object.keys(pathParams), ...Object.keys(current.pathParams)]);
    return [...names].every(
      (name) => ownParams?.includes(name) || pathParams[name] === current.pathParams[name],
    );
  }

  #updateParams({ pattern, params, pathParams }: CurrentRoute): void {
    const current = this.current!;
    // Sub-paths with a star belong to a page within the screen.
    const isNewPlace =
      !pattern.includes("*") &&
      (pattern !== current.pattern || JSON.stringify(pathParams) !== JSON.stringify(current.pathParams));
    runInAction(() => {
      for (const name of Object.keys(current.params)) if (!(name in params)) delete current.params[name];
      Object.assign(current.params, params);
      Object.assign(current, { pattern, pathParams });
    });
    if (isNewPlace) this.#hooks.arrived?.(current);
  }

  async #open(next: CurrentRoute, attempt: number): Promise<void> {
    nameNavigation(next.pattern);
    this.isOpening = true;
    const { guard } = next.route;
    try {
      // The script comes while the guard asks the service.
      const [screen] = await Promise.all([prepareScreen(next), guard?.(next.params)]);
      if (attempt !== this.#moves) return;
      this.#show(next, screen, attempt);
    } catch (error) {
      const isLatest = () => attempt === this.#moves;
      if (!isLatest()) return;
      this.isOpening = false;
      this.#hooks.routeFailed(error, () => isLatest() && void this.#open(next, attempt));
    }
  }

  #show(route: CurrentRoute, screen: Screen, visit: number): void {
    runInAction(() => {
      this.isOpening = false;
      this.screen?.controller.dispose();
      this.#hooks.routeSucceeded(route);
      this.screen = { visit, route, ...enter(screen, route) };
    });
    this.#hooks.arrived?.(route);
    this.screen?.controller.start();
  }
}

async function prepareScreen({ route: { screen: load }, params }: CurrentRoute): Promise<Screen> {
  const screen = typeof load === "function" ? await loadScreen(load) : load;
  screen.prepare?.(params);
  return screen;
}

/**
 * Offline the move fails, to be tried again. Whoever has agreed to leave the last screen loses nothing by a new start of the
 * page, which brings a newer build. Otherwise the page says in the screen's place that something is wrong.
 */
async function loadScreen(load: () => Promise<Screen>): Promise<Screen> {
  try {
    return await load();
  } catch (error) {
    if (!isOnline()) throw error;
    if (isPageOutdated()) {
      window.location.reload();
      return new Promise(() => {});
    }
    return brokenScreen(error);
  }
}

function enter(screen: Screen, route: OpenRoute): Pick<OpenScreen, "controller" | "Template" | "frame"> {
  const { Controller, Template, frame } = screen;
  try {
    return { controller: new Controller(route), Template, frame };
  } catch (error) {
    return enter(brokenScreen(error), route);
  }
}

function brokenScreen(error: unknown): Screen {
  return defineScreen(ScreenController, () => {
    throw error;
  });
}

function asWritten(params: RouteParams): RouteParams {
  const entries = Object.entries(params).map(([name, value]) => [name, value && encodeURIComponent(value)]);
  return Object.fromEntries(entries) as RouteParams;
}

function searchParams(search: SearchParams): RouteParams {
  return Object.fromEntries(Object.entries(search).map(([name, value]) => [name, String(value)]));
}

export const router = new ConsoleRouter();
