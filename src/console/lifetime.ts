import { loggingService } from "../core/logging/logging_service";

type Cleanup = () => void;

/** What runs at each start; it answers what ends it again. */
const parts = new Set<() => Cleanup | void>();
/** What the running console holds open; nothing before the first start and after an end. */
let open: Cleanup[] | null = null;

/**
 * The console ends whenever one of the shell's own screens opens, and starts again afterwards. Its services are
 * constants that outlive that: this is for what they do, or hold open, only as long as the console runs.
 */
export function whileConsoleRuns(start: () => Cleanup | void): void {
  parts.add(start);
  if (open) run(start);
}

/** Runs once, when the console ends: removes listeners, stops timers, cancels requests. */
export function onConsoleEnd(cleanup: Cleanup): void {
  // Components that are just being taken away still ask.
  if (open) open.push(cleanup);
  else cleanup();
}

/** Answers whether it has run on since then: a late reply to an earlier run concerns nobody. */
export function watchConsole(): () => boolean {
  const current = open;
  return () => current !== null && open === current;
}

/** Answers the function that ends it. */
export function beginConsole(): () => void {
  endConsole();
  const own: Cleanup[] = (open = []);
  for (const start of parts) run(start);
  return () => {
    if (open === own) endConsole();
  };
}

function run(start: () => Cleanup | void): void {
  const end = start();
  if (end) onConsoleEnd(end);
}

function endConsole(): void {
  const ending = open ?? [];
  open = null;
  for (const cleanup of ending.reverse()) {
    try {
      cleanup();
    } catch (error) {
      loggingService.error("A part of the console could not end", { error });
    }
  }
}
