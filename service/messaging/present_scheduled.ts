import { isOwner, type ConversationRow } from "../access/conversations";
import { dateTime } from "../graphql/dates";
import { pageOf, type Page } from "../graphql/pages";
import { presentPost } from "./posts";
import type { Viewer } from "./viewer";

export interface ScheduledRow {
  scheduled_message_id: string;
  conversation_id: string;
  author_id: string;
  content: string;
  item_id: string | null;
  scheduled_time: number;
}

/** Messages that wait are seen by the owners alone, the earliest first. */
export function scheduledIn(viewer: Viewer, { conversation_id }: ConversationRow, page?: Page) {
  const isShown = !viewer.isAuditor && isOwner(viewer.db, viewer.personId, conversation_id);
  const { rows, pageInfo } = pageOf(
    page,
    (cursor, limit) =>
      viewer.db.all<ScheduledRow & { place: number }>(
        `SELECT rowid AS place, * FROM scheduled_message
         WHERE conversation_id = @conversation_id AND @isShown AND (scheduled_time, rowid) > (@time, @place)
         ORDER BY scheduled_time, rowid LIMIT @limit`,
        {
          conversation_id,
          isShown,
          limit,
          time: Number(cursor?.split(" ")[0] ?? 0),
          place: Number(cursor?.split(" ")[1] ?? 0),
        },
      ),
    ({ scheduled_time, place }) => `${scheduled_time} ${place}`,
  );
  return {
    pageInfo,
    edges: rows.map((row) => ({
      scheduledMessageId: row.scheduled_message_id,
      scheduledMessage: presentScheduled(viewer, row),
      conversationId: conversation_id,
    })),
  };
}

export function presentScheduled(viewer: Viewer, row: ScheduledRow) {
  return {
    id: row.scheduled_message_id,
    content: row.content,
    scheduledTime: dateTime(row.scheduled_time),
    conversationId: row.conversation_id,
    item: () => presentPost(viewer, row.item_id),
  };
}
