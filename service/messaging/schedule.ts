import { createHash } from "node:crypto";
import { isOwner, type ConversationRow } from "../access/conversations";
import { secondsOf } from "../graphql/dates";
import { Refusal } from "../graphql/schema";
import { newId } from "../ids";
import type { Service } from "../service";
import { announceMessage, refuseContent, storeMessage, tellOfRemoval, visibleConversation } from "./messages";
import { archivedClassOf, permissionsIn } from "./permissions";
import { refuseForeignPost } from "./posts";
import { presentScheduled, type ScheduledRow } from "./present_scheduled";
import { conversationRow } from "./rows";
import {
  createConversation,
  mayName,
  startedAs,
  tellOfConversation,
  type Recipients,
} from "./start_conversation";
import { Viewer } from "./viewer";

/** Milliseconds that one round may take: whole districts write for eight o'clock. */
const PATIENCE = 30;
/** Seconds that must lie ahead of a new message, and ahead of one that is still to be taken back. */
const NOTICE = 5 * 60;
const LAST_CALL = 60;

interface ScheduleMessageInput extends Recipients {
  conversationId?: string | null;
  content: string;
  scheduledTime: string;
  itemId?: string | null;
  isClosedToGroup?: boolean | null;
}

/** Into a conversation, or into a new one that begins with it. */
export function scheduleMessage(viewer: Viewer, input: ScheduleMessageInput) {
  return viewer.db.transaction(() => schedule(viewer, input));
}

/** A page may end before it hears of it: what its author sends again from the next one is scheduled once. */
function schedule(viewer: Viewer, input: ScheduleMessageInput) {
  const { db, service } = viewer;
  const scheduledTime = secondsOf(input.scheduledTime);
  const { content, itemId, personRecipients, classRecipients } = input;
  const isClosedToGroup = input.isClosedToGroup ?? false;
  const tempId = createHash("sha256")
    .update(
      JSON.stringify([content, scheduledTime, itemId, isClosedToGroup, personRecipients, classRecipients]),
    )
    .digest("hex");
  const find = (conversationId: string | undefined) =>
    db.get<ScheduledRow>(
      `SELECT * FROM scheduled_message WHERE conversation_id = @conversationId AND author_id = @personId
         AND content = @content AND scheduled_time = @scheduledTime AND item_id IS @itemId`,
      { conversationId, personId: viewer.personId, content, scheduledTime, itemId },
    );
  const target = input.conversationId
    ? visibleConversation(viewer, input.conversationId)
    : startedAs(viewer, tempId);
  let row = find(target?.conversation_id);
  if (!row) {
    refuseTime(service, scheduledTime);
    refuseContent(db, content, itemId);
    refuseForeignPost(viewer, itemId);
    const recipients = { personRecipients, classRecipients, isClosedToGroup };
    const conversation = target ?? createConversation(viewer, { ...recipients, tempId, hasBegun: false });
    if (!permissionsIn(viewer.anew(), conversation).canScheduleMessage) {
      throw new Refusal("NotAllowed", "You can't schedule messages here.");
    }
    const { conversation_id } = conversation;
    db.put("scheduled_message", {
      scheduled_message_id: newId("smsg"),
      conversation_id,
      author_id: viewer.personId,
      content,
      item_id: itemId,
      scheduled_time: scheduledTime,
    });
    row = find(conversation_id)!;
    tellOfConversation(service, row.conversation_id);
  }
  return {
    __typename: "ScheduleMessagePayload",
    scheduledMessageId: row.scheduled_message_id,
    scheduledMessage: presentScheduled(viewer, row),
  };
}

function refuseTime({ now }: Service, scheduledTime: number): void {
  if (scheduledTime <= now()) {
    const words = "The time for this message has passed.";
    throw new Refusal("InvalidArgument", words, "ScheduledMessageScheduledTimeInPast");
  }
  if (scheduledTime < now() + NOTICE) {
    const words = `Please choose a time at least ${NOTICE / 60} minutes from now.`;
    throw new Refusal("InvalidArgument", words, "ScheduledMessageScheduledTimeTooClose");
  }
}

export function cancelScheduledMessage(viewer: Viewer, id: string) {
  const { db, service, personId } = viewer;
  const row = db.get<ScheduledRow>("SELECT * FROM scheduled_message WHERE scheduled_message_id = @id", {
    id,
  });
  if (!row) {
    if (db.has("SELECT 1 FROM message WHERE temp_id = @id", { id })) throw tooLate();
    // Somebody has deleted it elsewhere.
    return { __typename: "CancelScheduledMessagePayload", isCanceled: true };
  }
  if (row.author_id !== personId && !isOwner(db, personId, row.conversation_id)) {
    throw new Refusal("NotAllowed", "This message is somebody else's.");
  }
  if (!row.refusal && row.scheduled_time < service.now() + LAST_CALL) throw tooLate();
  // What a colleague takes back stays for its author, who hasn't decided that.
  if (row.author_id === personId) {
    db.remove("scheduled_message", { scheduled_message_id: id });
  } else db.change("scheduled_message", { scheduled_message_id: id, refusal: "DELETED" });
  // A conversation that was to begin with it never does.
  const conversation = conversationRow(db, row.conversation_id)!;
  const isGone = db.run(
    `DELETE FROM conversation WHERE conversation_id = @conversationId AND NOT has_begun
       AND NOT EXISTS (SELECT 1 FROM scheduled_message WHERE conversation_id = @conversationId)`,
    { conversationId: row.conversation_id },
  );
  if (isGone) tellOfRemoval(service, conversation, [row.author_id]);
  else tellOfConversation(service, row.conversation_id);
  return { __typename: "CancelScheduledMessagePayload", isCanceled: true };
}

function tooLate(): Refusal {
  const words = "This message is being delivered right now.";
  return new Refusal("InvalidArgument", words, "ScheduledMessageSendTimeTooClose");
}

/** Sends what is due, also what became due while the service was down. Each is sent once, even if it stops in between. */
export function sendDueMessages(service: Service): void {
  const { db, now } = service;
  const start = performance.now();
  const due = db.all<ScheduledRow>(
    `SELECT * FROM scheduled_message WHERE scheduled_time <= @now AND refusal IS NULL
     ORDER BY scheduled_time, rowid LIMIT 200`,
    { now: now() },
  );
  for (const { scheduled_message_id, conversation_id, author_id, content, item_id } of due) {
    const message = db.transaction(() => {
      // The author may have lost the right meanwhile. They find their words again.
      const conversation = conversationRow(db, conversation_id)!;
      const author = new Viewer(service, author_id);
      if (!permissionsIn(author, conversation).canReply || !leaveOutLost(author, conversation)) {
        const isArchived =
          !conversation.replies_enabled || archivedClassOf(db, conversation_id) !== undefined;
        const refusal = isArchived ? "ARCHIVED" : "NOT_ALLOWED";
        db.change("scheduled_message", { scheduled_message_id, refusal });
        return undefined;
      }
      db.remove("scheduled_message", { scheduled_message_id });
      return storeMessage(service, {
        conversationId: conversation_id,
        authorId: author_id,
        content,
        itemId: item_id,
        tempId: scheduled_message_id,
        isScheduled: true,
      }).row;
    });
    if (message) announceMessage(service, message);
    tellOfConversation(service, conversation_id);
    // One goes out each time, however busy the machine is.
    if (performance.now() - start > PATIENCE) return;
  }
}

/**
 * A new conversation begins without the people to whom its author couldn't begin to write any more: whoever was taken out of a
 * family may have another child at the school. Answers whether anybody is left.
 */
function leaveOutLost(author: Viewer, conversation: ConversationRow): boolean {
  const { conversation_id, has_begun, is_closed_to_group } = conversation;
  if (has_begun) return true;
  const { db, personId } = author;
  const people = db.column(
    "SELECT person_id FROM conversation_person WHERE conversation_id = @conversation_id AND person_id != @personId",
    { conversation_id, personId },
  );
  const classes = db.all<{ classId: string }>(
    "SELECT class_id AS classId FROM conversation_class WHERE conversation_id = @conversation_id",
    { conversation_id },
  );
  const type = is_closed_to_group ? "ANNOUNCEMENT" : "CONVERSATION";
  const lost = people.filter((id) => !mayName(author, id, { type, classes }));
  if (lost.length === people.length && !classes.length) return false;
  for (const person_id of lost) db.remove("conversation_person", { conversation_id, person_id });
  return true;
}
