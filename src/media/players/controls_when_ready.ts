/**
 * The `ref` of a film that waits to be started. Browsers that see its buttons while it gets ready turn a ring over it
 * for more than a second, and draw the whole page anew with each step: too much for a list that scrolls.
 */
export function controlsWhenReady(film: HTMLVideoElement): () => void {
  const timer = setTimeout(() => (film.controls = true));
  return () => clearTimeout(timer);
}
