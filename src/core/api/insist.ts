import type { ApiError } from "./api_error";

/** Nobody waits for it, and the line may be down for a while. */
export async function insist(send: () => Promise<unknown>): Promise<void> {
  for (let wait = 1000; wait < 600_000; wait *= 2) {
    try {
      await send();
      return;
    } catch (error) {
      if ((error as ApiError).suggestedAction !== "retry") return;
      await new Promise((resolve) => setTimeout(resolve, wait));
    }
  }
}
