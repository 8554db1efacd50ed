import { repeat } from "../background";
import type { Service } from "../service";
import { followMembership } from "./membership";
import { sendDueMessages } from "./schedule";

/** Milliseconds. */
const TICK = 500;

/** What happens to conversations without anybody asking for it. Answers how to stop it. */
export function startClock(service: Service): () => void {
  return repeat(TICK, "Sending messages that are due", () => {
    sendDueMessages(service);
    followMembership(service);
  });
}
