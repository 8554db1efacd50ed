/** Resolves as soon as the page shows its top, or when nobody waits for that any more. */
export function backAtTop(signal: AbortSignal): Promise<void> {
  const isAtTop = () => signal.aborted || !(globalThis.scrollY > 0);
  if (isAtTop()) return Promise.resolve();
  return new Promise((resolve) => {
    const watching = new AbortController();
    const look = () => {
      if (!isAtTop()) return;
      watching.abort();
      resolve();
    };
    addEventListener("scroll", look, { passive: true, signal: watching.signal });
    signal.addEventListener("abort", look, { signal: watching.signal });
  });
}
