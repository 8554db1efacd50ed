import { MAX_TEXT_LENGTH } from "../../core/records/creation_limits";
import { tell } from "../../design/dialogs/ask";

/** Fields take no more than this. Whoever comes to the end hears of it once. */
export function tellWhenFull(text: string, before: string): void {
  if (text.length < MAX_TEXT_LENGTH || before.length >= MAX_TEXT_LENGTH) return;
  void tell({
    title: "Character Limit Reached",
    message: "Sorry, you've reached the maximum number of characters.",
  });
}
