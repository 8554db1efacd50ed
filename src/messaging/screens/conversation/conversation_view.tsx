/*
 * Puts together the screen of one open conversation and runs what has to happen while it is open.
 * Effects keyed on the id open and close the conversation, tag error reports and pick up a post;
 * others wait for the messages or for an edit to be lost. Until both the conversation and the
 * blocked people are loaded it renders a skeleton, or a failure with a retry; afterwards the
 * banners, messages, drawers and composer. What lies within gets navigation and message info
 * through ConversationContext. A hook at the end marks the conversation as read while the window
 * has focus.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useEffectEvent, useMemo } from "react";
import { LoadFailure } from "../../../console/elements/show";
import { useWindowFocus } from "../../../core/environment/use_window_focus";
import { flagStore } from "../../../core/flags/flag_store";
import { setErrorReportTag } from "../../../core/tracking/error_reporting";
import { blockedPeople, loadBlockedUsers } from "../../conversations/blocking";
import type { Conversation } from "../../conversations/conversation";
import { loadConversation, loadMoreConversation } from "../../conversations/conversation_loading";
import { openConversation } from "../../conversations/on_show";
import { conversations } from "../../conversations/conversations";
import { WELCOME_CONVERSATION_ID } from "../../conversations/welcome_message";

import { resetPreviousLastSeen, updateConvReadStatus } from "../../conversations/read_status";
import { updateWelcomeMessageReadStatus } from "../../conversations/welcome";
import { takeEditBack } from "../../conversations/sending";
import { draftOf } from "../../drafts/draft";
import { ReplyingToBanner } from "../attachment/linked_conversation";
import { takeMadePost } from "../attachment/post_editor";
import { ConversationBanners } from "../banners/conversation_banners";
import { ConversationInfoDrawer } from "../info/conversation_info_drawer";
import { roomForKeyboard } from "../frame/above_keyboard";
import { openMessageInfo } from "../frame/menu_route";
import { hasRoomForMore } from "../frame/room_for_more";
import { InfoButton } from "../info/info_button";
import { ConversationSkeleton } from "../list/skeletons";
import { collectConversationPersonIds, usePeopleOnShow } from "../list/use_people_on_show";
import { ScheduledMessagesBanner } from "../schedule/scheduled_messages_banner";
import { useLoadingTiming } from "../timings";
import { ComposerArea, LostTeachersNotice } from "./composer_area";
import { ComposerSkeleton } from "./composer_skeleton";
import { ConversationContext } from "./conversation_context";
import { ConversationHeader } from "./conversation_header";
import styles from "./conversation_view.module.css";
import { KeptWords } from "./kept_words";
import { MessageInfoDrawer } from "./message_info_drawer";
import { MessageList } from "./message_list";
import { takeFirstReply } from "./private_reply";
import { RefusalAlert } from "./refusal_alert";

interface ConversationViewProps {
  conversationId: string;
  /** On phones the bar above tells whom it is with. */
  hidesHeader: boolean;
  /**
   * The parent owns this state; the view only asks for a change through setInfoOpen.
   */
  isInfoOpen: boolean;
  setInfoOpen: (isOpen: boolean) => void;
  goToConversation: (id: string) => void;
}

/** An open conversation: its messages, and where one answers. */
export const ConversationView = observer(function ConversationView(props: ConversationViewProps) {
  const { conversationId: id, hidesHeader, isInfoOpen, setInfoOpen, goToConversation } = props;
  const conversation = conversations.of(id);
  const { isLoaded, requests } = conversation;
  // The welcome conversation isn't opened through openConversation, so it has nothing to close.
  // resetPreviousLastSeen runs for it too. When the id changes, React runs this cleanup with the
  // old id before the effect runs with the new one.
  useEffect(() => {
    const close = id === WELCOME_CONVERSATION_ID ? undefined : openConversation(id);
    return () => {
      close?.();
      resetPreviousLastSeen(id);
    };
  }, [id]);
  useEffect(() => {
    setErrorReportTag("kv.conversationId", id);
    // Without this, errors reported after leaving would still carry the id of this conversation.
    return () => setErrorReportTag("kv.conversationId", null);
  }, [id]);
  // void makes the effect return undefined, as React would take a returned value for a cleanup
  // function.
  useEffect(() => void takeMadePost(id), [id]);
  // Depends on the conversation as well, since going from one loaded conversation to another
  // leaves isLoaded true.
  useEffect(() => {
    if (isLoaded) takeFirstReply(conversation);
  }, [isLoaded, conversation]);
  const edited = conversation.findMessage(draftOf(id).editingMessageId ?? "");
  // A message that can't be found gives undefined here and doesn't count as lost; only one that is
  // found and marked as removed ends the edit.
  const isEditLost = edited?.isRemoved === true;
  useEffect(() => {
    if (isEditLost) takeEditBack(id);
  }, [isEditLost, id]);
  useReading(conversation);
  useLoadingTiming("conversationLoaded", !isLoaded, true, conversation.loadTiming);
  // Holds one entry per message, so somebody who wrote three messages is in it three times.
  const authors = conversation.messages.map(({ message }) => message.authorId);
  usePeopleOnShow([...authors, ...collectConversationPersonIds(conversation, 10)]);

  // Memoised, as a new object at each render would make every consumer of the context render
  // again. It stays the same for as long as the parent passes the same goToConversation.
  const context = useMemo(
    () => ({ isReadOnly: false, goToConversation, showMessageInfo: openMessageInfo }),
    [goToConversation],
  );
  // A failure to load the conversation goes first; that of the blocked people shows only if there
  // is no other.
  const error = requests.of("load").error ?? blockedPeople.loadRequest.error;
  // Repeats only what is missing: if the messages are there and the blocked people aren't, just
  // the latter are requested again.
  const tryAgain = () => {
    if (!isLoaded) void loadConversation(id);
    if (!blockedPeople.ids) void loadBlockedUsers();
  };
  // Stands below all the hooks, as returning before them would change their number between
  // renders. The messages wait for the blocked people too, because the bubbles ask while rendering
  // whether an author is blocked.
  if (!isLoaded || !blockedPeople.ids) {
    return error ? (
      <>
        <LoadFailure error={error} onTryAgain={tryAgain} />
        {/* Whoever was taken out meanwhile still finds what they had begun to write. */}
        {error.suggestedAction !== "retry" && <KeptWords draft={draftOf(id)} />}
      </>
    ) : (
      <ConversationSkeleton numMessages={6}>
        <ComposerSkeleton />
      </ConversationSkeleton>
    );
  }
  return (
    <ConversationContext value={context}>
      <div className={styles.view} style={roomForKeyboard()}>
        {!hidesHeader && hasRoomForMore() && (
          <div className={styles.header}>
            <ConversationHeader conversation={conversation} />
            {id !== WELCOME_CONVERSATION_ID && <InfoButton onClick={() => setInfoOpen(true)} />}
          </div>
        )}
        <ConversationBanners conversation={conversation} />
        <MessageList
          key={id}
          conversation={conversation}
          loadMoreRequest={requests.of("loadMore")}
          loadMoreMessages={() => loadMoreConversation(id)}
        >
          <LostTeachersNotice conversation={conversation} />
          {flagStore.isOn("announcement-reply-snippet-v2") && (
            <ReplyingToBanner conversation={conversation} />
          )}
        </MessageList>
        <RefusalAlert conversation={conversation} />
        <ConversationInfoDrawer
          conversation={conversation}
          isOpen={isInfoOpen}
          onClose={() => setInfoOpen(false)}
          goToConversation={goToConversation}
        />
        <MessageInfoDrawer
          conversation={conversation}
          canViewMessageHistory={conversation.permissions?.canViewMessageHistory}
        />
        <ScheduledMessagesBanner conversation={conversation} />
        <ComposerArea conversation={conversation} />
      </div>
    </ConversationContext>
  );
});

/** It counts as read while somebody looks at it. */
function useReading({ id, isLoaded, messages }: Conversation): void {
  const hasFocus = useWindowFocus();
  // Serves only as a trigger: when a message arrives at index 0, the id changes and the effect
  // below runs again, so what comes in under the reader's eyes is marked as well. It is undefined
  // while there are no messages.
  const newestId = messages[0]?.message.id;
  // An effect event sees the values of the latest render without being a dependency, and may only
  // be called from effects. Focus alone isn't enough: a hidden document is passed over.
  const read = useEffectEvent(() => {
    if (document.visibilityState !== "visible") return;
    if (id === WELCOME_CONVERSATION_ID) void updateWelcomeMessageReadStatus();
    else void updateConvReadStatus(id);
  });
  useEffect(() => {
    if (isLoaded && hasFocus) read();
  }, [id, isLoaded, hasFocus, newestId]);
}
