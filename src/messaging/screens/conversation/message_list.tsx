/*
 * Draws the scrolling column of a conversation: a row that loads older messages or the notice at
 * the beginning, then the loaded messages, then those still being sent. The conversation holds its
 * messages newest first, and they are turned round for display, while scroll position 0 is the
 * newest end. All bubbles share one menu, opened through a ref. New messages from others are read
 * out by a separate live region, since the log itself is silent.
 */
import { observer } from "mobx-react-lite";
import { Fragment, useCallback, useEffect, useRef, useState, type ReactNode } from "react";
import { TryAgain } from "../../../console/elements/try_again";
import { accountStore } from "../../../core/account/account_store";
import type { RequestState } from "../../../core/store/request_state";
import { CircularProgress } from "../../../design/core/circular_progress";
import { t } from "../../../strings";
import type { Conversation } from "../../conversations/conversation";
import { draftOf } from "../../drafts/draft";
import { useAboveKeyboard } from "../frame/above_keyboard";
import { MessageSnippet } from "../list/conversation_list_item_content";
import { BeginningOfConversationNotice } from "./beginning_notice";
import { useConversationContext } from "./conversation_context";
import { MessageBubble } from "./message_bubble";
import bubbleStyles from "./message_bubble.module.css";
import { MessageMenu, type OpenMessageMenu } from "./message_menu";
import styles from "./message_list.module.css";

interface MessageListProps {
  conversation: Conversation;
  /** Of older messages. */
  loadMoreRequest: RequestState;
  /**
   * Needs a stable identity. It is an effect dependency in OlderMessages, and a new intersection
   * observer reports at once, so a fresh function on each render could call it again and again.
   */
  loadMoreMessages: () => unknown;
  /**
   * Reaches only the loaded messages, not the pending ones.
   */
  fromPersonId?: string;
  /** A finger moves over them. */
  onDrag?: () => void;
  /** Below the newest message. */
  children?: ReactNode;
}

/** From the oldest that is loaded to those on their way. */
export const MessageList = observer(function MessageList(props: MessageListProps) {
  const { conversation, loadMoreRequest, loadMoreMessages, fromPersonId, onDrag, children } = props;
  const { messages, messagesConnection, pendingMessages, updatingMessages, previousLastSeenMessageId } =
    conversation;
  const { isReadOnly } = useConversationContext();
  const scroller = useRef<HTMLDivElement>(null);
  // toReversed makes a copy. Reversing in place would change the conversation's own array, whose
  // first entry NewestMessage takes as the latest.
  const oldestFirst = messages.toReversed();

  // Whoever sends sees what they have sent.
  const ownCount = pendingMessages.length;
  // Starts at the present count, so messages already pending when the list mounts cause no jump.
  const lastCount = useRef(ownCount);
  useEffect(() => {
    // Only a rise scrolls: from 1 to 2 pending goes to the newest end, while from 2 to 1 leaves
    // the reader in place.
    if (ownCount > lastCount.current) scroller.current!.scrollTop = 0;
    // Falls have to be recorded too. With 2, then 1, then 2 pending, the second rise would
    // otherwise be compared with 2 and missed.
    lastCount.current = ownCount;
  }, [ownCount]);

  // Who writes sees what is being answered. A message that is being changed may stand further up.
  useAboveKeyboard(draftOf(conversation.id).editingMessageId === undefined, () =>
    scroller.current?.scrollTo({ top: 0, behavior: "smooth" }),
  );

  const menu = useRef<OpenMessageMenu>(null);
  // Keeps one identity for all renders, so bubbles don't see a changed prop. The ref is read at
  // the time of the call because it is filled only after mounting.
  const openMenu = useCallback<OpenMessageMenu>((...chosen) => menu.current?.(...chosen), []);
  // OlderMessages is keyed by the number of messages: a page that arrives remounts it, and its new
  // observer reports afresh. Without that, a row still in reach after a short page would cause no
  // further event, and loading would stop.
  return (
    <div ref={scroller} className={styles.scroller} tabIndex={-1} onTouchMove={onDrag}>
      <MessageMenu ref={menu} conversation={conversation} />
      <NewestMessage conversation={conversation} />
      {/* Older messages join it, too, and every change of a status: what has just come is told apart. */}
      <div className={styles.messages} role="log" aria-live="off" aria-label={t("messaging:messages")}>
        {messagesConnection?.pageInfo?.hasNextPage ? (
          <OlderMessages key={messages.length} request={loadMoreRequest} load={loadMoreMessages} />
        ) : (
          !isReadOnly && (
            <div className={styles.beginning}>
              <BeginningOfConversationNotice conversation={conversation} />
            </div>
          )
        )}
        {oldestFirst.map(({ message }, index) => (
          <Fragment key={message.id}>
            {!isReadOnly && isFirstNew(oldestFirst[index - 1]?.message.id, previousLastSeenMessageId) && (
              <div className={bubbleStyles.new}>{t("common:new")}</div>
            )}
            <MessageBubble
              conversation={conversation}
              message={message}
              requestState={updatingMessages.get(message.id)?.requestState}
              fromPersonId={fromPersonId}
              openMenu={openMenu}
            />
          </Fragment>
        ))}
        {pendingMessages.map(({ message, requestState }) => (
          <MessageBubble
            key={message.id}
            conversation={conversation}
            message={message}
            requestState={requestState}
            openMenu={openMenu}
          />
        ))}
        {children}
      </div>
    </div>
  );
});

/** Read out to those who don't see it come. */
const NewestMessage = observer(function NewestMessage({ conversation }: { conversation: Conversation }) {
  const { messages } = conversation;
  const ownId = accountStore.authUser?.person_id;
  // useState keeps the value of the first render, so this stays the newest id from when the list
  // was mounted.
  const [lastIdAtFirst] = useState(messages[0]?.message.id ?? "");
  // Newest first, so the first match is the latest message by somebody else.
  const newest = messages.find(({ message }) => message.authorId !== ownId)?.message;
  // Ids are compared as strings, which relies on later messages having greater ids. An older page
  // may bring the first message by somebody else, but its smaller id keeps it silent. The empty
  // div stays mounted because screen readers announce changes within a live region that already
  // exists.
  return (
    <div className={styles.spoken} aria-live="polite">
      {newest && newest.id > lastIdAtFirst && <MessageSnippet conversation={conversation} message={newest} />}
    </div>
  );
});

function isFirstNew(idBefore: string | undefined, lastSeenId: string | null | undefined): boolean {
  // The first row has no id before it. Without the check for a last seen id, undefined would equal
  // undefined and put the divider above the first message. With messages a, b, c and b last seen,
  // it stands above c.
  return Boolean(lastSeenId) && idBefore === lastSeenId;
}

/** Brings them as soon as one sees it. */
function OlderMessages({ request, load }: { request: RequestState; load: () => unknown }) {
  const row = useRef<HTMLDivElement>(null);
  const hasFailed = request.error !== undefined;
  useEffect(() => {
    // After a failure nothing watches the row, so it doesn't ask again by itself; the button does.
    // Once the error is gone, the effect runs again and watching resumes.
    if (hasFailed) return undefined;
    // The margin reaches 600px above the scroller's visible part, so loading starts before the
    // spinner comes into view.
    const observer = new IntersectionObserver(([entry]) => entry?.isIntersecting && void load(), {
      root: row.current!.closest(`.${styles.scroller}`),
      rootMargin: "600px 0px 0px",
    });
    observer.observe(row.current!);
    // Without this an observer from before a change of load would go on calling the old function.
    return () => observer.disconnect();
  }, [hasFailed, load]);
  return (
    <div ref={row} className={styles.beginning}>
      {hasFailed ? <TryAgain onClick={load} /> : <CircularProgress size={20} />}
    </div>
  );
}
