import { setTimeout } from "node:timers/promises";

/** Bytes that take long to go through. */
const LARGE = 500_000;

/** After a long step others get the time for whole requests. In a single turn they would wait for several such steps. */
export const letOthersIn = (): Promise<void> => setTimeout(10);

/** Between the steps of work with so many bytes. */
export const pauseAfter = (bytes = 0): Promise<void> | undefined =>
  bytes > LARGE ? letOthersIn() : undefined;
