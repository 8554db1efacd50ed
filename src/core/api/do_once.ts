import type { Fate } from "../records/fate";
import { forgetReplies } from "./ahead";
import { NO_ANSWER } from "../network/lost_line";
import { pause } from "../network/pause";
import { ClientNetworkError, HttpError, OutdatedError, ParseError } from "./api_error";
import { whenNobodyTypes } from "../utils/when_nobody_types";
import { currentVisit, type ExchangeOptions, type Visit } from "./exchange";
import { lockForTabs } from "./lock_for_tabs";
import { PlaceInOrder } from "./press_order";
import { watchArrival } from "./stuck";

/** Milliseconds between two tries. */
const PAUSES = { first: 250, longest: 5000 };
/** Of what gets no answer although the service can be asked about it: something else is in its way. */
const MOST_TRIES = 3;

/** What somebody has pressed, as the service knows it, and who it was. */
export interface Deed {
  key: string;
  visit: Visit;
  /** The line was lost: by now they may be anywhere. */
  isLate?: boolean;
}

/** What has become of it. What hasn't arrived may still come, or never will: then the service refuses it. */
type AskForFate = (deed: Deed, mayStillCome: boolean) => Promise<Fate>;

export interface DeedOptions extends Pick<ExchangeOptions, "signal" | "outlivesAccount"> {
  /** Under which the service knows it, for work that may outlive its page; otherwise each press gets its own. */
  key?: string;
  /** A question, a report of what goes on, or what its sender tries again: it makes no sense later, and a lost line ends it. */
  onlyNow?: boolean;
  /** It ends the sign-in, without which nothing arrives that is still stuck, in whatever tab. */
  endsSession?: boolean;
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
    endsSession,
    isDone,
  }: DeedOptions & Judgement<Answer> = {},
): Promise<Answer> {
  const deed = { key, visit: currentVisit() };
  const answer = onlyNow
    ? send(deed)
    : inOrder((place) => sendUntilAnswered({ deed, send, ask, place, signal, endsSession }), isDone);
  const end = answer.catch(() => {});
  if (!onlyNow && !endsSession) void lockForTabs(sessionOf(deed), () => end, "shared");
  await end;
  if (!outlivesAccount && !deed.visit.lasts) throw new OutdatedError();
  return answer;
}

async function inOrder<Answer>(
  work: (place: PlaceInOrder) => Promise<Answer>,
  isDone: Judgement<Answer>["isDone"] = () => true,
): Promise<Answer> {
  forgetReplies();
  const place = new PlaceInOrder();
  const end = watchArrival(() => place.lose());
  const answer = work(place);
  const wasStuck = await answer.then(
    (known) => end(isDone(known)),
    () => end(false),
  );
  place.leave();
  if (wasStuck) await whenNobodyTypes();
  return answer;
}

interface Work<Answer> {
  deed: Deed;
  send: (deed: Deed) => Promise<Answer>;
  ask: AskForFate;
  place: PlaceInOrder;
  signal?: AbortSignal;
  endsSession?: boolean;
}

const sessionOf = ({ visit }: Deed) => `session:${visit.bearer}`;

async function sendUntilAnswered<Answer>({
  deed,
  send,
  ask,
  place,
  signal,
  endsSession,
}: Work<Answer>): Promise<Answer> {
  let failure: unknown;
  let tries = 0;
  for (let wait = PAUSES.first; ; wait = Math.min(wait * 2, PAUSES.longest)) {
    // Whoever signs out may close the page in the same moment.
    const isLate = failure !== undefined || !place.isNext;
    if (isLate) {
      await place.comes(signal);
      if (endsSession) {
        place.letOthersGo();
        await lockForTabs(sessionOf(deed), () => {});
      }
    }
    const isOver = tries === MOST_TRIES;
    const known = failure ? await ask(deed, !isOver).catch(orUnreached) : NOT_YET;
    // Some have nothing to say but that it is done, which mustn't look like a failure.
    if (known.fate === "done") return (known.answer ?? {}) as Answer;
    if (known.fate === "never" && isOver) throw failure;
    if (known.fate === "unreached") tries = 0;
    // It has arrived before them, however long it takes.
    else if (known.fate === "at work") place.letOthersGo();
    else {
      try {
        return await place.hold(send({ ...deed, isLate }));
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
}

const NOT_YET: Fate = { fate: "not yet" };

/** As far as the page knows: it may have arrived all the same. */
export function isUnanswered(error: unknown): boolean {
  if (error instanceof HttpError) return NO_ANSWER.includes(error.code);
  return error instanceof ClientNetworkError || error instanceof ParseError;
}

function orUnreached(failure: unknown): { fate: "unreached" } {
  // The question is given up after a while.
  if (isUnanswered(failure) || failure instanceof OutdatedError) return { fate: "unreached" };
  throw failure;
}
