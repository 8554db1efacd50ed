import type { Fate } from "../records/fate";
import { pause } from "../network/pause";
import { ClientNetworkError, HttpError, OutdatedError, ParseError } from "./api_error";
import { currentVisit, type ExchangeOptions, type Visit } from "./exchange";
import { PlaceInOrder } from "./press_order";
import { watchArrival } from "./stuck";

/** Milliseconds between two tries. */
const PAUSES = { first: 250, longest: 5000 };
/** Of what gets no answer although the service can be asked about it: something else is in its way. */
const MOST_TRIES = 3;
/** Of gateways that are too busy, or don't find the service. */
const NO_ANSWER = [502, 503, 504];

/** What somebody has pressed, as the service knows it, and who it was. */
export interface Deed {
  key: string;
  visit: Visit;
}

/** What has become of it. What hasn't arrived may still come, or never will: then the service refuses it. */
type AskForFate = (deed: Deed, mayStillCome: boolean) => Promise<Fate>;

export interface DeedOptions extends Pick<ExchangeOptions, "signal" | "outlivesAccount"> {
  /** Under which the service knows it, for work that may outlive its page; otherwise each press gets its own. */
  key?: string;
  /** A question, a report of what goes on, or what its sender tries again: it makes no sense later, and a lost line ends it. */
  onlyNow?: boolean;
}

export interface Judgement<Answer> {
  /** Where an answer may only ask something in return. */
  isDone?: (answer: Answer) => boolean;
}

/**
 * Has the service do something, once. To whoever waits, a lost line is a slow one: what got no answer is asked about, and goes
 * out again if it hasn't arrived, also when its screen has been left or somebody else has come.
 */
export async function doOnce<Answer>(
  send: (deed: Deed) => Promise<Answer>,
  ask: AskForFate,
  {
    key = crypto.randomUUID(),
    signal,
    outlivesAccount,
    onlyNow,
    isDone,
  }: DeedOptions & Judgement<Answer> = {},
): Promise<Answer> {
  const deed = { key, visit: currentVisit() };
  const answer = onlyNow ? send(deed) : insist(deed, send, ask, { signal, isDone });
  await answer.catch(() => {});
  if (!outlivesAccount && !deed.visit.lasts) throw new OutdatedError();
  return answer;
}

async function insist<Answer>(
  deed: Deed,
  send: (deed: Deed) => Promise<Answer>,
  ask: AskForFate,
  { signal, isDone = () => true }: DeedOptions & Judgement<Answer>,
): Promise<Answer> {
  const place = new PlaceInOrder();
  const end = watchArrival();
  let hasArrived = false;
  let failure: unknown;
  let tries = 0;
  try {
    for (let wait = PAUSES.first; ; wait = Math.min(wait * 2, PAUSES.longest)) {
      const turn = place.comes(signal);
      if (turn) await turn;
      const isOver = tries === MOST_TRIES;
      const known = failure ? await ask(deed, !isOver).catch(orUnknown) : undefined;
      if (known?.fate === "done") {
        // Some have nothing to say but that it is done, which mustn't look like a failure.
        const answer = (known.answer ?? {}) as Answer;
        hasArrived = isDone(answer);
        return answer;
      }
      if (known?.fate === "never" && isOver) throw failure;
      if (failure && !known) tries = 0;
      else if (known?.fate !== "at work") {
        try {
          const answer = await place.hold(send(deed));
          hasArrived = isDone(answer);
          return answer;
        } catch (error) {
          if (!isUnanswered(error)) throw error;
          failure = error;
          tries++;
          place.lose();
        }
      }
      await pause(wait, signal);
      if (signal?.aborted) throw new OutdatedError();
    }
  } finally {
    end(hasArrived);
    place.leave();
  }
}

/** As far as the page knows: it may have arrived all the same. */
export function isUnanswered(error: unknown): boolean {
  if (error instanceof HttpError) return NO_ANSWER.includes(error.code!);
  return error instanceof ClientNetworkError || error instanceof ParseError;
}

function orUnknown(failure: unknown): undefined {
  // The question is given up after a while.
  if (!isUnanswered(failure) && !(failure instanceof OutdatedError)) throw failure;
}
