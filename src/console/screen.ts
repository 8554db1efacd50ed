import type { ComponentType } from "react";
import type { Frame } from "./frame/frame";
import type { RouteParams } from "./router/search";

/** What a screen is opened with. */
export interface OpenRoute {
  /** The pattern in the route table, such as "/class/:classId/:studentId?". */
  pattern: string;
  /** Path and search parameters together; the path wins. Those that a screen routes itself change in place. */
  readonly params: RouteParams;
}

/**
 * The state and actions of one visit of a screen: made after the route's guard has passed, disposed of on leaving.
 * The component beside it only draws.
 */
export class ScreenController {
  readonly #cleanups: (() => void)[] = [];
  readonly #visit = new AbortController();

  constructor(protected readonly route: OpenRoute) {}

  /** Called once the screen stands: the place for first requests. */
  start(): void {}

  /** For requests that end with the visit. */
  get signal(): AbortSignal {
    return this.#visit.signal;
  }

  /** For timers and listeners that end with the visit; what comes too late ends at once. */
  protected onLeave(cleanup: () => void): void {
    if (this.signal.aborted) cleanup();
    else this.#cleanups.push(cleanup);
  }

  dispose(): void {
    this.#visit.abort();
    for (const cleanup of this.#cleanups.splice(0).reverse()) cleanup();
  }
}

interface ScreenOptions<Controller> {
  /** What stands around it. Where it is worked out from the controller, it follows its changes. */
  frame?: Frame | ((controller: Controller) => Frame);
  /** Asks for what the screen begins with, while the guard still decides. The service itself checks every request. */
  prepare?: (params: RouteParams) => void;
}

export interface Screen<
  Controller extends ScreenController = ScreenController,
> extends ScreenOptions<Controller> {
  Controller: new (route: OpenRoute) => Controller;
  Template: ComponentType<{ controller: Controller }>;
}

/** A screen's module exports this as its default. */
export function defineScreen<Controller extends ScreenController>(
  Controller: new (route: OpenRoute) => Controller,
  Template: ComponentType<{ controller: Controller }>,
  options: ScreenOptions<Controller> = {},
): Screen {
  return { Controller, Template, ...options } as unknown as Screen;
}
