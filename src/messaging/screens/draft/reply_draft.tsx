import { observer } from "mobx-react-lite";
import { useEffect, useMemo } from "react";
import { queryPreservingHistory } from "../../../core/routing/history";
import { MESSAGING_BASE_ROUTE } from "../../../core/routing/routing_utils";
import { useIsWidescreen } from "../../../design/theme/use_is_widescreen";
import { trackingPropertiesOf } from "../../conversations/conversation_utils";
import { creationRequest } from "../../conversations/new_conversation";
import { draftOf } from "../../drafts/draft";
import type { Item } from "../../graphql/records";
import { ReplyingToBanner } from "../attachment/linked_conversation";
import { ComposerOfficeHoursBanner } from "../banners/office_hours_banner";
import { makePost, takeMadePost } from "../attachment/post_editor";
import { ComposerFrame } from "../conversation/composer_area";
import { composerPlaceholder } from "../conversation/composer_placeholder";
import { ConversationContext } from "../conversation/conversation_context";
import { ConversationHeader } from "../conversation/conversation_header";
import viewStyles from "../conversation/conversation_view.module.css";
import { MessageComposer } from "../conversation/message_composer";
import { replyConversation } from "../conversation/private_reply";
import { roomForKeyboard } from "../frame/above_keyboard";
import { isOnShow } from "../frame/menu_route";
import { RequestError } from "../request_error";
import { beginConversation } from "./begin_conversation";
import styles from "./draft_conversation.module.css";

interface ReplyDraftProps {
  draftId: string;
  hidesHeader: boolean;
  goToConversation: (id: string) => void;
}

/** The first private answer to somebody's announcement. */
export const ReplyDraft = observer(function ReplyDraft({
  draftId,
  hidesHeader,
  goToConversation,
}: ReplyDraftProps) {
  const isWidescreen = useIsWidescreen();
  // Remembered by id, so header, banners and composer get the same object with each render.
  // Undefined means that there is nothing to answer.
  const conversation = useMemo(() => replyConversation(draftId), [draftId]);
  const words = draftOf(draftId);
  const isLost = conversation === undefined;
  // Changing the address has to wait for the effect, as rendering must not navigate. It replaces
  // the entry, or Back would return to the lost draft and be sent away again. The result of
  // `takeMadePost` isn't needed: unlike in a new conversation, no choice of recipients has to be
  // skipped.
  useEffect(() => {
    if (isLost) queryPreservingHistory.replace(`/${MESSAGING_BASE_ROUTE}/`);
    else takeMadePost(draftId);
  }, [isLost, draftId]);
  // `showMessageInfo` does nothing, since nothing has been sent yet that could have details.
  const context = useMemo(
    () => ({ isReadOnly: false, goToConversation, showMessageInfo: () => {} }),
    [goToConversation],
  );
  // Has to stay below all the hooks, which React expects in the same order with each render.
  // Beneath it `conversation` is known to exist.
  if (isLost) return null;

  const send = async (content: string, item?: Item | null) => {
    // Relies on `replyConversation` having filled `peopleConnection`; without it, sending would
    // throw here.
    const personRecipients = conversation.peopleConnection!.edges.map(({ personId }) => personId);
    // Read before `words.send` begins, so the request keeps the message it answers, whatever
    // happens to the draft meanwhile.
    const { replyTo } = words;
    const wanted = { isClosedToGroup: false, personRecipients, content, item, replyTo };
    // The request is handed over as a function, which leaves it to the draft when to start it.
    // Without an id in return, the screen stays as it is.
    const id = await words.send(() => beginConversation(wanted));
    // Somebody may have left during the request and isn't pulled back. `isOnShow` compares only
    // the segment that holds the id, so a menu open above this draft doesn't count as leaving.
    if (id && isOnShow(draftId)) goToConversation(id);
  };
  return (
    <ConversationContext value={context}>
      <div className={styles.draft} style={roomForKeyboard()}>
        {!hidesHeader && (
          <div className={viewStyles.header}>
            <ConversationHeader conversation={conversation} />
          </div>
        )}
        <div className={styles.body} />
        <ComposerFrame>
          <ReplyingToBanner conversation={conversation} />
          <ComposerOfficeHoursBanner conversation={conversation} />
          <MessageComposer
            draft={words}
            autoFocus
            isUnlimited
            messageDetails={{ ...trackingPropertiesOf(conversation), isStartingNewConversation: true }}
            placeholder={composerPlaceholder(conversation, isWidescreen)}
            isSendButtonDisabled={creationRequest.isLoading}
            onAttach={() => makePost(draftId)}
            onSend={(text, item) => void send(text, item)}
          />
        </ComposerFrame>
        <RequestError request={creationRequest} edit={() => {}} />
      </div>
    </ConversationContext>
  );
});
