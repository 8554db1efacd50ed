import { ask } from "./ask";

/** Before somebody leaves what they have typed: true when it isn't wanted any more. */
export function askToLeave(): Promise<boolean> {
  return ask({
    title: "Leave without saving?",
    message: "What you have typed is not saved yet.",
    ok: "Leave",
    tone: "DANGER",
  });
}
