/*
 * Fills a conversation's row in the list: avatars, title, subtitle with icon, time, and a snippet
 * of what was said or is scheduled. The snippet goes through `snippetOf`, which picks either
 * `scheduledText` or the last message, whose words come from `wordsOf` and are shortened before
 * `MessageSnippet` puts the sender's name before them. The plain functions read stores too, so
 * they have to be called while an observer renders, or the row won't follow changes.
 */
import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { accountStore } from "../../../core/account/account_store";
import { UserRoleIcon } from "../../../design/icons/user_role_icon";
import { gqlDateToLocal } from "../../../core/utils/datetime_utils";
import { TimeClock } from "../../../design/icons/time_clock";
import { t, Trans } from "../../../strings";
import { getLastMessage } from "../../conversations/conversation_utils";
import type { ConversationRecord, Message } from "../../graphql/records";
import { isMessageVisible } from "../conversation/shown_blocked_messages";
import { ConversationAvatarStack } from "../recipients/conversation_avatar_stack";
import { ConversationRecipientsTitle } from "../recipients/recipients_title";
import { conversationSubtitle, nameOf } from "./conversation_subtitle";
import { ConversationTimestamp } from "./conversation_timestamp";
import { beginningOf, ListItemLines } from "./list_item_lines";

interface ConversationListItemContentProps {
  conversation: ConversationRecord;
  /** How many messages, beside the time. */
  unread?: ReactNode;
  isSelected: boolean;
}

export const ConversationListItemContent = observer(function ConversationListItemContent({
  conversation,
  unread,
  isSelected,
}: ConversationListItemContentProps) {
  const { text, role } = conversationSubtitle(conversation);
  // Undefined while nothing was written. The row then has no time, and the unread count goes with
  // it, as both are drawn together.
  const message = getLastMessage(conversation);
  return (
    <ListItemLines
      isUnread={unread !== undefined}
      isSelected={isSelected}
      picture={<ConversationAvatarStack conversation={conversation} iconSize="small" />}
      title={<ConversationRecipientsTitle conversation={conversation} isSelected={isSelected} />}
      subtitle={text}
      icon={<UserRoleIcon role={role} />}
      time={
        message && (
          <>
            <ConversationTimestamp timestamp={message.createDate} />
            {unread}
          </>
        )
      }
      snippet={snippetOf(conversation)}
    />
  );
});

/** What waits to be sent, or what was written last. For an `observer`. */
export function snippetOf(conversation: ConversationRecord): ReactNode {
  const { scheduledMessagesConnection, isArchived } = conversation;
  const message = getLastMessage(conversation);
  // Scheduled messages come first, except in an archived conversation that has a last message.
  // Archived with one scheduled and none written still gets here, and reads that it won't be sent.
  if (scheduledMessagesConnection?.edges.length && !(isArchived && message)) {
    return (
      <>
        <TimeClock size={16} /> {scheduledText(conversation, "Snippet")}
      </>
    );
  }
  return (
    message && (
      <MessageSnippet conversation={conversation} message={message} words={beginningOf(wordsOf(message))} />
    )
  );
}

/** Who wrote it, and what. */
export const MessageSnippet = observer(function MessageSnippet({
  conversation,
  message,
  words = wordsOf(message),
}: {
  conversation: ConversationRecord;
  message: Message;
  words?: string;
}) {
  const { authorId } = message;
  // The notice of a removed message stands alone, without a sender before it.
  if (message.isRemoved) return words;
  const isOwn = authorId === accountStore.authUser?.person_id;
  // An author whom `nameOf` can't find gets a general word for a user, so the sentence has a
  // sender in any case.
  const senderName = isOwn ? t("messaging:you") : (nameOf(conversation, authorId) ?? t("messaging:user"));
  return (
    <Trans
      i18nKey="messaging:messageSnippet"
      values={{ senderName, message: words }}
      // The line runs in the direction of the message, not of the name.
      components={[<bdi key="name" />]}
    />
  );
});

/** What the reader may see of it, or why there is nothing. For an `observer`. */
export function wordsOf(message: Message): string {
  // The order matters: removal is told before blocking, and the content is read only after both
  // checks. Empty content counts as an attachment.
  if (message.isRemoved) return t("messaging:removeMessage.removedMessageText.fallback");
  if (!isMessageVisible(message)) return t("messaging:userBlocked");
  return message.content || t("messaging:itemAttached");
}

/** When something will be sent, or that it won't be: nothing goes out from an archived conversation. */
export function scheduledText(
  { scheduledMessagesConnection, isArchived, isClosedToGroup }: ConversationRecord,
  form: "Snippet" | "Banner" | "BannerShort",
): string {
  // A missing connection counts as no edges, so `count` is 0 and there is no first date.
  const { edges = [], pageInfo } = scheduledMessagesConnection ?? {};
  const count = edges.length;
  // Checked before any date is formatted, so `form` makes no difference for an archived
  // conversation.
  if (isArchived) return t("messaging:conversationInfoDrawer.scheduledNotSent", { count });
  const kind = isClosedToGroup ? "announcement" : "conversation";
  // The key is put together: a group closed to replies with "Banner" gives `announcementBanner`.
  // `count` covers only the loaded edges, so 3 of them with a further page give 3 and "+". The
  // date is that of the first edge; nothing is sorted here.
  return t(`messaging:scheduledMessages.view.${kind}${form}`, {
    firstScheduledDate: edges[0] && gqlDateToLocal(edges[0].scheduledMessage.scheduledTime),
    count,
    more: pageInfo?.hasNextPage ? "+" : "",
  });
}
