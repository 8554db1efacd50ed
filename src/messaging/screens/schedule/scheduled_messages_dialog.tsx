/*
 * Lists the scheduled messages of a conversation as cards, loads further pages on demand, and lets
 * each message be deleted while there is still time. The list is read from the conversation's
 * connection in the order it has there; nothing is sorted or copied here, so changes to the
 * connection show up directly. Deleting is a chain within each card's button: ask, cancel the
 * sending, then perhaps delete the attached item. Loading and deleting are tracked by different
 * requests, so one doesn't block the other.
 */
import { observer } from "mobx-react-lite";
import { ModalHeader } from "../../../console/elements/modal_header";
import { accountStore } from "../../../core/account/account_store";
import { gqlDateToLocal } from "../../../core/utils/datetime_utils";
import { Button } from "../../../design/core/button";
import { CircularProgress } from "../../../design/core/circular_progress";
import { CloseButton } from "../../../design/core/close_button";
import { Dialog, DialogContent } from "../../../design/core/dialog";
import { ask } from "../../../design/dialogs/ask";
import { Account } from "../../../design/icons/account";
import { Delete } from "../../../design/icons/delete";
import { Linkify } from "../../../design/text/linkify";
import { useIsWidescreen } from "../../../design/theme/use_is_widescreen";
import { dayjs, t } from "../../../strings";
import { itemStore } from "../../attachments/item_store";
import type { Conversation } from "../../conversations/conversation";
import { loadMoreConnections } from "../../conversations/conversation_loading";
import { cancelRequests, cancelScheduledMessage } from "../../conversations/scheduling";
import type { ScheduledMessage } from "../../graphql/records";
import { MessageAttachment } from "../attachment/message_attachment";
import { recipientNames } from "../recipients/conversation_title";
import { RequestError } from "../request_error";
import styles from "./scheduled_messages.module.css";

interface ScheduledMessagesDialogProps {
  conversation: Conversation;
  onClose: () => void;
}

/** Everything that will be sent to a conversation later, the next first. */
export const ScheduledMessagesDialog = observer(function ScheduledMessagesDialog({
  conversation,
  onClose,
}: ScheduledMessagesDialogProps) {
  const isWidescreen = useIsWidescreen();
  // The defaults cover a conversation without a connection: the dialog then shows no cards and no
  // button for more.
  const { edges = [], pageInfo } = conversation.scheduledMessagesConnection ?? {};
  // Serves two places below: it turns the button for more into a spinner while loading, and its
  // error is told by RequestError.
  const request = conversation.requests.of("scheduledMessages");
  // The width is tested first, so a narrow screen has one title for announcements and
  // conversations alike.
  const title = !isWidescreen
    ? t("messaging:scheduledMessages.view.titleMobile")
    : conversation.isClosedToGroup
      ? t("messaging:scheduledMessages.view.announcementTitle")
      : t("messaging:scheduledMessages.view.conversationTitle");
  return (
    <Dialog open fullWidth fillsPhones maxWidth="sm" onClose={onClose}>
      <ModalHeader title={title}>
        <CloseButton instrument="closeViewScheduledMessages" onClick={onClose} />
      </ModalHeader>
      <DialogContent className={styles.list}>
        {edges.map(({ scheduledMessage }) => (
          <ScheduledMessageCard
            key={scheduledMessage.id}
            message={scheduledMessage}
            conversation={conversation}
          />
        ))}
        {pageInfo?.hasNextPage && (
          <Button
            variant="contained"
            instrument="loadMoreScheduledMessages"
            testId=":load-more-scheduled-messages-btn"
            disabled={request.isLoading}
            onClick={() => void loadMoreConnections(conversation.id, "scheduledMessages")}
          >
            {request.isLoading ? (
              <CircularProgress size={24} color="inherit" />
            ) : (
              t("messaging:scheduledMessages.view.loadMore")
            )}
          </Button>
        )}
        <RequestError request={request} />
      </DialogContent>
    </Dialog>
  );
});

interface ScheduledMessageProps {
  message: ScheduledMessage;
  conversation: Conversation;
}

/** Their author wrote them. */
const NO_TRANSLATION = { isShown: false, isLoading: false };

const ScheduledMessageCard = observer(function ScheduledMessageCard({
  message,
  conversation,
}: ScheduledMessageProps) {
  const { content, item, scheduledTime } = message;
  // A label stands in for all the names, as a list with one entry, because the text expects a list
  // in either case.
  const recipientList = conversation.label ? [conversation.label] : recipientNames(conversation);
  // The text that shows this date also takes a count and a remainder. A card stands for a single
  // message, hence 1 and an empty text.
  const firstScheduledDate = gqlDateToLocal(scheduledTime);
  return (
    <div className={styles.card}>
      <div className={styles.header}>
        <span className={styles.recipients}>
          <Account size={16} /> {t("messaging:scheduledMessages.view.to", { recipientList })}
        </span>
        <DeleteButton message={message} conversation={conversation} />
      </div>
      <b>
        {t("messaging:scheduledMessages.view.conversationSnippet", {
          firstScheduledDate,
          count: 1,
          more: "",
        })}
      </b>
      {item && (
        <MessageAttachment whole={itemStore.of(item.id).item} item={item} translation={NO_TRANSLATION} />
      )}
      <div className={styles.text} dir="auto">
        <Linkify>{content}</Linkify>
      </div>
    </div>
  );
});

/** In its last minute a message is on its way already. */
const DeleteButton = observer(function DeleteButton({ message, conversation }: ScheduledMessageProps) {
  const { id, authorId, item, scheduledTime } = message;
  // Looked up by message id, so deleting one message leaves the buttons on the other cards usable.
  const request = cancelRequests.of(id);
  // Undefined for a message without an attachment, which is why the later uses are optional.
  const attached = item ? itemStore.of(item.id) : undefined;
  // Covers both halves of the deletion, the cancelling and the removal of the attached item, so
  // the button can't be pressed again between them.
  const isDeleting = request.isLoading || attached?.deletion.isLoading;
  // The limit is strict: at 10:00:00 a message due at 10:01:00 has no button any more, one due at
  // 10:01:01 still has. This is worked out when the button renders, not by a timer.
  if (!gqlDateToLocal(scheduledTime).isAfter(dayjs().add(1, "minute"))) return null;
  // Each step depends on the one before: without agreement nothing is cancelled, and without a
  // successful cancellation the attached item is left alone. Deleting the item first could leave a
  // message that is still sent but has lost its attachment.
  const remove = async () => {
    const agrees = await ask({
      title: conversation.isClosedToGroup
        ? t("messaging:scheduledMessages.delete.announcementConfirmTitle")
        : t("messaging:scheduledMessages.delete.conversationConfirmTitle"),
      ok: t("messaging:scheduledMessages.delete.delete"),
      tone: "DANGER",
      testId: ":msg-cancel-scheduled-msg-confirm",
      isTracked: true,
    });
    // A message that goes out after all keeps its post, and so does that of a colleague, who may write it again.
    const isCanceled = agrees && (await cancelScheduledMessage(id, conversation.id));
    // Compares the author with the signed-in person, so cancelling somebody else's message never
    // reaches the item's deletion.
    if (isCanceled && authorId === accountStore.authUser?.person_id) await attached?.delete();
  };
  return (
    <Button
      color="error"
      startIcon={!isDeleting && <Delete size={20} />}
      disabled={isDeleting}
      instrument="deleteScheduledMessage"
      testId=":msg-cancel-scheduled-msg"
      onClick={() => void remove()}
    >
      {isDeleting
        ? t("messaging:scheduledMessages.delete.deleting")
        : t("messaging:scheduledMessages.delete.delete")}
    </Button>
  );
});
