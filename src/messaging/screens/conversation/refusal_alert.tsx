import { observer } from "mobx-react-lite";
import { useEffect, useEffectEvent } from "react";
import type { ApiError } from "../../../core/api/api_error";
import { tellApiError } from "../../../design/dialogs/tell_api_error";
import type { Conversation } from "../../conversations/conversation";
import { reloadConversation } from "../../conversations/conversation_loading";
import { beginEdit } from "../../conversations/messages";
import { takeBack } from "../../conversations/sending";
import { draftOf } from "../../drafts/draft";
import type { Message } from "../../graphql/records";

/** Says why the service didn't take a message or its new words, which somebody can then change. They stay either way. */
export const RefusalAlert = observer(function RefusalAlert({ conversation }: { conversation: Conversation }) {
  const refused = findRefused(conversation);
  const tell = useEffectEvent(async () => {
    if (!refused) return;
    const { message, error } = refused;
    const edit = () => beginEdit(conversation.id, message);
    if ((await tellApiError(error, { edit })) !== "cancel") return;
    // They can still be thrown away from there.
    if (message.id.startsWith("msg")) return edit();
    takeBack(conversation.id, message);
    // Perhaps nobody can write there any more.
    void reloadConversation(conversation.id);
  });
  const error = refused?.error;
  useEffect(() => {
    if (error) void tell();
  }, [error]);
  return null;
});

/** What only needs another try says so itself. */
function findRefused(conversation: Conversation): { message: Message; error: ApiError } | undefined {
  const { id, pendingMessages, updatingMessages } = conversation;
  const all = [
    ...pendingMessages.map(({ message, requestState }) => ({ message, error: requestState.error })),
    ...[...updatingMessages].map(([messageId, { changed, requestState }]) => {
      const message = conversation.findMessage(messageId);
      return { message: message && { ...message, ...changed }, error: requestState.error };
    }),
  ];
  const { editingMessageId } = draftOf(id);
  for (const { message, error } of all) {
    if (!message || !error || error.suggestedAction === "retry") continue;
    // Its words are being changed.
    if (message.id !== editingMessageId) return { message, error };
  }
  return undefined;
}
