import { pause } from "./pause";

const FIRST_PAUSE = 5000;
const LONGEST_PAUSE = 5 * 60_000;

/**
 * Until what didn't come may come after all: for a while that grows with each failure, or until the next press, or until
 * there is a connection. Ends early once nobody waits.
 */
export async function nextChance(failures: number, signal?: AbortSignal): Promise<void> {
  const longest = Math.min(FIRST_PAUSE * 2 ** (failures - 1), LONGEST_PAUSE);
  const start = Date.now();
  const wait = new AbortController();
  const end = () => wait.abort();
  // A service that fails for long would be kept down by everybody's presses: they count less and less often.
  const press = () => Date.now() - start >= (longest - FIRST_PAUSE) / 10 && end();
  globalThis.window?.addEventListener("click", press, true);
  signal?.addEventListener("abort", end);
  await pause(longest, wait.signal);
  globalThis.window?.removeEventListener("click", press, true);
  signal?.removeEventListener("abort", end);
  // The press itself may ask for it, or lead elsewhere.
  await new Promise((done) => setTimeout(done));
}
