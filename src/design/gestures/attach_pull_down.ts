import { staysOnCourse, touchPoint, type TouchPoint } from "./touch_gestures";

/** From here on a touch is a pull, no longer a tap. */
const PULL_STARTS = 10;

export interface PullDownOptions {
  /** Loses its "hidden" attribute while the element is pulled. */
  overlay?: HTMLElement | null;
  /** How long the element takes to come back. */
  resetTimeInSec?: number;
  /** A shorter pull does nothing. */
  threshold?: number;
  /** So far the element follows the finger. */
  maxPullHeight?: number;
  /** Hears the finger before what stands within the element. */
  capture?: boolean;
}

/** Calls `onPulldown` when a finger has pulled the element down and lets go. Returns the function that ends it. */
export function attachPullDown(
  element: HTMLElement,
  onPulldown: () => void,
  { overlay, resetTimeInSec = 0, threshold = 60, maxPullHeight = Infinity, capture }: PullDownOptions = {},
): () => void {
  let start: TouchPoint | undefined;
  let pulled = 0;
  let resting: ReturnType<typeof setTimeout> | undefined;

  const show = (isShown: boolean) => {
    if (overlay) overlay.hidden = !isShown;
  };
  const rest = (seconds: number) => {
    start = undefined;
    pulled = 0;
    clearTimeout(resting);
    element.style.transition = seconds ? `transform ${seconds}s` : "";
    element.style.transform = "";
    if (!seconds) return show(false);
    resting = setTimeout(() => {
      element.style.transition = "";
      show(false);
    }, seconds * 1000);
  };

  const handlers = {
    touchstart(event: TouchEvent) {
      if (pulled) rest(0);
      start = !isScrolledDown(event.target) ? touchPoint(event) : undefined;
    },
    touchmove(event: TouchEvent) {
      if (!start) return;
      const next = touchPoint(event);
      if (!next) return rest(0);
      const way = next.clientY - start.clientY;
      if (!pulled) {
        const drift = next.clientX - start.clientX;
        if (way < 0 || !staysOnCourse(Math.max(way, PULL_STARTS), drift, 0.7)) start = undefined;
        // The first move decides whether the page scrolls: it is ours already.
        else if (way > 0 && event.cancelable) event.preventDefault();
        if (!start || way < PULL_STARTS) return;
        clearTimeout(resting);
        element.style.transition = "";
        show(true);
      } else if (event.cancelable) {
        event.preventDefault();
      }
      pulled = Math.max(way, 1);
      element.style.transform = `translateY(${Math.min(pulled, maxPullHeight)}px)`;
    },
    touchend() {
      if (!pulled) {
        start = undefined;
        return;
      }
      const isRecognised = pulled >= threshold;
      rest(isRecognised ? resetTimeInSec : 0);
      if (isRecognised) onPulldown();
    },
    touchcancel() {
      if (start) rest(0);
    },
  };

  let listeners: AbortController | undefined;
  const stopListening = () => {
    listeners?.abort();
    listeners = undefined;
  };
  // The browser waits for such listeners before it scrolls: further down the list a busy page would hold up the finger.
  const listenAtTop = () => {
    if (isScrolledDown(element)) return stopListening();
    if (listeners) return undefined;
    listeners = new AbortController();
    const listening = { capture, passive: false, signal: listeners.signal };
    for (const name of Object.keys(handlers) as (keyof typeof handlers)[]) {
      element.addEventListener(name, handlers[name], listening);
    }
    return undefined;
  };
  const scrolling = { capture: true, passive: true };
  window.addEventListener("scroll", listenAtTop, scrolling);
  listenAtTop();
  return () => {
    window.removeEventListener("scroll", listenAtTop, scrolling);
    stopListening();
    rest(0);
  };
}

/** Then the finger scrolls up first. */
function isScrolledDown(target: EventTarget | null): boolean {
  for (let element = target as Element | null; element; element = element.parentElement) {
    if (element.scrollTop > 0) return true;
    // Where the page behind a dialog stands doesn't matter.
    if (element.localName === "dialog") return false;
  }
  return false;
}
