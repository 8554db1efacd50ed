import { pause } from "../../core/network/pause";
import { isSomethingOpen } from "../../design/overlays/layers";

/** Pixels. Whoever has hardly scrolled looks at the beginning all the same. */
const TOP = 40;

/** Milliseconds between two looks. Whoever has scrolled back to the top presses something there soon. */
const LOOK = 200;

export const isAtTop = (scrollTop = globalThis.scrollY): boolean => !(scrollTop > TOP);

/**
 * An entry in which somebody writes, plays something or presses at this moment must stay where it is. Whoever writes also looks
 * at its drawing in between.
 */
function isAtWork(): boolean {
  if (!globalThis.document) return false;
  const entry = document.activeElement?.closest("main article");
  return (
    Boolean(entry?.querySelector("textarea")) ||
    document.querySelector("main article :active") !== null ||
    [...document.querySelectorAll<HTMLMediaElement>("main article :is(audio, video)")].some(
      ({ paused }) => !paused,
    )
  );
}

/** Whether what is listed may move: its reader sees the top, and has nothing in hand there, nor a menu or dialog over it. */
export const isReaderFree = (): boolean => isAtTop() && !isSomethingOpen() && !isAtWork();

/** Resolves soon after it has become true, or when nobody waits for that any more. */
export async function until(isTrue: () => boolean, signal: AbortSignal): Promise<void> {
  while (!signal.aborted && !isTrue()) await pause(LOOK, signal);
}
