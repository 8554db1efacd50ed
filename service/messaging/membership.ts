import { mayRead, membersIn, type ConversationRow } from "../access/conversations";
import type { Database } from "../database/database";
import { personRow, type ClassRow } from "../people/rows";
import type { Service } from "../service";
import { tellOfRemoval } from "./messages";
import { classIdsOf, isStaffPlace, lastingPlacesOf, orgIdsOf } from "./places";
import { conversationRow } from "./rows";
import { tellOfConversation } from "./start_conversation";
import { publishUnread } from "./unread";

/** Milliseconds that one round may take: a school that imports its students must not hold up everybody else. */
const PATIENCE = 30;
/** Somebody who is new in a class gets what stands on the first page of the list. */
const NEWEST = 15;

interface PlaceChange {
  person_id: string;
  /** A class, a school or a district. */
  place_id: string;
}

/**
 * Follows people who come to classes and leave them, whatever part of Kivora has moved them. Conversations with whole
 * classes do so by themselves, and only the pages must be told; people who were named one by one lose a conversation
 * when they have no class and no school in common with it any more.
 */
export function followMembership(service: Service): void {
  const { db } = service;
  const start = performance.now();
  // Most people of a large import have no conversation yet.
  db.run(
    `DELETE FROM place_change WHERE place_id NOT IN (SELECT class_id FROM conversation_class)
       AND person_id NOT IN (SELECT person_id FROM conversation_person)`,
  );
  const changedIds = new Set<string>();
  // One each time, however busy the machine is.
  do {
    const change = db.get<PlaceChange>("SELECT * FROM place_change LIMIT 1");
    if (!change) break;
    const { person_id: personId, place_id: placeId } = change;
    const conversationIds = db.transaction(() => {
      db.remove("place_change", { ...change });
      const changed = changeViews(db, personId, placeId);
      for (const id of changed) changedIds.add(id);
      passOn(db, personId, placeId);
      return [...changed, ...conversationsOfClass(db, placeId)];
    });
    for (const conversationId of new Set(conversationIds)) {
      const row = conversationRow(db, conversationId)!;
      if (!mayRead(db, personId, conversationId)) tellOfRemoval(service, row, [personId]);
      else tellOfConversation(service, conversationId, { people: [personId] });
    }
    if (conversationIds.length) publishUnread(service, personId);
    tellTeachers(service, personId, placeId, changedIds);
  } while (performance.now() - start < PATIENCE);
  // The others see who still reads what they write: once for all who have come or gone together.
  for (const id of changedIds) {
    const isOfClass = db.has("SELECT 1 FROM conversation_class WHERE conversation_id = @id", { id });
    if (!isOfClass) tellOfConversation(service, id, { isRenewal: true });
  }
}

function conversationsOfClass(db: Database, classId: string): string[] {
  return db.column(
    `SELECT conversation_id FROM conversation_class JOIN conversation USING (conversation_id)
       WHERE class_id = @classId AND has_begun ORDER BY last_updated DESC LIMIT ${NEWEST}`,
    { classId },
  );
}

/**
 * When a class is archived, students and families may keep their place in these, by another class or child, and no longer be able to
 * write to its teachers. Only they and those teachers hear of it: all colleagues of a large school may be in the same conversation.
 */
function tellTeachers(service: Service, personId: string, classId: string, toldIds: Set<string>): void {
  const { db } = service;
  const teachers = db.column("SELECT person_id FROM class_teacher WHERE class_id = @classId", { classId });
  if (!teachers.length || teachers.includes(personId)) return;
  const conversationIds = db.column(
    `SELECT conversation_id FROM conversation_person AS own JOIN conversation USING (conversation_id)
       WHERE own.person_id = @personId AND EXISTS (
         SELECT 1 FROM conversation_person AS named JOIN class_teacher USING (person_id)
         WHERE named.conversation_id = own.conversation_id AND class_id = @classId)
       ORDER BY last_updated DESC LIMIT ${NEWEST}`,
    { personId, classId },
  );
  for (const id of conversationIds) {
    if (!toldIds.has(id))
      tellOfConversation(service, id, { people: [personId, ...teachers], isRenewal: true });
  }
}

/** The last message before the first of others that nobody who has led the conversation has read. */
const SETTLED = `ifnull((SELECT min(number) - 1 FROM message
  WHERE message.conversation_id = conversation.conversation_id AND number > (
    SELECT max(max(ifnull(last_seen_number, 0), ifnull(settled_number, 0)))
    FROM conversation_person AS leader LEFT JOIN conversation_read USING (conversation_id, person_id)
    WHERE leader.conversation_id = conversation.conversation_id AND is_owner)
  AND author_id NOT IN (SELECT person_id FROM conversation_person AS leader
    WHERE leader.conversation_id = conversation.conversation_id AND is_owner)), last_number)`;

/**
 * Families go on writing below what a teacher has written to their class. So once none of its owners teaches there any more, it
 * belongs to the class's teachers, and where an administrator has taken over, to whoever comes after them, too. All else stays with
 * whom it was: announcements, where only owners write, what went to people by name, what families have written, and what the
 * office has, to several classes or while its administrators didn't teach there.
 */
function passOn(db: Database, personId: string, classId: string): void {
  const values = { classId, personId };
  const hasTaught =
    // They may have left with their account.
    !personRow(db, personId) ||
    db.has(
      "SELECT 1 FROM class_member WHERE class_id = @classId AND person_id = @personId AND role = 'teacher'",
      values,
    );
  if (!hasTaught) return;
  const hasOwner = (condition: string) => `EXISTS (SELECT 1 FROM conversation_person AS owner
    WHERE owner.conversation_id = conversation.conversation_id AND is_owner AND ${condition})`;
  // What is new to those who read it already stays so.
  const newOwners = db.run(
    `INSERT INTO conversation_person (conversation_id, person_id, is_owner, settled_number)
     SELECT conversation_id, person_id, 1,
       iif(class_teacher.person_id IN (${membersIn("conversation.conversation_id")}), 0, ${SETTLED})
     FROM conversation_class JOIN conversation USING (conversation_id) JOIN class_teacher USING (class_id)
     WHERE class_id = @classId AND NOT is_closed_to_group
       AND (author_id NOT IN (SELECT person_id FROM person) OR EXISTS (SELECT 1 FROM class_member AS place
         WHERE place.class_id = @classId AND place.person_id = author_id AND role = 'teacher'
           AND create_date BETWEEN iif(is_guest, place.join_date, 0) AND ifnull(leave_date, create_date)))
       AND NOT ${hasOwner(`owner.person_id IN (SELECT person_id FROM class_member
         WHERE class_id = @classId AND role = 'teacher' AND leave_date IS NULL AND is_guest IS NOT 1)`)}
       AND NOT ${hasOwner("owner.person_id = class_teacher.person_id AND can_view")}
       AND NOT (author_id IN (SELECT person_id FROM person_role WHERE role IN ('org_admin', 'district_admin'))
         AND EXISTS (SELECT 1 FROM conversation_class AS other
           WHERE other.conversation_id = conversation.conversation_id AND other.class_id != @classId))
     ON CONFLICT DO UPDATE SET is_owner = 1, can_view = 1`,
    { classId },
  );
  if (!newOwners) return;
  db.run(
    `INSERT INTO place_change (person_id, place_id)
       SELECT person_id, class_id FROM class_teacher WHERE class_id = @classId ON CONFLICT DO NOTHING`,
    { classId },
  );
}

/**
 * Answers the conversations in which the person takes part from now on, or no longer. Teachers keep those with people who have
 * gone, and lose those of a class or school when they go themselves.
 */
function changeViews(db: Database, personId: string, placeId: string): string[] {
  const places = lastingPlacesOf(db, personId);
  const [schools, classes] = [orgIdsOf(places), classIdsOf(places)];
  const isStaff =
    places.some(isStaffPlace) ||
    // It may have ended for the summer.
    db.has("SELECT 1 FROM class_teacher WHERE person_id = @personId", { personId });
  const leftSchools = db
    .column(
      `SELECT org_id FROM class WHERE class_id = @placeId AND org_id IS NOT NULL AND (archive_date IS NULL
         OR NOT EXISTS (SELECT 1 FROM class_teacher WHERE class_id = @placeId AND person_id = @personId))
       UNION ALL SELECT org_id FROM org WHERE @placeId IN (org_id, district_id)`,
      { placeId, personId },
    )
    .filter((id) => !schools.includes(id));
  const leftClasses = db
    .column("SELECT class_id FROM class WHERE class_id = @placeId AND archive_date IS NULL", { placeId })
    .filter((id) => !classes.includes(id));
  // What was written there by then is no longer theirs because they are at the school, unless they administer it.
  const leaveDates = new Map(
    db
      .all<{ class_id: string; org_id: string | null; leave_date: number }>(
        `SELECT class_id, org_id, leave_date FROM class_member JOIN class USING (class_id)
         WHERE person_id = @personId AND role = 'teacher' AND leave_date IS NOT NULL`,
        { personId },
      )
      .filter(({ org_id }) => !orgIdsOf(places, "ADMIN").includes(org_id!))
      .map(({ class_id, leave_date }) => [class_id, leave_date]),
  );
  return db
    .all<{ conversation_id: string; can_view: number; is_handed_over: 0 | 1 }>(
      // What came to them with a class goes with it, but stays when nobody has that any more.
      `SELECT conversation_id, can_view, settled_number IS NOT NULL AND is_let_back IS NULL
         AND (NOT can_view OR conversation_id IN (SELECT conversation_id FROM conversation_class))
         AND conversation_id NOT IN (
           SELECT conversation_id FROM conversation_class JOIN class_teacher USING (class_id)
           WHERE class_teacher.person_id = @personId) AS is_handed_over
       FROM conversation_person WHERE person_id = @personId`,
      { personId },
    )
    .filter(({ conversation_id: id, can_view, is_handed_over }) => {
      const canView =
        !is_handed_over &&
        ((isStaff && Boolean(can_view) && !isConnected(db, personId, id, leftSchools, leftClasses)) ||
          isConnected(db, personId, id, schools, classes, leaveDates));
      if (canView === Boolean(can_view)) return false;
      db.change("conversation_person", { conversation_id: id, person_id: personId, can_view: canView });
      return true;
    })
    .map(({ conversation_id }) => conversation_id);
}

/** Whether the conversation belongs to one of these schools and classes, by its own classes or by whoever leads it. */
function isConnected(
  db: Database,
  personId: string,
  conversationId: string,
  orgIds: string[],
  classIds: string[],
  leaveDates = new Map<string, number>(),
): boolean {
  if (!orgIds.length && !classIds.length) return false;
  const isAt = (orgId: string | null, classId: string | null) =>
    orgIds.includes(orgId!) || classIds.includes(classId!);
  const classes = db.all<Pick<ClassRow, "class_id" | "org_id"> & Pick<ConversationRow, "create_date">>(
    `SELECT class_id, org_id, conversation.create_date FROM conversation_class
     JOIN class USING (class_id) JOIN conversation USING (conversation_id) WHERE conversation_id = @conversationId`,
    { conversationId },
  );
  const isFormer = ({ class_id, create_date }: (typeof classes)[number]) =>
    create_date < (leaveDates.get(class_id) ?? 0) && !classIds.includes(class_id);
  if (classes.some((one) => isAt(one.org_id, one.class_id) && !isFormer(one))) return true;
  if (classes.some(isFormer)) return false;
  const others = db.all<{ person_id: string; is_owner: number }>(
    `SELECT person_id, is_owner FROM conversation_person
     WHERE conversation_id = @conversationId AND person_id != @personId ORDER BY is_owner DESC`,
    { conversationId, personId },
  );
  const leaders = others.filter(({ is_owner }) => is_owner);
  return (leaders.length ? leaders : others).some(({ person_id }) =>
    lastingPlacesOf(db, person_id).some(({ org_id, class_id }) => isAt(org_id, class_id)),
  );
}
