import { pollNetwork } from "./poll_network";

const INTERVAL_MS = 3000;

let isLost = false;
let look = (): void => {};

/** Whether anything gets through, as far as the page knows. Browsers only know of the device's own network. */
export const isOnline = (): boolean => globalThis.navigator?.onLine !== false && !isLost;

/** Something didn't come. */
export const noteLostReply = (): void => look();

/**
 * A line often breaks somewhere behind the device's own network, of which browsers say nothing. From now on the page hears
 * "offline" and "online" then, too, and whatever waits for the connection goes on.
 */
export function watchLine(): void {
  let isLooking = false;
  look = () => {
    if (isLooking || !navigator.onLine) return;
    isLooking = true;
    const stop = pollNetwork(
      (isReached) => {
        const wasLost = isLost;
        isLost = !isReached;
        isLooking = isLost;
        if (isReached) stop();
        if (isLost !== wasLost) window.dispatchEvent(new Event(isLost ? "offline" : "online"));
      },
      INTERVAL_MS,
      reachService,
    );
  };
  // Pictures, films and voices tell nobody but the window, and whoever has drawn them.
  window.addEventListener("error", ({ target }) => target instanceof Element && look(), true);
}

/** Of gateways that don't reach the service, or are too busy. */
export const NO_ANSWER: readonly (number | undefined)[] = [502, 503, 504];

/** A school's filter answers with pages of its own, and so does a hotel that wants a sign-in first. The service has none. */
export function isFromElsewhere(status: number, type: string | null): boolean {
  return status === 511 || (status < 500 && Boolean(type?.startsWith("text/html")));
}

async function reachService(): Promise<void> {
  const signal = AbortSignal.timeout(10_000);
  const { status, headers } = await fetch("/is_ok", { cache: "no-store", signal });
  if (NO_ANSWER.includes(status) || isFromElsewhere(status, headers.get("content-type"))) {
    throw new Error(`The service doesn't answer: ${status}`);
  }
}
