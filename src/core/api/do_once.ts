import type { Fate } from "../records/fate";
import { pause } from "../network/pause";
import { ClientNetworkError, NeverArrivedError, OutdatedError, type ApiError } from "./api_error";
import { watchVisit, type ExchangeOptions } from "./exchange";
import { watchArrival } from "./stuck";

/** Milliseconds between two questions. */
const PAUSES = { first: 250, longest: 5000 };
/** Milliseconds. Then the service has forgotten it. */
const KNOWN_FOR = 23 * 3600_000;

type AskForFate = (key: string) => Promise<Fate>;

interface Options extends Pick<ExchangeOptions, "signal" | "outlivesAccount"> {
  key?: string;
}

/** Has the service do something, once. To whoever waits, a lost answer is a slow one: it ends when its fate is known. */
export async function doOnce<Answer>(
  send: (key: string) => Promise<Answer>,
  ask: AskForFate,
  { key = crypto.randomUUID(), signal, outlivesAccount }: Options = {},
): Promise<Answer> {
  // Nothing leaves a device without any network.
  if (globalThis.navigator?.onLine === false) return send(key);
  const isSameVisit = watchVisit();
  const isWanted = () => !signal?.aborted && (outlivesAccount || isSameVisit());
  const end = watchArrival();
  let hasArrived = false;
  try {
    const answer = await send(key).catch(async (error: ApiError) => {
      if (!isOpen(error)) throw error;
      const known = await findOut(key, ask, isWanted);
      // Some have nothing to say but that it is done, which mustn't look like a failure.
      if (known.fate === "done") return (known.answer ?? {}) as Answer;
      throw error instanceof ClientNetworkError ? new NeverArrivedError(error) : error;
    });
    hasArrived = true;
    return answer;
  } finally {
    end(hasArrived);
  }
}

/** What has become of something that was sent, as soon as that is known for good. */
export async function findOut(key: string, ask: AskForFate, isWanted = () => true): Promise<Fate> {
  const start = Date.now();
  for (let wait = PAUSES.first; ; wait = Math.min(wait * 2, PAUSES.longest)) {
    if (!isWanted()) throw new OutdatedError();
    const known = await ask(key).catch(orUnknown);
    if (known && known.fate !== "at work") return known;
    if (Date.now() - start > KNOWN_FOR) return { fate: "never" };
    await pause(wait);
  }
}

/** Neither done nor refused, as far as anybody knows. */
const isOpen = (error: ApiError) => error.suggestedAction === "retry";

function orUnknown(failure: ApiError): undefined {
  if (!isOpen(failure) && !(failure instanceof OutdatedError)) throw failure;
}
