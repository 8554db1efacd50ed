/*
 * Draws the messaging screen: the list of conversations, and the open one beside it or in its
 * place. The address says which one is open, the filter and the rows come from the shared
 * `conversations`, and the search belongs to the screen. Once mounted it asks for the blocked
 * people and the list; `chooseConversation` may then name an id, which replaces the address.
 * Opening one by hand goes through `goToConversation`, which adds a history entry instead.
 */
import { observer } from "mobx-react-lite";
import { useCallback, useEffect, useState } from "react";
import { NativeBridge } from "../../core/host/native_bridge";
import { queryPreservingHistory } from "../../core/routing/history";
import { useRouteMatch } from "../../core/routing/router";
import { MESSAGING_BASE_ROUTE } from "../../core/routing/routing_utils";
import { withScreenTracking } from "../../core/tracking/tracking_context";
import { stopProfiler, useProfiler } from "../../core/tracking/render_profiler";
import { useIsWidescreen } from "../../design/theme/use_is_widescreen";
import { t } from "../../strings";
import { loadBlockedUsers } from "../conversations/blocking";
import { ALL_MESSAGES, ConversationFilter } from "../conversations/conversation_filter";
import { conversations } from "../conversations/conversations";
import { findLostConversations } from "../conversations/lost_conversations";
import { WELCOME_CONVERSATION_ID } from "../conversations/welcome_message";
import { isDraftId, isPlaceholderConversationId, isReplyDraftId } from "../graphql/placeholder_ids";
import { loadConversations } from "../conversations/on_show";
import { SharedDeviceBanner } from "./banners/shared_device_banner";
import { comesFromEditor } from "./attachment/post_editor";
import { ComposerSkeleton } from "./conversation/composer_skeleton";
import { ConversationHeader } from "./conversation/conversation_header";
import { ConversationView } from "./conversation/conversation_view";
import styles from "./conversations_screen.module.css";
import { DraftConversation } from "./draft/draft_conversation";
import { replyConversation } from "./conversation/private_reply";
import { ReplyDraft } from "./draft/reply_draft";
import { isOnShow } from "./frame/menu_route";
import { MessagingNavBar } from "./frame/messaging_nav_bar";
import { ConversationsSplitLayout } from "./frame/split_layout";
import { InfoButton } from "./info/info_button";
import { ConversationsPanel } from "./list/conversations_panel";
import { draftTitle } from "./list/draft_conversation_list_item";
import { ConversationListEmptyState } from "./list/empty_state";
import { ListSearch } from "./list/list_search";
import { hasReplyEducation } from "./list/may_begin";
import { ConversationSkeleton } from "./list/skeletons";
import { EndedSignIn } from "./ended_sign_in";
import { RemovedConversationToast } from "./removed_conversation_toast";
import { chooseConversation } from "./route_choice";
import { UnsentMessages } from "./schedule/unsent_messages";
import { useListTiming } from "./timings";
import { useArchivedAlert } from "./use_archived_alert";
import { useUnreadTitle, useWelcome } from "./use_welcome";

/** Where the list alone is, or with one of its conversations. */
function pathOf(id: string | undefined): string {
  return `/${MESSAGING_BASE_ROUTE}/${id ?? ""}`;
}

/** Back doesn't lead to a draft that has been sent. */
const leaveDraft = (id: string): void => queryPreservingHistory.replace(pathOf(id));

/** Somebody's own conversations, one of them open. Which one stands in the address alone. */
export const ConversationsScreen = withScreenTracking("conversations")(function ConversationsScreen() {
  const { conversationId } = useRouteMatch().params;
  // Only the id is passed on. `observer` also memoizes, so a new address with the same id stops
  // here.
  return <Conversations conversationId={conversationId} />;
});

/** Menus and dialogs that only add to the address draw it no second time. */
const Conversations = observer(function Conversations({ conversationId }: { conversationId?: string }) {
  const isWidescreen = useIsWidescreen();
  // Another conversation opens without it.
  const [infoOpenFor, setInfoOpenFor] = useState<string>();
  // Keeps the id instead of a plain yes or no: info opened for one conversation doesn't count for
  // the next, not even in the render before the effect below has run.
  const setInfoOpen = (isOpen: boolean) => setInfoOpenFor(isOpen ? conversationId : undefined);
  // Forgets it as well, so that whoever comes back to the earlier conversation finds its info
  // closed.
  useEffect(() => setInfoOpenFor(undefined), [conversationId]);
  // Made once for as long as the screen is mounted. `goToConversation` depends on it, and a new
  // search in each render would make a new callback too.
  const [search] = useState(() => new ListSearch());
  const { filter, list, rows, listRequest } = conversations;
  const hasFilter = filter.filter !== ConversationFilter.AllMessages;
  useListTiming(rows === undefined, "conversationList");
  useProfiler("ConversationsScreen");
  // As a boolean it changes when the rows arrive, not whenever the list does, so the effect
  // doesn't run for every new row.
  const hasRows = rows !== undefined;
  useEffect(() => {
    if (hasRows) stopProfiler();
  }, [hasRows]);
  useArchivedAlert();
  useUnreadTitle();
  const isWelcomeDue = useWelcome();

  useEffect(() => {
    void loadBlockedUsers();
    // Whoever comes back from the post editor keeps their filter; everybody else starts with all
    // messages. This is settled before the list is asked for.
    if (!comesFromEditor()) conversations.setConversationFilter(ALL_MESSAGES);
    // Lost conversations are looked for only after the list has loaded.
    void loadConversations().then(findLostConversations);
    NativeBridge.notifyFinishedLoadingScreen();
  }, []);

  // `listedIds` stays undefined until there are rows and no welcome is due, which differs from an
  // empty list. A filter that has no rows yet counts as a search still going on.
  const chosenId = chooseConversation({
    openId: conversationId,
    listedIds: rows && !isWelcomeDue ? list.map(({ id }) => id) : undefined,
    isWidescreen,
    hasFilter,
    isSearching: search.isPending || (hasFilter && !rows),
    hasReplyEducation: hasReplyEducation(),
  });
  useEffect(() => {
    // Replaces the address: with a push, Back would lead to the one that has just caused this
    // choice, and the choice would be made again. Undefined leaves the address as it is.
    if (chosenId !== undefined) queryPreservingHistory.replace(pathOf(chosenId));
  }, [chosenId]);

  // Always the same one, or every message would be drawn anew whenever the list changes.
  const goToConversation = useCallback(
    (id: string) => {
      // What is already on show gets no second history entry.
      if (isOnShow(id)) return;
      // Read when somebody chooses, not while drawing: the callback is made once and would
      // otherwise go on with the filter of the first render.
      const hasAll = conversations.filter.filter === ConversationFilter.AllMessages && !search.isPending;
      // What is new stands in no other list.
      if (isPlaceholderConversationId(id) && !hasAll) search.choose(ALL_MESSAGES);
      queryPreservingHistory.push(pathOf(id));
    },
    [search],
  );
  // Says only that an id stands in the address, be it a draft or a conversation still on its way.
  // Whatever needs its content has to look at `isLoaded` too.
  const open = conversationId === undefined ? undefined : conversations.of(conversationId);
  // A first answer in private has no conversation yet, but somebody whom it goes to.
  const shown = open?.isLoaded ? open : isReplyDraftId(open?.id) ? replyConversation(open!.id) : undefined;
  // The id picks what stands in the conversation's place: a reply draft is tested first, then a
  // draft, and any other id gets the view. Both drafts have the id as their key, so another draft
  // starts with fresh state, while the view stays mounted from one conversation to the next.
  // Without an id, the empty state needs rows and no filter; the skeleton shows while rows are
  // missing and the request hasn't failed.
  return (
    <main aria-label={t("messaging:messages")} className={styles.screen}>
      <EndedSignIn />
      {!isWidescreen && open && (
        <MessagingNavBar
          onBack={() => queryPreservingHistory.push(pathOf(undefined))}
          conversation={shown && <ConversationHeader conversation={shown} />}
          title={isDraftId(open.id) ? draftTitle(open.id) : undefined}
        >
          {open.isLoaded && open.id !== WELCOME_CONVERSATION_ID && (
            <InfoButton onClick={() => setInfoOpen(true)} />
          )}
        </MessagingNavBar>
      )}
      <SharedDeviceBanner />
      <ConversationsSplitLayout
        isConversationSelected={open !== undefined}
        conversationsList={
          <ConversationsPanel
            search={search}
            selectedConversationId={conversationId}
            goToConversation={goToConversation}
          />
        }
        conversation={
          isReplyDraftId(conversationId) ? (
            <ReplyDraft
              key={conversationId}
              draftId={conversationId!}
              goToConversation={leaveDraft}
              hidesHeader={!isWidescreen}
            />
          ) : isDraftId(conversationId) ? (
            <DraftConversation key={conversationId} draftId={conversationId!} goToConversation={leaveDraft} />
          ) : conversationId ? (
            <ConversationView
              conversationId={conversationId}
              hidesHeader={!isWidescreen}
              isInfoOpen={infoOpenFor === conversationId}
              setInfoOpen={setInfoOpen}
              goToConversation={goToConversation}
            />
          ) : rows ? (
            !hasFilter && <ConversationListEmptyState goToConversation={goToConversation} />
          ) : (
            // Beside a list that has failed nothing is on its way.
            !listRequest.error && (
              <ConversationSkeleton numMessages={6}>
                <ComposerSkeleton />
              </ConversationSkeleton>
            )
          )
        }
      />
      <RemovedConversationToast selectedConversationId={conversationId} goToConversation={goToConversation} />
      <UnsentMessages goToConversation={goToConversation} />
    </main>
  );
});
