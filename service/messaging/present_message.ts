import { isMember, type ConversationRow } from "../access/conversations";
import { dateTime } from "../graphql/dates";
import { NO_PAGES, pageOf, type Page } from "../graphql/pages";
import { detectLanguage } from "../journal/languages";
import { findPerson } from "./people";
import { permissionsIn, permissionsOn } from "./permissions";
import { presentPost } from "./posts";
import { presentPerson } from "./present_people";
import { findMessage, type MessageRow } from "./rows";
import type { Viewer } from "./viewer";

interface VersionRow {
  version: number;
  content: string;
  item_id: string | null;
  version_date: number;
}

export function presentMessage(
  viewer: Viewer,
  row: MessageRow,
  conversation: ConversationRow,
  /** Leads from the message to its conversation. */
  conversationEdge: () => object,
): object {
  const { db } = viewer;
  const { message_id } = row;
  const mayReadHistory = () =>
    permissionsIn(viewer, conversation).canViewMessageHistory && (!row.is_removed || viewer.isAuditor);
  return {
    __typename: "Message",
    id: message_id,
    content: row.content,
    authorId: row.author_id,
    createDate: dateTime(row.create_date),
    lastUpdated: dateTime(row.last_updated),
    isRemoved: Boolean(row.is_removed),
    removedBy() {
      const person = row.removed_by ? findPerson(viewer, row.removed_by) : undefined;
      return person && presentPerson(viewer, person);
    },
    hasEdits: () =>
      (!row.is_removed || viewer.isAuditor) &&
      db.has("SELECT 1 FROM message_version WHERE message_id = @message_id", { message_id }),
    detectedLang: () => (row.content ? detectLanguage(row.content).language : undefined),
    detectedLangConfidence: () => (row.content ? detectLanguage(row.content).confidence : undefined),
    permissions: () => permissionsOn(viewer, row, conversation),
    item: () => presentPost(viewer, row.item_id),
    linkedConversationEdge: () => presentLink(viewer, row),
    conversationEdge,
    changedActionsConnection({ page }: { page?: Page }) {
      if (!mayReadHistory()) return { pageInfo: NO_PAGES, edges: [] };
      const { rows, pageInfo } = pageOf(
        page,
        (cursor, limit) =>
          db.all<VersionRow>(
            `SELECT * FROM message_version WHERE message_id = @message_id AND version < @before
             ORDER BY version DESC LIMIT @limit`,
            { message_id, limit, before: Number(cursor ?? Number.MAX_SAFE_INTEGER) },
          ),
        ({ version }) => version,
      );
      return {
        pageInfo,
        edges: rows.map(({ version, content, item_id, version_date }) => {
          const former = {
            ...row,
            content,
            item_id,
            last_updated: version_date,
            is_removed: 0,
            removed_by: null,
          };
          const id = `${message_id}-${version}`;
          return {
            changedAction: {
              message: { ...presentMessage(viewer, former, conversation, conversationEdge), id },
            },
          };
        }),
      };
    },
  };
}

/** The quote of a private answer. Its text is the message's own, whatever the sender's page says. */
function presentLink(viewer: Viewer, { linked_message_id }: MessageRow) {
  const linked = linked_message_id ? findMessage(viewer.db, linked_message_id) : undefined;
  if (!linked) return undefined;
  const { conversation_id } = linked;
  const mayRead = isMember(viewer.db, viewer.personId, conversation_id) && viewer.reaches(conversation_id);
  if (!viewer.isAuditor && !mayRead) return undefined;
  return {
    conversationId: conversation_id,
    linkedConversationSnippet: linked.content,
    linkedConversationTimestamp: dateTime(linked.create_date),
    linkedConversationMessageId: linked.message_id,
    linkedConversationMessageHasItem: linked.item_id !== null,
  };
}
