/*
 * Renders the introductory text at the top of a conversation. One function picks a translation key
 * from the conversation, the account and the reply settings, and the component then fills that
 * text with the member count and links. Its checks run from the special to the general, so their
 * order matters: new drafts, received announcements, conversations that aren't counted groups,
 * sent announcements, and last the group chats.
 */
import { observer } from "mobx-react-lite";
import { accountStore } from "../../../core/account/account_store";
import { isNonStaffUser } from "../../../core/account/roles";
import { buildSettings } from "../../../core/build_settings";
import { Link } from "../../../design/core/link";
import { Trans } from "../../../strings";
import { isAnnouncementRecipient, isGroupConversation } from "../../conversations/conversation_utils";
import { conversations } from "../../conversations/conversations";
import { ClassRecipientRole } from "../../graphql/enums";
import { DRAFT_ANNOUNCEMENT_ID } from "../../graphql/placeholder_ids";
import type { ConversationRecord } from "../../graphql/records";
import { hasReplyEducation } from "../list/may_begin";
import { tellOnlyReplies } from "../only_some_messages";
import { takesPrivateReplies } from "./private_reply";

interface BeginningOfConversationNoticeProps {
  /** Absent for what is new. */
  conversation?: ConversationRecord;
  draftId?: string;
}

/** Above the first message: who will read it, and how one writes here. */
export const BeginningOfConversationNotice = observer(function BeginningOfConversationNotice(
  props: BeginningOfConversationNoticeProps,
) {
  const { conversation } = props;
  const i18nKey = `messaging:${noticeKey(props)}` as const;
  // The reader is left out: 5 members give 4, and with no conversation or no count the result is
  // 0.
  const membersCount = (conversation?.membersCount ?? 1) - 1;
  // This text has its own placeholder 0, a link that calls tellOnlyReplies. In the array used for
  // the others, 0 is a line break and 1 the code of conduct, so the two lists can't be swapped.
  if (i18nKey === "messaging:beginningOfAnnouncementRecipientCannotPrivatelyReplyLearnMore") {
    return (
      <Trans i18nKey={i18nKey} components={[<Link key="more" onClick={() => void tellOnlyReplies()} />]} />
    );
  }
  const codeOfConduct = <Link key="code" href={buildSettings.messagingCodeOfConductUrl} target="_blank" />;
  return (
    <Trans
      i18nKey={i18nKey}
      values={{ membersCount, count: membersCount }}
      components={[<br key="line" />, codeOfConduct]}
    />
  );
});

function noticeKey({ conversation, draftId }: BeginningOfConversationNoticeProps) {
  if (!conversation) {
    return draftId === DRAFT_ANNOUNCEMENT_ID
      ? "beginningOfAnnouncementSenderWithLink"
      : "beginningOfConversationMessageWithLink";
  }
  const { authUser } = accountStore;
  const isExplained = hasReplyEducation();
  // Comes before the check of isClosedToGroup, so that a recipient isn't given the texts meant for
  // the sender.
  if (isAnnouncementRecipient(conversation, authUser?.person_id ?? "")) {
    if (takesPrivateReplies(conversation)) return "beginningOfAnnouncementRecipientCanPrivatelyReply";
    return isExplained
      ? "beginningOfAnnouncementRecipientCannotPrivatelyReplyLearnMore"
      : "beginningOfAnnouncementRecipientCannotPrivatelyReply";
  }
  // The group texts speak of a number of members. A count that is missing or 0 therefore falls
  // back to the general text.
  if (!isGroupConversation(conversation) || !conversation.membersCount)
    return "beginningOfConversationMessageWithLink";
  if (conversation.isClosedToGroup) {
    // Promising that only the sender sees replies takes all three: the explanation is on, no role
    // but Family is addressed, and families may answer.
    return isExplained && goesToFamiliesOnly(conversation) && familiesMayAnswer()
      ? "beginningOfAnnouncementOnlyYouWillSeeReplies"
      : "beginningOfAnnouncementSenderWithCountAndLink";
  }
  // Only an explicit false rules out staff; while reachesStaff is undefined, the text that
  // mentions a teacher is used.
  if (authUser && isNonStaffUser(authUser) && conversation.reachesStaff !== false)
    return "beginningOfGroupChatWithTeacher";
  return isExplained ? "beginningOfGroupChatRecipientsCanSeeReplies" : "beginningOfGroupChat";
}

function goesToFamiliesOnly({ classesConnection }: ConversationRecord): boolean {
  // Two classes with Family each collapse into one entry and pass. Family beside another role
  // gives a size of 2 and fails, as does an edge without roles, which adds undefined. Without
  // classes the set is empty and fails too.
  const roles = new Set(classesConnection?.edges.flatMap((edge) => edge.roles));
  return roles.size === 1 && roles.has(ClassRecipientRole.Family);
}

function familiesMayAnswer(): boolean {
  // While there is no person the answer is false, and the notice keeps to the text with the count.
  const { person } = conversations;
  return Boolean(person?.canInitiateConversations && person.canBeMessagedByFamiliesOfTaughtClasses);
}
