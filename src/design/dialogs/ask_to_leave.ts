import { ask } from "./ask";

/** Before somebody leaves what they have typed, chosen or recorded: true when it isn't wanted any more. `signal` says that it has been saved. */
export function askToLeave(signal?: AbortSignal): Promise<boolean> {
  return ask({
    title: "Leave without saving?",
    message: "What you have done here is not saved yet.",
    ok: "Leave",
    tone: "DANGER",
    signal,
  });
}
