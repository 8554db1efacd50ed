import { buildSettings } from "../build_settings";
import { queryPreservingHistory } from "../routing/history";
import { whenIdle } from "../utils/when_idle";
import { Collector } from "./collector";

const collector = new Collector(buildSettings.errorReporting);

/** One page load in a hundred tells how fast it was. */
const isSampled = Math.random() < 0.01;

/** A stretch of time, with what happened in it. The outermost one goes out when it ends. */
export class Trace {
  readonly start = Date.now();
  end?: number;
  readonly children: Trace[] = [];

  readonly #isPart: boolean;

  constructor(
    readonly operation: string,
    public description: string,
    isPart = false,
    readonly data?: Record<string, unknown>,
  ) {
    this.#isPart = isPart;
  }

  startChild(operation: string, description: string, data?: Record<string, unknown>): Trace {
    const child = new Trace(operation, description, true, data);
    this.children.push(child);
    return child;
  }

  finish(): void {
    if (this.end !== undefined) return;
    this.end = Date.now();
    if (isSampled && !this.#isPart) collector.send("traces", this);
  }
}

let navigation: Trace | undefined;

/** Traces the page's load and every later change of screen, until the page has nothing more to do. */
export function traceNavigations(): void {
  const trace = (operation: string) => {
    navigation?.finish();
    const started = new Trace(operation, window.location.pathname);
    navigation = started;
    whenIdle(() => started.finish());
  };
  trace("pageload");
  queryPreservingHistory.listen(() => trace("navigation"));
}

/** By its pattern, the same screen has the same name for everybody. */
export function nameNavigation(pathPattern: string): void {
  if (navigation) navigation.description = pathPattern;
}
