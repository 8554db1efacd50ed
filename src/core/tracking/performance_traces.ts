import { buildSettings } from "../build_settings";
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
    readonly data?: Record<string, unknown>,
  ) {}

  startChild(operation: string, description: string, data?: Record<string, unknown>): Span {
    const span = new Span(operation, description, data);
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
    if (this.end === undefined && isSampled) collector.send("traces", this);
    super.finish();
  }
}
