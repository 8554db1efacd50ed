/*
 * Presents messages written for a later time, in two views that share presentScheduled.
 * scheduledIn pages through those still waiting in one conversation, for its owners, while
 * unsentMessages lists the viewer's own that carry a refusal. The refusal column divides the two,
 * so a row can turn up in one or the other but not in both at once.
 */
import { isOwner, type ConversationRow } from "../access/conversations";
import type { Tables } from "../database/tables";
import { dateTime } from "../graphql/dates";
import { pageOf, type Page } from "../graphql/pages";
import { presentPost } from "./posts";
import { conversationRow } from "./rows";
import type { Viewer } from "./viewer";

export type ScheduledRow = Tables["scheduled_message"];

/** Messages that wait are seen by the owners alone, the earliest first. Those of somebody who has gone won't be sent. */
export function scheduledIn(viewer: Viewer, { conversation_id }: ConversationRow, page?: Page) {
  // Goes into the query as a condition, so that others get an empty page in the usual shape rather
  // than an error.
  const isShown = !viewer.isAuditor && isOwner(viewer.db, viewer.personId, conversation_id);
  // Two messages may wait for the same time, so the cursor holds time and rowid, compared as a
  // pair. After "1700 12" come the rowids above 12 at time 1700, then later times. Time alone
  // would skip or repeat such ties at the edge of a page. Without a cursor both start from 0.
  const { rows, pageInfo } = pageOf(
    page,
    (cursor, limit) =>
      viewer.db.all<ScheduledRow & { place: number }>(
        `SELECT rowid AS place, * FROM scheduled_message
         WHERE conversation_id = @conversation_id AND refusal IS NULL AND @isShown AND (scheduled_time, rowid) > (@time, @place)
           AND author_id IN (SELECT person_id FROM conversation_person WHERE conversation_id = @conversation_id AND can_view)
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
    authorId: row.author_id,
    content: row.content,
    scheduledTime: dateTime(row.scheduled_time),
    conversationId: row.conversation_id,
    item: () => presentPost(viewer, row.item_id),
  };
}

/** What its author wrote for later and isn't sent. They may have been taken out of the conversation. */
export function unsentMessages(viewer: Viewer) {
  const { db, personId } = viewer;
  const rows = db.all<ScheduledRow & Pick<ConversationRow, "is_closed_to_group">>(
    `SELECT scheduled_message.*, is_closed_to_group FROM scheduled_message JOIN conversation USING (conversation_id)
     WHERE scheduled_message.author_id = @personId AND refusal IS NOT NULL ORDER BY scheduled_time`,
    { personId },
  );
  return {
    __typename: "UnsentMessagesPayload",
    messages: rows.map((row) => ({
      scheduledMessage: presentScheduled(viewer, row),
      // Stays a function, as it takes up to two more queries for each message.
      recipients: () => recipientNames(viewer, row.conversation_id),
      isClosedToGroup: Boolean(row.is_closed_to_group),
      refusal: row.refusal,
    })),
  };
}

function recipientNames({ db, personId }: Viewer, conversationId: string): string[] {
  const { label } = conversationRow(db, conversationId)!;
  if (label) return [label];
  // Without a label the names of classes and people stand in, five at most. The viewer is left
  // out, being the author of the message.
  return db.column(
    `SELECT class_name FROM conversation_class JOIN class USING (class_id) WHERE conversation_id = @conversationId
     UNION ALL SELECT display_name FROM conversation_person JOIN person USING (person_id)
       WHERE conversation_id = @conversationId AND person_id != @personId
     LIMIT 5`,
    { conversationId, personId },
  );
}
