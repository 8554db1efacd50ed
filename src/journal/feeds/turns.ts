interface Waiting {
  place: Element;
  draw: () => void;
}

/** Those that come into the page while somebody scrolls past. */
const waiting = new Set<Waiting>();
let isAwaited = false;
/** Milliseconds. So long the page may be busy with something else first. */
const PATIENCE = 200;

/**
 * Draws a card when its turn comes: one at a time, so that the page answers in between, and first the one that is
 * nearest to the window. Returns the function that gives the turn up.
 */
export function waitForTurn(place: Element, draw: () => void): () => void {
  const turn = { place, draw };
  waiting.add(turn);
  awaitNext();
  return () => void waiting.delete(turn);
}

function awaitNext(): void {
  if (isAwaited) return;
  isAwaited = true;
  if ("requestIdleCallback" in globalThis) requestIdleCallback(drawNext, { timeout: PATIENCE });
  else setTimeout(drawNext);
}

function drawNext(): void {
  isAwaited = false;
  let next: Waiting | undefined;
  let shortest = Infinity;
  for (const turn of waiting) {
    const { top, bottom } = turn.place.getBoundingClientRect();
    const way = Math.max(top - window.innerHeight, -bottom, 0);
    if (way < shortest) [next, shortest] = [turn, way];
  }
  if (!next) return;
  waiting.delete(next);
  if (waiting.size) awaitNext();
  next.draw();
}
