/*
 * Decides what stands below the messages of a conversation: the composer, a notice, a button for a
 * private answer, a skeleton, or nothing. ComposerArea goes through the states in order and the
 * first match wins, so an archived conversation is reported as closed before replies are looked
 * at. Where writing isn't possible, helpers look for the reason among the remaining readers and
 * may offer a way to other teachers. The draft belongs to the conversation's id and is shared by
 * the composer and the KeptWords shown in its place.
 */
import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { accountStore } from "../../../core/account/account_store";
import { isNonStaffUser } from "../../../core/account/roles";
import { flagStore } from "../../../core/flags/flag_store";
import { Button } from "../../../design/core/button";
import { Lock } from "../../../design/icons/lock";
import { useIsWidescreen } from "../../../design/theme/use_is_widescreen";
import { t } from "../../../strings";
import type { Conversation } from "../../conversations/conversation";
import {
  getLastMessage,
  isAnnouncementRecipient,
  trackingPropertiesOf,
} from "../../conversations/conversation_utils";
import { scheduleMessage } from "../../conversations/scheduling";
import { sendMessage } from "../../conversations/sending";
import { draftOf } from "../../drafts/draft";
import { ReplyingToBanner } from "../attachment/linked_conversation";
import { makePost } from "../attachment/post_editor";
import { ComposerOfficeHoursBanner } from "../banners/office_hours_banner";
import { DRAFT_CONVERSATION_ID } from "../../graphql/placeholder_ids";
import { mayWriteTo } from "../../people/people_cache";
import { nameOf } from "../list/conversation_subtitle";
import { canStartNewConversation } from "../list/may_begin";
import { otherReaders, personRecipients } from "../recipients/recipients";
import { timed } from "../timings";
import styles from "./composer_area.module.css";
import { composerPlaceholder } from "./composer_placeholder";
import { ComposerSkeleton } from "./composer_skeleton";
import { useConversationContext } from "./conversation_context";
import { findEdited } from "./edit_message";
import { KeptWords } from "./kept_words";
import { MessageComposer } from "./message_composer";
import { beginPrivateReply, canReplyPrivately } from "./private_reply";

/** Below the messages: where one writes, or why one can't. */
export const ComposerArea = observer(function ComposerArea({ conversation }: { conversation: Conversation }) {
  const { id, isArchived, isClosedToGroup, permissions, requests } = conversation;
  const isWidescreen = useIsWidescreen();
  const draft = draftOf(id);
  // Takes the composer's place but still passes the draft to KeptWords, so that what was typed
  // before isn't simply dropped from the screen.
  const notice = (text: string, testId?: string) => (
    <>
      <KeptWords draft={draft} />
      <p className={styles.notice} data-testid={testId}>
        {text}
      </p>
    </>
  );
  if (isArchived) {
    return notice(
      isClosedToGroup ? t("messaging:announcementHasBeenClosed") : t("messaging:conversationHasBeenClosed"),
    );
  }
  // Stands before the checks on recipients and on canReply, so that neither a button nor a notice
  // about disabled replies shows while the request to change replies is under way.
  if (requests.of("updateReplies").isLoading) return <ComposerSkeleton />;
  // A recipient gets no composer, whatever canReply says. The button is subject to a flag, and it
  // may still render nothing by its own checks.
  if (isAnnouncementRecipient(conversation, accountStore.authUser?.person_id ?? "")) {
    const isOffered = flagStore.isOn("messaging-gc-reply-button-in-announcements");
    return (
      <>
        <KeptWords draft={draft} />
        {isOffered && <RespondToClosedConversationButton conversation={conversation} />}
      </>
    );
  }
  // With a known reason the notice states it and the button to other teachers may follow. Without
  // one the general text about disabled replies stands alone.
  if (!permissions?.canReply) {
    const reason = whyNobodyAnswers(conversation);
    return (
      <>
        {notice(reason ?? t("messaging:repliesAreDisabled"), ":disabled-replies-container")}
        {reason && <OtherTeachersButton />}
      </>
    );
  }

  // While a message of this conversation is being edited, the composer for new ones makes way.
  if (findEdited(conversation)) return null;
  // If teachers are lost, the office hours banner is left out, because no teacher is there to wait
  // for. Scheduling is passed on only with the permission for it; otherwise onSchedule is
  // undefined.
  return (
    <ComposerFrame>
      {!flagStore.isOn("announcement-reply-snippet-v2") && <ReplyingToBanner conversation={conversation} />}
      {!hasLostTeachers(conversation) && <ComposerOfficeHoursBanner conversation={conversation} />}
      <MessageComposer
        draft={draft}
        onAttach={() => makePost(id)}
        placeholder={composerPlaceholder(conversation, isWidescreen)}
        // On phones it would open the keyboard, which only who begins an answer wants.
        autoFocus={isWidescreen || draft.replyTo !== undefined}
        messageDetails={trackingPropertiesOf(conversation)}
        onSend={(text, item) =>
          void timed("sendMessageToExistingConversation", sendMessage(id, text, undefined, item))
        }
        onSchedule={
          permissions.canScheduleMessage
            ? (text, item, time) => scheduleMessage({ conversationId: id }, text, time, item)
            : undefined
        }
      />
    </ComposerFrame>
  );
});

export function ComposerFrame({ children }: { children: ReactNode }) {
  return <div className={styles.area}>{children}</div>;
}

/** Nobody else is there any more, or only somebody with whom the reader has no class in common now. */
function whyNobodyAnswers(conversation: Conversation): string | undefined {
  // Without the list of people no reason can be told, and undefined leads to the general text.
  if (!conversation.peopleConnection) return undefined;
  const readers = otherReaders(conversation);
  // With several readers left, the one reason known here is that no teacher is among them.
  if (readers.length > 1) {
    return hasLostTeachers(conversation) ? t("messaging:reachesNoTeacher") : undefined;
  }
  const [reader] = readers;
  // A group, or a person one may still write to, doesn't explain why replies are off, so no reason
  // is given.
  if (reader?.recipientType === "group" || (reader && mayWriteTo(reader))) return undefined;
  // Somebody whose class is archived keeps what was said.
  const named = personRecipients(conversation, { withoutSelf: true });
  // If no reader is left, a sole named recipient stands in. With two or more names it would be
  // unclear whom to mention, so none is taken.
  const other = reader ?? (named.length === 1 ? named[0] : undefined);
  if (other) return t("messaging:noLongerWrites", { userName: other.displayName });
  // Nobody could be named here. A count of 3 says that others exist, so no reason is claimed; a
  // count of 1, or none at all, means that nobody else reads.
  return (conversation.membersCount ?? 0) > 1 ? undefined : t("messaging:nobodyElseReads");
}

/** Only families and students are left to answer each other. Former teachers may read on, and know. */
function hasLostTeachers({ reachesStaff }: Conversation): boolean {
  // Compares with false on purpose: undefined means not known, and mustn't be reported as a loss.
  return reachesStaff === false && isLearnerOrFamily();
}

function isLearnerOrFamily(): boolean {
  // With no account loaded this is false, so neither the notice about lost teachers nor the button
  // is shown too early.
  const { authUser } = accountStore;
  return authUser !== undefined && isNonStaffUser(authUser);
}

/** Below the newest message, with which it scrolls: above a phone's keyboard the field needs all the room. */
export const LostTeachersNotice = observer(function LostTeachersNotice({
  conversation,
}: {
  conversation: Conversation;
}) {
  // Needs canReply, since otherwise ComposerArea explains the situation itself and the same
  // sentence could appear twice.
  if (!conversation.permissions?.canReply || !hasLostTeachers(conversation)) return null;
  return (
    <div className={styles.lostTeachers}>
      <p>{t("messaging:reachesNoTeacher")}</p>
      <OtherTeachersButton />
    </div>
  );
});

/** Leads families and students to those who teach them now. */
const OtherTeachersButton = observer(function OtherTeachersButton() {
  const { goToConversation } = useConversationContext();
  // Staff never see this button, nor does anybody who may not start a conversation, for whom the
  // draft it opens would be of no use.
  if (!isLearnerOrFamily() || !canStartNewConversation()) return null;
  return (
    <div className={styles.private}>
      <Button variant="contained" onClick={() => goToConversation(DRAFT_CONVERSATION_ID)}>
        {t("messaging:writeToOtherTeachers")}
      </Button>
    </div>
  );
});

/** For those who got an announcement. */
const RespondToClosedConversationButton = observer(function RespondToClosedConversationButton({
  conversation,
}: {
  conversation: Conversation;
}) {
  const { goToConversation } = useConversationContext();
  // The newest message settles whom the answer goes to: its author is checked, named on the button
  // and passed to beginPrivateReply together with the message. An empty conversation has no such
  // author, hence no button.
  const message = getLastMessage(conversation);
  if (!message || !canReplyPrivately(conversation, message.authorId)) return null;
  return (
    <div className={styles.private}>
      <Button
        variant="contained"
        startIcon={<Lock size={20} />}
        instrument="clickRespondToClosedConversation"
        testId=":respond-to-closed-conversation-btn"
        onClick={() => goToConversation(beginPrivateReply(conversation, message.authorId, message))}
      >
        {t("messaging:privatelyReplyTo", { userName: nameOf(conversation, message.authorId) ?? "" })}
      </Button>
    </div>
  );
});
