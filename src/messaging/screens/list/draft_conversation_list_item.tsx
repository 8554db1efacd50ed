/*
 * Draws the row of a draft, which can be an announcement, a conversation or a private reply, with
 * a button that removes it. The id alone tells the kinds apart; text and recipients are looked up
 * by it in their own stores. A reply shows the people and words it has so far, the other two a
 * fixed title and a snippet that explains who can write to whom.
 */
import { observer } from "mobx-react-lite";
import { queryPreservingHistory } from "../../../core/routing/history";
import { MESSAGING_BASE_ROUTE } from "../../../core/routing/routing_utils";
import { IconButton } from "../../../design/core/icon_button";
import { dropSecondPress } from "../../../design/gestures/second_press";
import { Announcement } from "../../../design/icons/announcement";
import { Close } from "../../../design/icons/close";
import { Messages } from "../../../design/icons/messages";
import { Truncate } from "../../../design/text/truncate";
import { t } from "../../../strings";
import { conversations } from "../../conversations/conversations";
import { askToDiscard } from "../../drafts/ask_to_discard";
import { draftOf } from "../../drafts/draft";
import { DRAFT_ANNOUNCEMENT_ID, isReplyDraftId } from "../../graphql/placeholder_ids";
import { draftRecipients } from "../../people/draft_recipients";
import { replyConversation } from "../conversation/private_reply";
import { ConversationAvatarStack } from "../recipients/conversation_avatar_stack";
import { ConversationRecipientsTitle } from "../recipients/recipients_title";
import { ConversationRow } from "./conversation_list_item";
import styles from "./conversation_list_item.module.css";
import { beginningOf, ListItemLines } from "./list_item_lines";
import { hasReplyEducation } from "./may_begin";

interface DraftConversationListItemProps {
  draftId: string;
  isSelected: boolean;
  goToConversation: (id: string) => void;
}

/** Something new that waits to be sent. */
export const DraftConversationListItem = observer(function DraftConversationListItem({
  draftId,
  isSelected,
  goToConversation,
}: DraftConversationListItemProps) {
  const isAnnouncement = draftId === DRAFT_ANNOUNCEMENT_ID;
  const remove = async () => {
    // An empty draft goes without a question. With anything in it, the person has to agree, and a
    // refusal leaves draft and route as they are.
    if (!draftOf(draftId).isEmpty && !(await askToDiscard())) return;
    // The other draft moves into its place.
    dropSecondPress();
    // Reset comes before the change of route, and happens whether or not the draft is open.
    draftRecipients.of(draftId).reset();
    // Only an open draft needs this: its route would point to something just removed. Replacing
    // the entry, rather than adding one, keeps Back from leading there again.
    if (isSelected) queryPreservingHistory.replace(`/${MESSAGING_BASE_ROUTE}`);
  };
  // Without a conversation to reply to, this is undefined, and the row takes the form of an
  // ordinary draft.
  const reply = isReplyDraftId(draftId) ? replyConversation(draftId) : undefined;
  const kind = isAnnouncement ? "announcement" : reply ? "reply" : "conversation";
  // The click on the row opens the draft, while the button inside is handed over separately as a
  // child. A reply without text says that something is attached, since its snippet would otherwise
  // be empty.
  return (
    <ConversationRow
      isSelected={isSelected}
      testId={`:draft-conversation-list-item-${kind}`}
      onClick={() => goToConversation(draftId)}
      className={styles.draft}
      content={
        reply ? (
          <ListItemLines
            isSelected={isSelected}
            picture={<ConversationAvatarStack conversation={reply} iconSize="small" />}
            title={<ConversationRecipientsTitle conversation={reply} isSelected={isSelected} />}
            snippet={beginningOf(draftOf(draftId).text) || t("messaging:itemAttached")}
          />
        ) : (
          <ListItemLines
            isSelected={isSelected}
            picture={isAnnouncement ? <Announcement size={40} /> : <Messages size={40} />}
            title={<Truncate display="block">{draftTitle(draftId)}</Truncate>}
            snippet={isAnnouncement ? announcementSnippet() : conversationSnippet()}
          />
        )
      }
    >
      <IconButton
        className={styles.remove}
        color="inherit"
        aria-label={t("messaging:draft.remove")}
        instrument="removeDraft"
        onClick={() => void remove()}
      >
        <Close size={16} />
      </IconButton>
    </ConversationRow>
  );
});

/**
 * Knows only two titles: every id but that of the announcement gets the one for a conversation.
 * The row of a reply doesn't ask for it, as it shows its recipients instead.
 */
export function draftTitle(draftId: string): string {
  return draftId === DRAFT_ANNOUNCEMENT_ID
    ? t("messaging:draft.conv.draftAnnouncement.title")
    : t("messaging:draft.conv.draft.title");
}

function conversationSnippet(): string {
  return t(
    hasReplyEducation() ? "messaging:draft.conv.draft.message" : "messaging:draft.conv.draft.messageLegacy",
  );
}

/**
 * Goes from the general to the particular: the older text without reply education, then the one
 * for somebody who can't begin conversations, and only then the two about families.
 */
function announcementSnippet(): string {
  if (!hasReplyEducation()) return t("messaging:draft.conv.draftAnnouncement.messageLegacy");
  const { person } = conversations;
  // A `person` not loaded yet counts as somebody who can't begin conversations. This check also
  // makes sure that `person` exists for the line after it.
  if (!person?.canInitiateConversations) {
    return t("messaging:draft.conv.draftAnnouncement.messageTeachersCannotInitiateConversations");
  }
  return person.canBeMessagedByFamiliesOfTaughtClasses
    ? t("messaging:draft.conv.draftAnnouncement.messageFamiliesCanInitiateConversations")
    : t("messaging:draft.conv.draftAnnouncement.messageFamiliesCannotInitiateConversations");
}
