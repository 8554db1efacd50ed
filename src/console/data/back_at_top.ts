const isAtTop = () => !(globalThis.scrollY > 0);

/** Resolves as soon as the page shows its top, or when nobody waits for that any more. */
export const backAtTop = (signal: AbortSignal): Promise<void> => onceScrolled(isAtTop, signal);

/** The same for whoever is being led to their former place further down. */
export const belowTop = (signal: AbortSignal): Promise<void> => onceScrolled(() => !isAtTop(), signal);

function onceScrolled(isThere: () => boolean, signal: AbortSignal): Promise<void> {
  const isOver = () => signal.aborted || isThere();
  if (isOver()) return Promise.resolve();
  return new Promise((resolve) => {
    const watching = new AbortController();
    const look = () => {
      if (!isOver()) return;
      watching.abort();
      resolve();
    };
    addEventListener("scroll", look, { passive: true, signal: watching.signal });
    signal.addEventListener("abort", look, { signal: watching.signal });
  });
}
