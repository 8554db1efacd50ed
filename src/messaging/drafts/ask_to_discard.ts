import { ask } from "../../design/dialogs/ask";
import { t } from "../../strings";

/** One press mustn't cost anybody the words that they have written. */
export function askToDiscard(): Promise<boolean> {
  return ask({
    title: t("messaging:draft.discard.title", { count: 1 }),
    ok: t("common:delete"),
    tone: "DANGER",
  });
}
