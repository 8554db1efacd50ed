import type { Service } from "../service";
import { followMembership } from "./membership";
import { sendDueMessages } from "./schedule";

/** Milliseconds. */
const TICK = 500;

/** What happens to conversations without anybody asking for it. Answers how to stop it. */
export function startClock(service: Service): () => void {
  const timer = setInterval(() => {
    try {
      sendDueMessages(service);
      followMembership(service);
    } catch (error) {
      console.error("Messages that are due could not be sent; Kivora tries again:", error);
    }
  }, TICK);
  return () => clearInterval(timer);
}
