/*
 * Draws what stands below the recipients of a draft: messages or notices, and the composer.
 * `useMatch` looks for a conversation with exactly these recipients and loads it, and the
 * component derives from it what to show and where a message goes. With a match, a message joins
 * that conversation and the draft is left at once. A new conversation or a scheduled message must
 * yield an id first; only then does `leaveFor` reset the draft and move on.
 */
import { observer } from "mobx-react-lite";
import { useEffect } from "react";
import { LoadFailure } from "../../../console/elements/show";
import type { ApiError } from "../../../core/api/api_error";
import { Alert } from "../../../design/core/alert";
import { useIsWidescreen } from "../../../design/theme/use_is_widescreen";
import { t } from "../../../strings";
import { loadConversation, loadMoreConversation } from "../../conversations/conversation_loading";
import { conversations } from "../../conversations/conversations";
import { creationRequest } from "../../conversations/new_conversation";
import { scheduleMessage } from "../../conversations/scheduling";
import { sendMessage } from "../../conversations/sending";
import { draftOf } from "../../drafts/draft";
import { ConversationType } from "../../graphql/enums";
import type { Item } from "../../graphql/records";
import type { DraftRecipients } from "../../people/draft_recipients";
import { makePost } from "../attachment/post_editor";
import { ComposerOfficeHoursBanner } from "../banners/office_hours_banner";
import { BeginningOfConversationNotice } from "../conversation/beginning_notice";
import { ComposerFrame } from "../conversation/composer_area";
import { draftPlaceholder } from "../conversation/composer_placeholder";
import { MessageComposer } from "../conversation/message_composer";
import { MessageInfoDrawer } from "../conversation/message_info_drawer";
import { MessageList } from "../conversation/message_list";
import { isOnShow } from "../frame/menu_route";
import { hasRoomForMore } from "../frame/room_for_more";
import { ConversationSkeleton } from "../list/skeletons";
import { RequestError } from "../request_error";
import { ScheduledMessagesBanner } from "../schedule/scheduled_messages_banner";
import styles from "./draft_conversation.module.css";
import { timed, useLoadingTiming } from "../timings";
import { beginConversation } from "./begin_conversation";

interface DraftComposerProps {
  /**
   * Whom the message goes to. Its words are kept apart, in `draftOf(draftId)`.
   */
  draft: DraftRecipients;
  isUpdatingRecipients: boolean;
  goToConversation: (id: string) => void;
  /**
   * Called when a new conversation is refused for having too many recipients.
   */
  editRecipients: () => void;
  onFocusChange: (isFocused: boolean) => void;
}

/** Below the recipients. Where there is a conversation with exactly them, its messages show, and this one joins them. */
export const DraftComposer = observer(function DraftComposer(props: DraftComposerProps) {
  const { draft, isUpdatingRecipients, goToConversation, editRecipients, onFocusChange } = props;
  const { draftId, isClosedToGroup, hasRecipients } = draft;
  const isWidescreen = useIsWidescreen();
  const words = draftOf(draftId);
  useMatch(draft);

  // Without recipients, an id from an earlier lookup doesn't count.
  const matchId = hasRecipients ? draft.exactMatchingConversationId : undefined;
  const found = matchId === undefined ? undefined : conversations.of(matchId);
  // Without its only scheduled message it is gone. What is written now begins a new one.
  const match = found?.isRemoved ? undefined : found;
  // An error matters only as long as there is nothing to show: messages that are already loaded
  // stay.
  const matchError = match?.isLoaded ? undefined : match?.requests.of("load").error;
  // Two waits in a row count as one: for the id, then for the conversation that it names. A failed
  // load ends the wait, or the skeleton would hide the failure.
  const isLookingUp =
    draft.exactMatchingConversationRequestState.isLoading || (match && !match.isLoaded && !matchError);
  // Without recipients nothing is awaited, so the words can be written before anybody is chosen;
  // only sending is held back.
  const isLoading = hasRecipients && (isLookingUp || isUpdatingRecipients);
  // Without a match `isLoading` can be undefined, hence the comparison.
  useLoadingTiming("loadMatchingConversation", isLoading === true, match !== undefined);
  // An existing conversation brings its own permission. For a new one the signed-in person's list
  // has to contain the type that would begin. While neither is known this is undefined, and the
  // composer offers no scheduling.
  const canSchedule = match
    ? match.permissions?.canScheduleMessage
    : conversations.person?.canScheduleMessagesForType.includes(
        isClosedToGroup ? ConversationType.Announcement : ConversationType.Conversation,
      );
  // A function, so that people and classes are read when something is sent, not when the composer
  // is drawn.
  const recipients = () => ({
    isClosedToGroup,
    personRecipients: draft.personRecipients.map(({ id }) => id),
    classRecipients: draft.generateClassRoleKeyApiPayload(),
  });
  const leaveFor = (id: string) => {
    // The draft is reset even if they have moved on. Only the change of conversation depends on
    // what is on show.
    draft.reset();
    // Where the line was lost for a while, they may have gone on to another one.
    if (isOnShow(draftId)) goToConversation(id);
  };
  const send = async (content: string, item?: Item | null) => {
    if (match) {
      // Not awaited, so nobody has to wait in the draft for the service to answer.
      void timed("sendMessageToExistingConversation", sendMessage(match.id, content, undefined, item));
      leaveFor(match.id);
      return;
    }
    // Without an id the draft is neither reset nor left, so that it can be tried again.
    const id = await words.send(() => beginConversation({ ...recipients(), content, item }));
    if (id) leaveFor(id);
  };
  const schedule = async (content: string, item: Item | null | undefined, scheduledTime: string) => {
    // A match is named by its id alone; otherwise the recipients go along, as they do for a new
    // conversation.
    const target = match ? { conversationId: match.id } : recipients();
    const id = await scheduleMessage(target, content, scheduledTime, item);
    if (id) leaveFor(id);
    return id;
  };
  const edit = ({ errorCode }: ApiError) => {
    // Only this error leads back to the recipients. For others there is nothing to do here.
    if (errorCode === "TooManyRecipients") editRecipients();
  };
  // Messages show once the match is loaded and nothing else is awaited. Otherwise the skeleton
  // comes first, then a failure with another try, then the notices, as far as there is room. The
  // composer stands outside this choice and stays mounted while matches come and go. Its send
  // button is off while a conversation is being created, or a second press could begin another.
  return (
    <>
      {match?.isLoaded && !isLoading ? (
        <>
          <MessageList
            conversation={match}
            loadMoreRequest={match.requests.of("loadMore")}
            loadMoreMessages={() => loadMoreConversation(match.id)}
            onDrag={isWidescreen ? undefined : closeKeyboard}
          />
          <ScheduledMessagesBanner conversation={match} />
          <MessageInfoDrawer
            conversation={match}
            canViewMessageHistory={match.permissions?.canViewMessageHistory}
          />
        </>
      ) : (
        <div className={styles.body}>
          {isLoading ? (
            <ConversationSkeleton numMessages={6} />
          ) : matchError ? (
            <LoadFailure error={matchError} onTryAgain={() => loadConversation(match!.id)} />
          ) : (
            <>
              {!isWidescreen && hasRoomForMore() && (
                <Alert severity="info" className={styles.names}>
                  {isClosedToGroup
                    ? t("messaging:onlyOwnersCanSeeRecipientNamesMobileBanner")
                    : t("messaging:recipientsCanSeeEachOtherMobileBanner")}
                </Alert>
              )}
              {hasRecipients && hasRoomForMore() && (
                <div className={styles.beginning}>
                  <BeginningOfConversationNotice draftId={draftId} />
                </div>
              )}
            </>
          )}
        </div>
      )}
      <ComposerFrame>
        <ComposerOfficeHoursBanner draftId={draftId} />
        <MessageComposer
          draft={words}
          isUnlimited
          placeholder={draftPlaceholder(draft, isWidescreen)}
          isSendButtonDisabled={!hasRecipients || creationRequest.isLoading}
          disabled={isLoading}
          messageDetails={{ ...draft.trackingProperties, isStartingNewConversation: !match }}
          onFocusChange={onFocusChange}
          onAttach={() => makePost(draftId)}
          onSend={(text, item) => void send(text, item)}
          onSchedule={canSchedule ? schedule : undefined}
        />
      </ComposerFrame>
      <RequestError request={creationRequest} edit={edit} />
    </>
  );
});

/** Who drags the messages wants to see more of them. */
function closeKeyboard(): void {
  // Without focus on a field, a phone puts its keyboard away. The active element can be null or no
  // HTML element, hence the check.
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
}

/** Looks for a conversation with exactly these recipients, whenever they change. */
function useMatch(draft: DraftRecipients): void {
  // Read while drawing, so that the observing component around this hook is drawn again when they
  // change. The effects then compare them by reference.
  const { personRecipients, classRoleKeyRecipients, exactMatchingConversationId: id } = draft;
  useEffect(() => {
    void draft.loadExactMatchingConversation();
  }, [draft, personRecipients, classRoleKeyRecipients]);
  useEffect(() => {
    // A conversation that is already loaded is shown as it is and not asked for again.
    if (id && !conversations.of(id).isLoaded) void loadConversation(id);
  }, [id]);
}
