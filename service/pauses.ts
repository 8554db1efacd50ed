import { setImmediate as pause, setTimeout } from "node:timers/promises";
import { senderNow } from "./budget";

interface Turn {
  sender: string | symbol | undefined;
  begin(): void;
}

const waiting: Turn[] = [];
/** When senders had their latest turn, as long as anybody waits. */
const served = new Map<Turn["sender"], number>();
let isTaken = false;

function beginNext(): void {
  isTaken = waiting.length > 0;
  if (!isTaken) {
    served.clear();
    return;
  }
  const latest = ({ sender }: Turn) => served.get(sender) ?? 0;
  // Among those who had none yet, whoever came last.
  const { sender } = waiting.reduce((one, other) => (latest(other) <= latest(one) ? other : one));
  const [next] = waiting.splice(
    waiting.findIndex((turn) => turn.sender === sender),
    1,
  );
  served.set(sender, performance.now());
  next!.begin();
  setImmediate(beginNext);
}

/**
 * Requests begin one by one, and what arrives meanwhile is read in between. Whoever had their last turn longest ago goes first:
 * so others wait for one request of somebody who sends thirty at once, not for all of them.
 */
export const takeTurn = (): Promise<void> =>
  new Promise((begin) => {
    waiting.push({ sender: senderNow(), begin });
    if (!isTaken) beginNext();
  });

/** Between the steps of longer work. */
export async function nextTurn(): Promise<void> {
  await pause();
  await takeTurn();
}

/** After a long step others get the time for whole requests. In a single turn they would wait for several such steps. */
export async function letOthersIn(): Promise<void> {
  await setTimeout(10);
  await takeTurn();
}

/** Bytes that take long to go through. */
const LARGE = 500_000;

/** Between the steps of work with so many bytes. */
export const pauseAfter = (bytes = 0): Promise<void> | undefined =>
  bytes > LARGE ? letOthersIn() : undefined;
