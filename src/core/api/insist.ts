import { pause } from "../network/pause";
import type { ApiError } from "./api_error";
import { watchVisit } from "./exchange";

/** Nobody waits for it, and the line may be down for a while. It isn't sent in the name of whoever comes next. */
export async function insist(send: () => Promise<unknown>): Promise<void> {
  const isSameVisit = watchVisit();
  for (let wait = 1000; wait < 600_000 && isSameVisit(); wait *= 2) {
    try {
      await send();
      return;
    } catch (error) {
      if ((error as ApiError).suggestedAction !== "retry") return;
      await pause(wait);
    }
  }
}
