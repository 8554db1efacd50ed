import { withSpinner } from "../../../design/dialogs/ask";
import { startConversation } from "../../conversations/new_conversation";
import { timed } from "../timings";

/** Resolves to its id, as `startConversation` does. Nobody can change meanwhile what is being sent. */
export function beginConversation(
  wanted: Parameters<typeof startConversation>[0],
): Promise<string | undefined> {
  return withSpinner(
    { i18nKey: "messaging:startingConversation" },
    timed("startNewConversationTime", startConversation(wanted)),
    { testId: ":starting-conversation-dialog" },
  );
}
