import { observer } from "mobx-react-lite";
import { useRef, type ReactNode } from "react";
import { Virtuoso } from "react-virtuoso";
import { TryAgain } from "../../../console/elements/try_again";
import type { RequestState } from "../../../core/store/request_state";
import { CircularProgress } from "../../../design/core/circular_progress";
import { PullDown } from "../../../design/gestures/pull_down";
import { t } from "../../../strings";
import type { Conversation } from "../../conversations/conversation";
import { ConversationListItem } from "./conversation_list_item";
import styles from "./conversations_list.module.css";
import { DraftConversationListItem } from "./draft_conversation_list_item";
import { useOpenRowInSight } from "./use_open_row_in_sight";

/** A new conversation by the id of its draft. */
type Entry = Conversation | string;

interface ConversationsListProps {
  drafts?: readonly string[];
  conversations: readonly Conversation[];
  selectedConversationId?: string;
  goToConversation: (id: string) => void;
  hasMore?: boolean;
  request: RequestState;
  loadMore: () => unknown;
  /** Always the same function. */
  refresh: () => void;
  /** An administrator looks at the messages of somebody else. */
  isReadOnly?: boolean;
  isSearchResult?: boolean;
  /** Stands below the last one. */
  footer?: ReactNode;
}

/** As many as a window shows. */
const FIRST_ROWS = 8;

/** Only the rows around those that one sees are in the page. */
export const ConversationsList = observer(function ConversationsList(props: ConversationsListProps) {
  const { drafts = [], conversations, selectedConversationId, goToConversation } = props;
  const entries: Entry[] = [...drafts, ...conversations];
  const list = useRef<HTMLDivElement>(null);
  const open = conversations.find(({ id }) => id === selectedConversationId);
  useOpenRowInSight(list, open, open ? entries.indexOf(open) : -1);
  const draw = (index: number, entry: Entry) => {
    const shared = { isSelected: idOf(entry) === selectedConversationId, goToConversation };
    if (typeof entry === "string") return <DraftConversationListItem draftId={entry} {...shared} />;
    return (
      <ConversationListItem
        conversation={entry}
        {...shared}
        isReadOnly={props.isReadOnly}
        searchResultIndex={props.isSearchResult ? index - drafts.length : undefined}
      />
    );
  };
  return (
    <div ref={list} className={styles.holder}>
      <PullDown
        onPulldown={props.refresh}
        threshold={30}
        maxPullHeight={30}
        overlay={t("common:pullToRefresh")}
      >
        <Virtuoso
          data={entries}
          data-testid=":msg-virtualized-conversations-list"
          computeItemKey={(_, entry) => idOf(entry)}
          itemContent={draw}
          // Without them the list's end would stand on top for a moment.
          initialItemCount={Math.min(entries.length, FIRST_ROWS)}
          // The words in place of the spinner make the end move, too.
          endReached={() => !props.request.error && void props.loadMore()}
          increaseViewportBy={600}
          context={props}
          components={{ Footer }}
        />
      </PullDown>
    </div>
  );
});

const Footer = observer(function Footer({ context }: { context?: ConversationsListProps }) {
  const { hasMore, request, loadMore, footer } = context!;
  return (
    <>
      {hasMore && (
        <div className={styles.end}>
          {request.error ? <TryAgain onClick={loadMore} /> : <CircularProgress size={20} />}
        </div>
      )}
      {footer}
    </>
  );
});

function idOf(entry: Entry): string {
  return typeof entry === "string" ? entry : entry.id;
}
