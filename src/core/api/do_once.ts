import type { Fate } from "../records/fate";
import { pause } from "../network/pause";
import { ClientNetworkError, NeverArrivedError, OutdatedError, type ApiError } from "./api_error";
import { watchVisit, type ExchangeOptions } from "./exchange";
import { watchArrival } from "./stuck";

/** Milliseconds between two questions. */
const PAUSES = { first: 250, longest: 5000 };
/** Milliseconds. Then the service has forgotten it. */
const KNOWN_FOR = 23 * 3600_000;

interface Options extends Pick<ExchangeOptions, "signal" | "outlivesAccount"> {
  key?: string;
}

/**
 * Has the service do something, once. To whoever waits, a lost answer is a slow one: this ends when the page knows what has
 * become of it. `ask` asks for the fate of the key under which it was sent.
 */
export async function doOnce<Answer>(
  send: (key: string) => Promise<Answer>,
  ask: (key: string) => Promise<Fate>,
  { key = crypto.randomUUID(), signal, outlivesAccount }: Options = {},
): Promise<Answer> {
  // Nothing leaves a device without any network.
  if (globalThis.navigator?.onLine === false) return send(key);
  const start = Date.now();
  const isSameVisit = watchVisit();
  const end = watchArrival();
  let answer: { value: Answer } | undefined;
  try {
    answer = { value: await send(key) };
  } catch (error) {
    if (!isOpen(error)) throw error;
    for (let wait = PAUSES.first; !answer; wait = Math.min(wait * 2, PAUSES.longest)) {
      if (signal?.aborted || !(outlivesAccount || isSameVisit())) throw new OutdatedError();
      const known = await ask(key).catch(orUnknown);
      if (known?.fate === "done") answer = { value: known.answer as Answer };
      else if (known?.fate === "at work" || (!known && Date.now() - start < KNOWN_FOR)) await pause(wait);
      else throw error instanceof ClientNetworkError ? new NeverArrivedError(error) : error;
    }
  } finally {
    end(answer !== undefined);
  }
  return answer.value;
}

/** Neither done nor refused, as far as anybody knows. */
const isOpen = (error: unknown) => (error as ApiError).suggestedAction === "retry";

function orUnknown(failure: ApiError): undefined {
  if (!isOpen(failure) && !(failure instanceof OutdatedError)) throw failure;
}
