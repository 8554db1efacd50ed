import { withoutBudget } from "./budget";
import type { Service } from "./service";

/**
 * Does what nobody waits for: after an answer, or without any request. Whatever goes wrong in it, a person deleted
 * meanwhile or a full disk, ends this work and nothing else. A stop of the service waits for it.
 */
export function inBackground({ running }: Pick<Service, "running">, what: string, work: () => unknown): void {
  const run = withoutBudget(async () => {
    await work();
  })
    .catch((error: unknown) => console.error(`${what} failed:`, error))
    .finally(() => running.delete(run));
  running.add(run);
}

/**
 * Does something again and again, so many milliseconds apart, also after it has failed. What takes longer goes on
 * `inBackground`. Answers how to stop it.
 */
export function repeat(every: number, what: string, work: () => void): () => void {
  let isFailing = false;
  const timer = setInterval(() => {
    try {
      work();
      isFailing = false;
    } catch (error) {
      // A full disk stays full for a while, which needs to be said once.
      if (!isFailing) console.error(`${what} failed; Kivora tries again:`, error);
      isFailing = true;
    }
  }, every);
  return () => clearInterval(timer);
}
