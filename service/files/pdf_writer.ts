import { Worker } from "node:worker_threads";
import { Threads } from "../threads";
import type { PdfPages, TextStyle } from "./pdf_pages";

/** What is to be done to the pages, one after the other. */
export type PdfSteps = [name: keyof PdfPages, ...values: unknown[]][];

/** Plain script, as a thread doesn't know how to read ours. */
const THREAD = `
  const { workerData } = require("node:worker_threads");
  import("tsx/esm/api").then(({ register }) => register()).then(() => import(workerData));`;
const SCRIPT = new URL("pdf_thread.ts", import.meta.url).href;

const threads = new Threads<{ title: string; steps: PdfSteps }, Uint8Array<ArrayBuffer>>(
  2,
  () => new Worker(THREAD, { eval: true, execArgv: [], workerData: SCRIPT }),
);

/**
 * Texts and pictures on paper, below each other. All is noted first and then written on a thread of its own: fonts and
 * pictures would hold everybody up for seconds.
 */
export class PdfWriter {
  readonly #steps: PdfSteps = [];

  constructor(private readonly title: string) {}

  newPage(): void {
    this.#steps.push(["newPage"]);
  }

  space(height: number): void {
    this.#steps.push(["space", height]);
  }

  /** Begins a new page unless so much is left of this one. */
  keepTogether(height: number): void {
    this.#steps.push(["keepTogether", height]);
  }

  /** The logo, at the right of what comes next. */
  logo(): void {
    this.#steps.push(["logo"]);
  }

  /** To cut along. */
  line(): void {
    this.#steps.push(["line"]);
  }

  text(text: string, style: TextStyle): void {
    this.#steps.push(["text", text, style]);
  }

  /** A stored picture. What can't be shown on paper is left out. One with a limit to its height stands where texts begin. */
  picture(path: string, limit?: number): void {
    this.#steps.push(["picture", path, limit]);
  }

  /** The pages of a stored PDF, but for the first ones. When it can't be read a line says so, below its picture. */
  append(path: string, skipped = 0, picture?: string): void {
    this.#steps.push(["append", path, skipped, picture]);
  }

  finish(): Promise<Uint8Array<ArrayBuffer>> {
    return threads.ask({ title: this.title, steps: this.#steps });
  }
}
