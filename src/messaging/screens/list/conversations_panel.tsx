/*
 * Puts together the side of messaging where conversations are listed, searched, filtered and
 * begun. The shared `conversations` store holds the filter, the rows and the state of their
 * request, while `search` holds the typed text and changes the filter. From these the panel
 * chooses between the list, an empty state, a failure and a skeleton. Drafts are kept apart from
 * the conversations and handed to the list beside them.
 */
import { observer } from "mobx-react-lite";
import { useEffect } from "react";
import { LoadFailure } from "../../../console/elements/show";
import { flagStore } from "../../../core/flags/flag_store";
import { useProfiler } from "../../../core/tracking/render_profiler";
import { joinClasses } from "../../../design/core/join_classes";
import { useIsWidescreen } from "../../../design/theme/use_is_widescreen";
import { tellApiError } from "../../../design/dialogs/tell_api_error";
import { blockedPeople, loadBlockedUsers } from "../../conversations/blocking";
import { ConversationFilter } from "../../conversations/conversation_filter";
import { conversations } from "../../conversations/conversations";
import { loadMoreConversations } from "../../conversations/list_loading";
import { loadConversations } from "../../conversations/on_show";
import { WELCOME_CONVERSATION_ID } from "../../conversations/welcome_message";
import { draftRecipients } from "../../people/draft_recipients";
import { begunReplies } from "../conversation/private_reply";
import { MessagingNavBar } from "../frame/messaging_nav_bar";
import { exitMessaging } from "../frame/way_back";
import { ConversationSearchBar } from "./conversation_search_bar";
import { ConversationsList } from "./conversations_list";
import styles from "./conversations_panel.module.css";
import { CreateNewMenu } from "./create_new_menu";
import { ConversationListEmptyState, FirstMessageHint, SearchBetaNotice } from "./empty_state";
import { ConversationFilterMenu } from "./filter_menu";
import { HideConversationToast } from "./hide_conversation_toast";
import type { ListSearch } from "./list_search";
import { canCreateAnnouncement, canStartNewConversation, hasReplyEducation } from "./may_begin";
import { ConversationsListSkeleton } from "./skeletons";
import { collectConversationPersonIds, usePeopleOnShow } from "./use_people_on_show";

interface ConversationsPanelProps {
  search: ListSearch;
  selectedConversationId?: string;
  goToConversation: (id: string) => void;
}

/**
 * Stands outside the component so that it stays the same function over all renders, as
 * `ConversationsList` asks of its `refresh`. It hands itself on as `retry`, so trying again from
 * the dialog takes the same path. Without rows no dialog opens, since the panel shows the failure
 * in place of the list.
 */
const refresh = async (): Promise<void> => {
  const { listRequest } = conversations;
  await loadConversations();
  // The old list still stands there, and looks as if it were the new one.
  if (listRequest.error && conversations.rows) await tellApiError(listRequest.error, { retry: refresh });
};

/** All of somebody's conversations, and the ways to find or begin one. */
export const ConversationsPanel = observer(function ConversationsPanel({
  search,
  selectedConversationId,
  goToConversation,
}: ConversationsPanelProps) {
  useProfiler("ConversationsPanel");
  const isWidescreen = useIsWidescreen();
  const { filter, list, rows, pageInfo, listRequest } = conversations;
  // Undefined means not known yet, which differs from false: until then the button for something
  // new is held back and the header gets the waiting style.
  const canStart = canStartNewConversation();
  const hasSearch = flagStore.isOn("messaging-search-ui");
  const isSearchResult = filter.filter === ConversationFilter.TextSearch;
  // A text search counts as a filter here, too. It matters for an empty list: with a filter,
  // drafts keep the empty state away; without one, it appears on narrow screens even beside
  // drafts, and never on wide ones.
  const hasAppliedConversationFilter = filter.filter !== ConversationFilter.AllMessages;
  usePeopleOnShow(list.flatMap((one) => collectConversationPersonIds(one, 10)));
  // Only the cleanup does something: it stops the search when the panel goes away or gets another
  // `search`.
  useEffect(() => () => search.stop(), [search]);

  const drafts = [...draftRecipients.activeIds(selectedConversationId), ...begunReplies()];
  const createNew = (hasReplyEducation() || canStart || canCreateAnnouncement()) && (
    <CreateNewMenu goToConversation={goToConversation} />
  );
  const filterMenu = (
    <ConversationFilterMenu compact={hasSearch} filterState={filter} setFilter={search.choose} />
  );
  // What somebody has only begun is no conversation yet.
  const isEmpty = !list.length && (hasAppliedConversationFilter ? !drafts.length : !isWidescreen);
  // Until they are known, whom somebody has blocked could be read.
  const isLoaded = rows !== undefined && blockedPeople.ids !== undefined;
  // The list and the blocked people load by separate requests, and either can keep the panel from
  // showing rows. If both failed, the list's error is the one shown.
  const error = listRequest.error ?? blockedPeople.loadRequest.error;
  // Asks again only for what is missing, so a failure of the blocked people alone doesn't load the
  // list a second time. If both are missing, both requests start without waiting for each other.
  const tryAgain = () => {
    if (!blockedPeople.ids) void loadBlockedUsers();
    if (!rows) void refresh();
  };
  /** Whether one may begin anything. */
  const isKnown = canStart !== undefined;
  // The hint for a first message needs the welcome conversation to be the only entry. One more
  // conversation or a single draft is enough to make `isNew` false, and so is an empty list, where
  // `only` is undefined.
  const [only, ...others] = list;
  const isNew = only?.id === WELCOME_CONVERSATION_ID && !others.length && !drafts.length;
  // The order of the branches matters. Rows that are already there win over an error, so a failed
  // reload leaves the list standing. The error comes before the skeleton, or a failed first load
  // would seem to go on forever. A pending search hides the old rows.
  return (
    <>
      <MessagingNavBar onBack={exitMessaging}>{isKnown && createNew}</MessagingNavBar>
      <search className={joinClasses(styles.header, !isKnown && styles.waiting)}>
        {hasSearch && (
          <ConversationSearchBar
            searchText={search.text}
            onChange={search.type}
            onClear={search.clear}
            onSubmit={search.submit}
          />
        )}
        {filterMenu}
      </search>
      {isLoaded && !search.isPending ? (
        isEmpty ? (
          <ConversationListEmptyState goToConversation={goToConversation} />
        ) : (
          <ConversationsList
            drafts={drafts}
            conversations={list}
            selectedConversationId={selectedConversationId}
            goToConversation={goToConversation}
            hasMore={pageInfo?.hasNextPage}
            request={listRequest}
            loadMore={loadMoreConversations}
            refresh={refresh}
            isSearchResult={isSearchResult}
            footer={
              isSearchResult && !pageInfo?.hasNextPage ? <SearchBetaNotice /> : isNew && <FirstMessageHint />
            }
          />
        )
      ) : error ? (
        <LoadFailure error={error} onTryAgain={tryAgain} />
      ) : (
        <ConversationsListSkeleton numPreviews={10} />
      )}
      <HideConversationToast />
    </>
  );
});
