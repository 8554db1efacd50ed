import type { Database } from "../database/database";
import type { Tables } from "../database/tables";
import { IS_OPEN_TO_FAMILIES } from "../people/families/access";

/** Who is part of a conversation: named people, and everybody who has a wanted role in one of its classes. */

export type ConversationRow = Tables["conversation"];

const WANTS = (role: string) => `roles LIKE '%"' || ${role} || '"%'`;

/** When a class is archived, its people go on reading what was said by then, until others write on. */
const isKept = (table: string) => `archive_date >= (
  SELECT last_updated FROM conversation AS kept WHERE kept.conversation_id = ${table}.conversation_id)`;

const CLASS_READS = `(archive_date IS NULL OR ${isKept("conversation_class")})`;

/**
 * That holds for what went to the class, and for what went to them by name, from its teachers or its school, but not for what
 * they have left as a teacher of another class.
 */
const PERSON_READS = `(can_view OR EXISTS (
  SELECT 1 FROM class_student AS own JOIN class USING (class_id) LEFT JOIN org USING (org_id)
  WHERE own.person_id IN (SELECT conversation_person.person_id
      UNION SELECT child_id FROM connected_family WHERE parent_id = conversation_person.person_id)
    AND ${isKept("conversation_person")}
    AND NOT EXISTS (SELECT 1 FROM conversation_class AS whole JOIN class_member AS taught USING (class_id)
      WHERE whole.conversation_id = conversation_person.conversation_id
        AND taught.person_id = conversation_person.person_id AND taught.role = 'teacher')
    AND EXISTS (SELECT 1 FROM conversation_person AS named
      WHERE named.conversation_id = conversation_person.conversation_id AND (
        EXISTS (SELECT 1 FROM class_member AS teacher
          WHERE teacher.class_id = class.class_id AND teacher.person_id = named.person_id AND role = 'teacher')
        OR EXISTS (SELECT 1 FROM person_role AS place
          WHERE place.person_id = named.person_id AND scope_id IN (class.org_id, district_id))))))`;

const throughClasses = (person: string) => `
  SELECT conversation_id FROM present_member JOIN class USING (class_id) JOIN conversation_class USING (class_id)
    WHERE person_id = ${person} AND ${CLASS_READS} AND ${WANTS("upper(role)")}
  UNION SELECT conversation_id FROM connected_family JOIN class_student ON person_id = child_id
    JOIN class USING (class_id) JOIN conversation_class USING (class_id)
    WHERE parent_id = ${person} AND ${CLASS_READS}
      AND ${IS_OPEN_TO_FAMILIES} AND ${WANTS("'FAMILY'")}`;

/** The conversations that somebody reads; the query names them by this parameter. */
export const conversationsWith = (person = "@personId") => `
  SELECT conversation_id FROM conversation_person WHERE person_id = ${person} AND ${PERSON_READS}
  UNION ${throughClasses(person)}`;

/** Somebody with thousands of conversations needs other queries than the rest: they ask each row, and list nothing. */
function hasMany(db: Database, personId: string): boolean {
  const some = "SELECT 1 FROM conversation_person WHERE person_id = @personId LIMIT 500";
  return db.count(`SELECT count(*) FROM (${some})`, { personId }) === 500;
}

/** The condition that @personId reads it, for queries that read `conversation`. */
export function takesPart(db: Database, personId: string): string {
  if (!hasMany(db, personId)) return `conversation.conversation_id IN (${conversationsWith()})`;
  return `(EXISTS (SELECT 1 FROM conversation_person
      WHERE conversation_person.conversation_id = conversation.conversation_id AND person_id = @personId AND ${PERSON_READS})
    OR conversation.conversation_id IN (${throughClasses("@personId")}))`;
}

/** The condition that somebody was named in a conversation with @personId, for queries that read `person`. */
export function sharesConversation(db: Database, personId: string): string {
  const [from, to] = ["conversation_person AS own", "conversation_person AS theirs"];
  return hasMany(db, personId)
    ? `EXISTS (SELECT 1 FROM ${to} CROSS JOIN ${from} USING (conversation_id)
         WHERE theirs.person_id = person.person_id AND own.person_id = @personId)`
    : `person_id IN (SELECT theirs.person_id FROM ${from} JOIN ${to} USING (conversation_id)
         WHERE own.person_id = @personId)`;
}

/** Before the first message is sent, only the author sees the conversation. */
export const IS_SHOWN = "(has_begun OR conversation.author_id = @personId)";

/** Whether a password of their own, here, at Google or at their school's portal, stands before the account of @personId. */
const HAS_PASSWORD = `EXISTS (SELECT 1 FROM person AS own WHERE own.person_id = @personId AND (
  own.password_hash IS NOT NULL OR EXISTS (SELECT 1 FROM outside_id WHERE owner_id = own.person_id)))`;

/**
 * On the device of the class @deviceClassId anybody could pick the name of any student. So it shows what was written to
 * all its students; what was written to the student by name only if that is the one way for them to read it, and nothing with
 * people whom they know from another class. Any other device is of the person alone, and names no class.
 */
export const IS_WITHIN_REACH = `(@deviceClassId IS NULL
  OR EXISTS (SELECT 1 FROM conversation_class AS whole
    WHERE whole.conversation_id = conversation.conversation_id AND whole.class_id = @deviceClassId
      AND ${WANTS("'STUDENT'")})
  OR (NOT ${HAS_PASSWORD}
    AND NOT EXISTS (SELECT 1 FROM conversation_class AS whole
      WHERE whole.conversation_id = conversation.conversation_id AND whole.class_id != @deviceClassId)
    AND NOT EXISTS (SELECT 1 FROM conversation_person AS named
      JOIN class_member AS there USING (person_id) JOIN class_member AS own USING (class_id)
      WHERE named.conversation_id = conversation.conversation_id AND named.person_id != @personId
        AND own.person_id = @personId
        AND named.person_id NOT IN (SELECT person_id FROM class_member WHERE class_id = @deviceClassId))))`;

export function isWithinReach(
  db: Database,
  conversationId: string,
  { personId, deviceClassId }: { personId?: string; deviceClassId?: string },
): boolean {
  return db.has(`SELECT 1 FROM conversation WHERE conversation_id = @conversationId AND ${IS_WITHIN_REACH}`, {
    conversationId,
    personId,
    deviceClassId,
  });
}

/** Nor does the device write by name for those who have a password. */
export function isGuarded(db: Database, personId: string): boolean {
  return db.has(`SELECT 1 WHERE ${HAS_PASSWORD}`, { personId });
}

const peopleIn = (conversation: string, isOfPerson: string, isOfClass: string) => `
  SELECT person_id FROM conversation_person WHERE conversation_id = ${conversation} AND ${isOfPerson}
  UNION SELECT person_id FROM conversation_class JOIN class USING (class_id) JOIN present_member USING (class_id)
    WHERE conversation_id = ${conversation} AND ${isOfClass}
      AND ${WANTS("upper(role)")}
  UNION SELECT parent_id FROM conversation_class JOIN class USING (class_id) JOIN class_student USING (class_id)
    JOIN connected_family ON child_id = person_id
    WHERE conversation_id = ${conversation} AND ${isOfClass}
      AND ${IS_OPEN_TO_FAMILIES} AND ${WANTS("'FAMILY'")}`;

/** Who takes part in a conversation, which the query names by this parameter or column. */
export const membersIn = (conversation = "@conversationId") =>
  peopleIn(conversation, "can_view", "archive_date IS NULL");

/** Also those whose class is archived. */
const READERS = peopleIn("@conversationId", PERSON_READS, CLASS_READS);

export function membersOf(db: Database, conversationId: string): string[] {
  return db.column(membersIn(), { conversationId });
}

export function readersOf(db: Database, conversationId: string): string[] {
  return db.column(READERS, { conversationId });
}

/** Whoever kept it with their class until somebody wrote on. */
export function formerReadersOf(db: Database, conversationId: string): string[] {
  const former = peopleIn("@conversationId", "NOT can_view", "archive_date IS NOT NULL");
  return db.column(`${former} EXCEPT SELECT * FROM (${membersIn()})`, { conversationId });
}

/** Those whom a push reaches: nobody but the author hears of a conversation that has not begun. */
export function audienceOf(
  db: Database,
  { conversation_id, has_begun, author_id }: ConversationRow,
): string[] {
  return has_begun ? readersOf(db, conversation_id) : [author_id];
}

export function isMember(db: Database, personId: string | undefined, conversationId: string): boolean {
  return isAmong(db, membersIn(), personId, conversationId);
}

export function mayRead(db: Database, personId: string | undefined, conversationId: string): boolean {
  return isAmong(db, READERS, personId, conversationId);
}

function isAmong(
  db: Database,
  people: string,
  personId: string | undefined,
  conversationId: string,
): boolean {
  return db.has(
    `SELECT 1 FROM conversation WHERE conversation_id = @conversationId AND ${IS_SHOWN}
       AND EXISTS (SELECT 1 FROM (${people}) WHERE person_id = @personId)`,
    { personId, conversationId },
  );
}

export function isOwner(db: Database, personId: string | undefined, conversationId: string): boolean {
  return db.has(
    `SELECT 1 FROM conversation_person
     WHERE conversation_id = @conversationId AND person_id = @personId AND is_owner AND can_view`,
    { personId, conversationId },
  );
}

/** Archived by hand, or with all the classes that it was written to. For queries that read `conversation`. */
export const IS_ARCHIVED = `(replies_enabled = 0 OR (
  EXISTS (SELECT 1 FROM conversation_class WHERE conversation_class.conversation_id = conversation.conversation_id)
  AND NOT EXISTS (SELECT 1 FROM conversation_class JOIN class USING (class_id)
    WHERE conversation_class.conversation_id = conversation.conversation_id AND archive_date IS NULL)))`;
export const IS_HIDDEN = `EXISTS (SELECT 1 FROM conversation_hidden
  WHERE conversation_hidden.conversation_id = conversation.conversation_id AND person_id = @personId)`;

/** The conversations in which a post was sent, or is about to be. */
export function conversationsHolding(db: Database, itemId: string): string[] {
  return db.column(
    `SELECT conversation_id FROM message WHERE item_id = @itemId
       UNION SELECT conversation_id FROM scheduled_message WHERE item_id = @itemId`,
    { itemId },
  );
}

/** Whether the device of a class may show what its student has made for messages: until it is sent, or if it went where that reaches. */
export function reachesOwnPost(
  db: Database,
  itemId: string,
  viewer: { personId?: string; deviceClassId?: string },
): boolean {
  const conversations = conversationsHolding(db, itemId);
  return !conversations.length || conversations.some((id) => isWithinReach(db, id, viewer));
}

export function hasReceived(db: Database, personId: string, itemId: string, deviceClassId?: string): boolean {
  return conversationsHolding(db, itemId).some(
    (id) => mayRead(db, personId, id) && isWithinReach(db, id, { personId, deviceClassId }),
  );
}
