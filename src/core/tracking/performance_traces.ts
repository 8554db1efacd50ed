import { buildSettings } from "../build_settings";
import { queryPreservingHistory } from "../routing/history";
import { whenIdle } from "../utils/when_idle";
import { Collector } from "./collector";

const collector = new Collector(buildSettings.errorReporting);

/** One page load in a hundred tells how fast it was, with all that it traced. */
const isSampled = Math.random() < 0.01;

/** A stretch of time, and those within it. */
export class Span {
  readonly start = Date.now();
  readonly spans: Span[] = [];
  end?: number;

  constructor(
    readonly operation: string,
    public description: string,
  ) {}

  startChild(operation: string, description: string): Span {
    const span = new Span(operation, description);
    this.spans.push(span);
    return span;
  }

  finish(): void {
    this.end ??= Date.now();
  }
}

/** The outermost span: it goes out, with all others, when it ends. */
export class Transaction extends Span {
  override finish(): void {
    if (this.end !== undefined) return;
    super.finish();
    if (isSampled) collector.send("traces", this);
  }
}

let navigation: Transaction | undefined;

/** Traces the page's load and every later change of screen, until the page has nothing more to do. */
export function traceNavigations(): void {
  const trace = (operation: string) => {
    navigation?.finish();
    const started = new Transaction(operation, window.location.pathname);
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
