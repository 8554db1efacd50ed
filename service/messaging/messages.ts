/*
 * Stores, edits and removes messages and tells those who can read them. sendMessage checks rights
 * and content and hands over to addMessage, where storeMessage writes the message, the
 * conversation's counters and the author's reading position in one transaction; announceMessage
 * runs once that is through. Edits and removals keep the former text with keepVersion, and
 * tellOfChange then sends out the new state. Rights are checked only in functions that take a
 * Viewer: addMessage and storeMessage themselves refuse nothing but an overlong temporary id, so
 * their callers must have checked the rest.
 */
import { audienceOf, formerReadersOf, type ConversationRow } from "../access/conversations";
import { CREATION_LIMITS } from "../../src/core/records/creation_limits";
import type { Database } from "../database/database";
import { Refusal } from "../graphql/schema";
import { hasBlockedWord } from "../people/blocked_words";
import type { Service } from "../service";
import { permissionsIn, permissionsOn } from "./permissions";
import { refuseForeignPost } from "./posts";
import { presentMessageIn } from "./present_conversation";
import { tellOfReader } from "./readers";
import { conversationRow, findMessage, type MessageRow } from "./rows";
import { tell, tellReaders } from "./topics";
import { publishUnread } from "./unread";
import type { Viewer } from "./viewer";

interface NewMessage {
  conversationId: string;
  authorId: string;
  content: string;
  tempId?: string;
  itemId?: string | null;
  linkedMessageId?: string | null;
  /** Written some time ago: its author may not have seen what came since then. */
  isScheduled?: boolean;
}

/** A moment after the newest message of all, so that "since then" never leaves one out. */
function nextMoment({ db, now }: Service): number {
  // storeMessage gives the conversation the same last_updated as its new message, so this maximum
  // covers new messages too. The sum is done in whole milliseconds: with a clock at 100.0004 and a
  // latest of 100.002, max(100000, 100003) gives 100.003.
  const latest = db.count("SELECT max(last_updated) FROM conversation");
  return Math.max(Math.round(now() * 1000), Math.round(latest * 1000) + 1) / 1000;
}

/**
 * Counted as string length: 200 still passes, 201 is refused.
 */
const LONGEST_TEMP_ID = 200;

/** Stores a message and tells everybody in the conversation. One that was sent twice is stored once. */
export function addMessage(service: Service, message: NewMessage): MessageRow {
  // Readers are told only after the transaction has returned, so a message that was rolled back is
  // never announced. A repeat comes back with isNew false and stays silent.
  const { row, isNew } = service.db.transaction(() => storeMessage(service, message));
  if (isNew) announceMessage(service, row);
  return row;
}

/** Within a transaction; `announceMessage` follows when that is through. */
export function storeMessage(
  service: Service,
  { conversationId, authorId, content, tempId, itemId, linkedMessageId, isScheduled }: NewMessage,
): { row: MessageRow; isNew: boolean } {
  const { db } = service;
  // Everybody in the conversation gets it with the message.
  if (tempId && tempId.length > LONGEST_TEMP_ID) {
    throw new Refusal("InvalidArgument", "The message's temporary id is too long.");
  }
  // Looked up inside the transaction that also inserts, so a repeat changes no counter and no
  // reading position.
  const sent = sentAs(db, conversationId, authorId, tempId);
  if (sent) return { row: sent, isNew: false };
  // One sequence runs through all conversations. After 41 comes 42, whose id is msg.000000000042;
  // without the padding, "msg.9" would sort after "msg.10" as text.
  const number = db.count("SELECT max(number) FROM message") + 1;
  // Pages compare ids as texts to see who has read how far.
  const messageId = `msg.${String(number).padStart(12, "0")}`;
  // This one moment dates the message, the conversation and the author's reading position, so the
  // three agree exactly.
  const now = nextMoment(service);
  db.run(
    `INSERT INTO message (number, message_id, conversation_id, author_id, content, temp_id, item_id, linked_message_id,
       create_date, last_updated)
     VALUES (@number, @messageId, @conversationId, @authorId, @content, @tempId, @itemId, @linkedMessageId, @now, @now)`,
    { number, messageId, conversationId, authorId, content, tempId, itemId, linkedMessageId, now },
  );
  // last_number and message_count are kept here beside the messages, so a message inserted without
  // this update would leave them behind.
  db.run(
    `UPDATE conversation SET has_begun = 1, last_updated = @now, last_number = @number, message_count = message_count + 1
     WHERE conversation_id = @conversationId`,
    { conversationId, number, now },
  );
  // Matched by conversation alone, not by person: a new message brings the conversation back for
  // everybody who had hidden it.
  db.remove("conversation_hidden", { conversation_id: conversationId });
  // Whoever writes has read what stands above.
  if (!isScheduled) {
    db.put("conversation_read", {
      conversation_id: conversationId,
      person_id: authorId,
      last_seen_number: number,
      seen_date: now,
    });
  }
  // Read back within the same transaction, so the row is certain to be there and has the columns
  // as the table holds them.
  return { row: findMessage(db, messageId)!, isNew: true };
}

function sentAs(
  db: Database,
  conversationId: string,
  authorId: string | undefined,
  tempId: string | undefined,
): MessageRow | undefined {
  // A stored row without a temp_id never matches, since = isn't true for NULL in SQL. Messages
  // sent without a temporary id are therefore not taken for repeats of each other.
  return db.get<MessageRow>(
    "SELECT * FROM message WHERE conversation_id = @conversationId AND author_id = @authorId AND temp_id = @tempId",
    { conversationId, authorId, tempId },
  );
}

export function announceMessage(service: Service, row: MessageRow): void {
  const conversation = conversationRow(service.db, row.conversation_id)!;
  const people = audienceOf(service.db, conversation);
  // The callback reads the message again and presents it to the reader it is given, so an edit or
  // removal made before it runs shows in what is sent.
  tellReaders(service, "newMessages", people, row.conversation_id, (viewer) => ({
    __typename: "NewMessage",
    message: presentMessageIn(viewer, findMessage(service.db, row.message_id)!),
    tempId: row.temp_id,
  }));
  // What somebody else wrote at the same moment counts as read, too.
  tellOfReader(service, conversation, row.author_id);
  publishUnread(service, ...people);
  tellOfRemoval(service, conversation, formerReadersOf(service.db, row.conversation_id));
}

/** The conversation leaves their lists. They learn nothing else of it any more. */
export function tellOfRemoval(service: Service, row: ConversationRow, people: string[]): void {
  // The answer is decided per viewer when the callback runs: whoever can read the conversation
  // again yields undefined instead of a removal.
  tell(service, "removeConversation", people, (viewer) =>
    // By then they may have been let back in.
    viewer.reads(row.conversation_id)
      ? undefined
      : { __typename: "ConversationUpdate", conversation: { id: row.conversation_id } },
  );
  publishUnread(service, ...people);
}

/** The conversation that somebody names. Nobody learns whether one exists that isn't theirs. */
export function visibleConversation(viewer: Viewer, conversationId: string): ConversationRow {
  const row = conversationRow(viewer.db, conversationId);
  if (!row) throw new Refusal("NotFound", "There is no such conversation.");
  if (!viewer.reads(conversationId)) {
    throw new Refusal("NotAllowed", "You are not part of this conversation.");
  }
  return row;
}

/**
 * visibleConversation is called for its refusal; its row isn't needed. A message can thus be seen
 * exactly when its conversation can.
 */
function visibleMessage(viewer: Viewer, messageId: string): MessageRow {
  const row = findMessage(viewer.db, messageId);
  if (!row) throw new Refusal("NotFound", "There is no such message.");
  visibleConversation(viewer, row.conversation_id);
  return row;
}

/** What nobody may send, whatever the page has checked. */
export function refuseContent(
  db: Database,
  content: string,
  itemId?: string | null,
  longest = CREATION_LIMITS.message_character_limit,
): void {
  // Spaces and line breaks alone count as no text, but pass together with an attachment. The
  // checks run in this order and the first that fails decides the refusal.
  if (!content.trim() && !itemId)
    throw new Refusal("InvalidArgument", "A message needs a text or an attachment.");
  // length counts UTF-16 units, so many emoji count as two characters or more.
  if (content.length > longest) {
    const words = `A message can have ${longest} characters.`;
    throw new Refusal("InvalidArgument", words, "MessageContentTooLarge");
  }
  if (hasBlockedWord(db, "gc_bad_words", content)) {
    const words = "The message contains words or links that don't belong in a classroom.";
    throw new Refusal("InvalidArgument", words, "MessageContentContainsBadWords");
  }
}

/** The message that a private answer names, if its writer may read it. */
export function linkedMessage(viewer: Viewer, messageId: string | null | undefined): string | undefined {
  // Null, undefined and an empty id mean that nothing is linked. Any other id must name a message
  // the viewer can see, or the whole send is refused.
  return messageId ? visibleMessage(viewer, messageId).message_id : undefined;
}

interface SendMessageInput {
  conversationId: string;
  content: string;
  tempId: string;
  linkedConversationMessageId?: string | null;
  itemId?: string | null;
}

export function sendMessage(viewer: Viewer, input: SendMessageInput) {
  const { conversationId, content, tempId, itemId } = input;
  // This comes before the search for an earlier copy, so even a repeat is refused to somebody who
  // can't read the conversation any more.
  const conversation = visibleConversation(viewer, conversationId);
  // Whatever has changed since, the message has arrived.
  let row = sentAs(viewer.db, conversationId, viewer.personId, tempId);
  if (!row) {
    refuseToAnswer(viewer, conversation);
    refuseContent(viewer.db, content, itemId);
    refuseForeignPost(viewer, itemId);
    const linkedMessageId = linkedMessage(viewer, input.linkedConversationMessageId);
    const authorId = viewer.personId!;
    // storeMessage searches for the temporary id once more within its transaction, and returns the
    // stored row if there is one by then.
    row = addMessage(viewer.service, { conversationId, authorId, content, tempId, itemId, linkedMessageId });
  }
  // A repeat gets the row as it stands now, including later edits. It is presented to
  // viewer.anew(), not to the viewer that the checks ran on before the message was stored.
  return {
    __typename: "SendMessagePayload",
    messageId: row.message_id,
    message: presentMessageIn(viewer.anew(), row),
    tempId,
  };
}

function refuseToAnswer(viewer: Viewer, conversation: ConversationRow): void {
  if (!permissionsIn(viewer, conversation).canReply) {
    throw new Refusal("NotAllowed", "You can't write in this conversation any more.");
  }
}

interface EditMessageInput {
  messageId: string;
  content: string;
  itemId?: string | null;
  itemUpdated?: boolean | null;
}

export function editMessage(viewer: Viewer, input: EditMessageInput) {
  // An itemId that is left out becomes null, so an edit that should keep the attachment has to
  // name it again.
  const { messageId, content, itemId = null, itemUpdated } = input;
  const { db, service } = viewer;
  const before = visibleMessage(viewer, messageId);
  if (!permissionsOn(viewer, before, conversationRow(db, before.conversation_id)!).canEdit) {
    throw new Refusal("NotAllowed", "This message can't be changed any more.");
  }
  // One that was stored when there was more room can still be mended.
  refuseContent(
    db,
    content,
    itemId,
    Math.max(CREATION_LIMITS.message_character_limit, before.content.length),
  );
  // Only a changed attachment is checked, so the text can be edited without the old attachment
  // being judged anew.
  if (itemId !== before.item_id) refuseForeignPost(viewer, itemId);
  db.transaction(() => {
    // itemUpdated keeps a version even if text and itemId are the same as before.
    if (content !== before.content || itemId !== before.item_id || itemUpdated) keepVersion(db, before);
    // Runs for an unchanged message, too, and moves its last_updated.
    db.run(
      "UPDATE message SET content = @content, item_id = @itemId, last_updated = @now WHERE message_id = @messageId",
      { messageId, content, itemId, now: service.now() },
    );
  });
  return { __typename: "EditMessagePayload", messageId, message: tellOfChange(viewer, messageId) };
}

export function removeMessage(viewer: Viewer, messageId: string) {
  const { db, service, personId } = viewer;
  const before = visibleMessage(viewer, messageId);
  // A message that is already removed isn't stored again; otherwise a second removal would keep
  // the emptied text as one more version.
  if (!before.is_removed) {
    if (!permissionsOn(viewer, before, conversationRow(db, before.conversation_id)!).canRemove) {
      throw new Refusal(
        "NotAllowed",
        "Only its author and the teachers who own the conversation can remove a message.",
      );
    }
    db.transaction(() => {
      // Administrators who are asked to look into something still find what was said.
      keepVersion(db, before);
      // The row stays, emptied and marked, so its number and the reading positions that refer to
      // it remain valid.
      db.run(
        `UPDATE message SET content = '', item_id = NULL, is_removed = 1, removed_by = @personId, last_updated = @now
         WHERE message_id = @messageId`,
        { messageId, personId, now: service.now() },
      );
    });
  }
  return { __typename: "RemoveMessagePayload", message: tellOfChange(viewer, messageId) };
}

/**
 * Saves the row as it was handed over, so pass the one read before the change, and call it in the
 * transaction that makes the change. Versions count up per message: after 2 comes 3. The version's
 * date is when the row was last updated, not when it was replaced.
 */
export function keepVersion(db: Database, { message_id, content, item_id, last_updated }: MessageRow): void {
  const version = db.count("SELECT max(version) FROM message_version WHERE message_id = @message_id", {
    message_id,
  });
  db.put("message_version", {
    message_id,
    version: version + 1,
    content,
    item_id,
    version_date: last_updated,
  });
}

/**
 * Call it after the transaction: it reads the row anew, sends each reader their own view and
 * returns the caller's.
 */
function tellOfChange(viewer: Viewer, messageId: string): object {
  const { db, service } = viewer;
  const row = findMessage(db, messageId)!;
  const people = audienceOf(db, conversationRow(db, row.conversation_id)!);
  tellReaders(service, "messageUpdates", people, row.conversation_id, (reader) => ({
    __typename: "MessageUpdate",
    message: presentMessageIn(reader, findMessage(db, messageId)!),
  }));
  return presentMessageIn(viewer.anew(), row);
}
