/** Milliseconds without a letter, after which somebody looks up. */
const PAUSE = 1000;

let lastLetter = -Infinity;
globalThis.window?.addEventListener("input", () => (lastLetter = performance.now()), true);

/**
 * For what comes by itself and takes the focus: whoever writes elsewhere would lose what they type, and close it unread with
 * the next space.
 */
export async function whenNobodyTypes(): Promise<void> {
  for (;;) {
    const rest = lastLetter + PAUSE - performance.now();
    if (rest <= 0) return;
    await new Promise((done) => setTimeout(done, rest));
  }
}
