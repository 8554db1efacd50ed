/*
 * Lets somebody change a message in place: finds which one of a conversation is being edited, and
 * shows the composer for it. The new words live in a draft of their own, looked up by conversation
 * and message id, while editingMessageId in the conversation's draft turns the edit on and off.
 */
import { observer } from "mobx-react-lite";
import type { Conversation } from "../../conversations/conversation";
import { trackingPropertiesOf } from "../../conversations/conversation_utils";
import { editMessage } from "../../conversations/messages";
import { endEdit, sendMessage } from "../../conversations/sending";
import { askToDiscard } from "../../drafts/ask_to_discard";
import { draftOf } from "../../drafts/draft";
import type { Message } from "../../graphql/records";
import { makePost } from "../attachment/post_editor";
import { MessageComposer } from "./message_composer";

/** The message of the conversation whose words are being changed. Nobody can end the edit of one that isn't here. */
export function findEdited({ id, messages, pendingMessages }: Conversation): string | undefined {
  const { editingMessageId } = draftOf(id);
  // Matches a message that isn't removed, or a pending one by its temporary id. For a removed
  // message the result is undefined even while the draft still names it.
  const isHere =
    messages.some(({ message }) => message.id === editingMessageId && !message.isRemoved) ||
    pendingMessages.some(({ tempId }) => tempId === editingMessageId);
  return isHere ? editingMessageId : undefined;
}

interface EditMessageProps {
  conversation: Conversation;
  message: Message;
}

export const EditMessage = observer(function EditMessage({ conversation, message }: EditMessageProps) {
  const { id: conversationId } = conversation;
  const draft = draftOf(conversationId, message.id);
  // Tells the two kinds of id apart: what was sent is changed with editMessage, anything else goes
  // through sendMessage again under its present id.
  const isSent = message.id.startsWith("msg");
  const cancel = async () => {
    // What was refused stands nowhere else.
    if (!isSent && !(await askToDiscard())) return;
    endEdit(conversationId, message.id);
  };
  return (
    <MessageComposer
      draft={draft}
      isEditing
      messageDetails={trackingPropertiesOf(conversation)}
      autoFocus
      onAttach={() => makePost(conversationId, message.id)}
      onSend={(text, item) => {
        const { itemUpdated } = draft;
        // Ends the edit at once, as neither request below is awaited.
        draftOf(conversationId).write({ editingMessageId: undefined });
        if (isSent) void editMessage(conversationId, message.id, { content: text, item, itemUpdated });
        else void sendMessage(conversationId, text, message.id, item);
        draft.clear();
      }}
      onCancel={() => void cancel()}
    />
  );
});
