import { ask, askForAll } from "../graphql/ask";
import * as documents from "../graphql/documents";
import type { ConversationRecord } from "../graphql/records";
import type { Conversation } from "./conversation";
import { ConversationFilter, toVariables } from "./conversation_filter";
import { conversations } from "./conversations";

/** The first page for the current filter. It takes the place of one that still loads. */
export function loadList(): Promise<boolean> {
  return conversations.listRequest.restart(
    () => search(),
    (page) => showPage(page),
  );
}

export async function loadMoreConversations(): Promise<boolean> {
  const { pageInfo, listRequest } = conversations;
  if (!pageInfo?.hasNextPage) return false;
  return listRequest.run(
    () => search(pageInfo.endCursor),
    (page) => showPage(page, conversations.rows),
  );
}

/** The service refuses who asks for much more at once. */
const MOST_RENEWED = 200;

/** Brings a loaded list up to date once messages may have been missed. It stays as it is when there are none. */
export async function refreshConversations(): Promise<void> {
  const { rows, filter, listRequest, refreshRequest } = conversations;
  // What a search finds, only a new search can tell.
  if (!rows || listRequest.isLoading || filter.filter === ConversationFilter.TextSearch) return;
  const renewed = new Set(rows.slice(0, MOST_RENEWED));
  const dates = [...renewed].flatMap(({ lastUpdated }) => lastUpdated ?? []).sort();
  if (!dates.length) {
    await refreshRequest.run(
      () => search(),
      (page) => showPage(page),
    );
    return;
  }
  await refreshRequest.run(
    () => findNews(dates.at(-1)!, dates[0]!),
    (records) => {
      if (!records) return;
      // With those to which somebody has scrolled meanwhile.
      const others = conversations.rows?.filter((row) => !renewed.has(row)) ?? [];
      conversations.rows = [...new Set([...takeAll(records), ...others])];
    },
  );
}

type Page = Awaited<ReturnType<typeof search>>;

async function search(cursor?: string | null) {
  const { filter, canHide, hasCheckedUnreadCounts } = conversations;
  const checksUnread = filter.filter === ConversationFilter.AllMessages && !hasCheckedUnreadCounts;
  const reply = await askForAll(documents.conversations, {
    conversationsCursor: cursor ?? undefined,
    searchText: filter.searchText,
    isHidden: canHide ? false : undefined,
    checkUnreadCounts: checksUnread || undefined,
    ...toVariables(filter),
  });
  return { ...reply.person, ...reply.conversationsSearch.conversationsConnection, checksUnread };
}

function showPage(
  { person, pageInfo, edges, checksUnread }: Page,
  before: readonly Conversation[] = [],
): void {
  conversations.person = person;
  conversations.pageInfo = pageInfo;
  conversations.rows = [...new Set([...before, ...takeAll(edges)])];
  if (checksUnread) conversations.hasCheckedUnreadCounts = true;
}

/** Nothing when no conversation has changed since the newest that is shown; else all since the oldest. */
async function findNews(newest: string, oldest: string) {
  const variables = { isHidden: false, ...toVariables(conversations.filter) };
  const probe = await ask(documents.newConversations, { ...variables, updatedSince: newest });
  if (!probe.conversationsConnection.edges.length) return undefined;
  const reply = await ask(documents.existingConversations, {
    ...variables,
    updatedSince: justBefore(oldest),
  });
  return reply.conversationsConnection.edges;
}

function justBefore(dateTime: string): string {
  return new Date(Date.parse(`${dateTime}Z`) - 1).toISOString().slice(0, -1);
}

/** Edges of other kinds hold none. */
function takeAll(edges: readonly { conversation?: ConversationRecord }[]): Conversation[] {
  return edges.flatMap(({ conversation }) => (conversation ? conversations.take(conversation) : []));
}
