import { setImmediate as pause, setTimeout } from "node:timers/promises";
import { senderNow } from "./budget";
import { lanes } from "./lanes";

const inTurn = lanes(1);
/** For all that goes on besides requests. */
const NOBODY = Symbol("nobody");

/** Requests begin one by one, and what arrives meanwhile is read in between. */
export const takeTurn = (): Promise<void> =>
  new Promise((begin) => {
    void inTurn(senderNow() ?? NOBODY, async () => {
      begin();
      await pause();
    });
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
