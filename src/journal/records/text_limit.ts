import { tell } from "../../design/dialogs/ask";

/** Fields take no more. Whoever comes to the end hears of it once. */
export function tellWhenFull(text: string, before: string, maxLength: number): void {
  if (text.length < maxLength || before.length >= maxLength) return;
  void tell({
    title: "Character Limit Reached",
    message: "Sorry, you've reached the maximum number of characters.",
  });
}
