import { isMember, isOwner, type ConversationRow } from "../access/conversations";
import type { Database } from "../database/database";
import { classRow } from "../people/rows";
import { classIdsOf, type ClassRole } from "./places";
import type { MessageRow } from "./rows";
import type { Viewer } from "./viewer";

/** What the viewer may do in a conversation that they see. All changes ask here, and the pages are told. */
export interface ConversationPermissions {
  canAccessInfoDrawer: boolean;
  canTurnOffReplies: boolean;
  canReply: boolean;
  canEditConversationLabel: boolean;
  canEditConversationAudiences: boolean;
  canEditOwnership: boolean;
  canModerate: boolean;
  canUpdateReadStatus: boolean;
  canViewMessageHistory: boolean;
  canViewArchivedFreeClassWarning: boolean;
  canScheduleMessage: boolean;
}

export function permissionsIn(viewer: Viewer, row: ConversationRow): ConversationPermissions {
  return viewer.once(`permissions ${row.conversation_id}`, () => {
    const { db, personId, isAuditor, isStaff } = viewer;
    const isTheirs = !isAuditor && isOwner(db, personId, row.conversation_id);
    const isOfArchivedClass = archivedClassOf(db, row.conversation_id) !== undefined;
    const isOpen = Boolean(row.replies_enabled) && !isOfArchivedClass && !hasLeft(viewer, row);
    const canChange = isTheirs && isOpen;
    const size = sizeOf(db, row);
    // What only a teacher gets who has left the class can't be answered, and those who teach it now never hear of it.
    const isHeard =
      size === Infinity ||
      othersIn(db, row, personId).some((id) => !hasLeft(viewer.as(id), row) && !hasEnded(viewer, id));
    return {
      canAccessInfoDrawer: true,
      canTurnOffReplies: (isAuditor || (isTheirs && isStaff)) && !isOfArchivedClass,
      canReply:
        !isAuditor &&
        isOpen &&
        isHeard &&
        (!row.is_closed_to_group || isTheirs) &&
        isMember(db, personId, row.conversation_id) &&
        !isShutOut(db, personId, row, size <= 2),
      canEditConversationLabel: canChange,
      // Nobody else may be let into what two people have written to each other.
      canEditConversationAudiences: canChange && (Boolean(row.is_closed_to_group) || size > 2),
      canEditOwnership: canChange,
      canModerate: !isAuditor && moderates(viewer, row.conversation_id),
      canUpdateReadStatus: !isAuditor,
      canViewMessageHistory: isAuditor || (isTheirs && isStaff),
      canViewArchivedFreeClassWarning: isOfArchivedClass,
      canScheduleMessage: canChange && isHeard && isStaff,
    };
  });
}

/**
 * Whether the viewer owns it as one of the staff, also in the summer, when all their classes may be archived. Families and
 * students own what they have begun, and could silence its teachers otherwise.
 */
function moderates(viewer: Viewer, conversationId: string): boolean {
  const { db, personId } = viewer;
  return viewer.once(
    `moderates ${conversationId}`,
    () =>
      isOwner(db, personId, conversationId) &&
      (viewer.isStaff || db.has("SELECT 1 FROM class_teacher WHERE person_id = @personId", { personId })),
  );
}

/** Whether the viewer may take this person out: those who don't moderate only take back whoever hasn't written yet. */
export function mayRemove(viewer: Viewer, row: ConversationRow, personId: string): boolean {
  const { canEditConversationAudiences, canModerate } = permissionsIn(viewer, row);
  return (
    canEditConversationAudiences &&
    (canModerate ||
      !viewer.db.has(
        "SELECT 1 FROM message WHERE conversation_id = @conversation_id AND author_id = @personId",
        { conversation_id: row.conversation_id, personId },
      ))
  );
}

/** Where no teacher can answer any more, families and students may still write to each other. */
export function reachesStaff(viewer: Viewer, row: ConversationRow): boolean {
  const { db } = viewer;
  if (sizeOf(db, row) === Infinity) return true;
  const staff = db.column(
    `SELECT person_id FROM conversation_person AS named
     WHERE conversation_id = @conversation_id AND can_view AND (
       EXISTS (SELECT 1 FROM class_teacher WHERE class_teacher.person_id = named.person_id)
       OR EXISTS (SELECT 1 FROM person_role WHERE person_role.person_id = named.person_id AND scope_id != ''))`,
    { conversation_id: row.conversation_id },
  );
  // Whoever has left one class may teach another child of the reader's.
  return staff.some(
    (id) => (!hasLeft(viewer.as(id), row) && !hasEnded(viewer, id)) || mayStillWrite(viewer, id),
  );
}

/**
 * Teachers who were taken out of a class may read on what also went to others. They write to its people no more, unless one
 * could still begin to write to the other. Nor do administrators write on to whole classes who no longer are.
 */
function hasLeft(viewer: Viewer, { conversation_id, author_id }: ConversationRow): boolean {
  const { db, personId } = viewer;
  const left = viewer.once("classes that they taught", () => {
    const taught = db.column(
      "SELECT class_id FROM class_member WHERE person_id = @personId AND role = 'teacher' AND leave_date IS NOT NULL",
      { personId },
    );
    // Some have a child there.
    return JSON.stringify(taught.filter((id) => !classIdsOf(viewer.places).includes(id)));
  });
  const values = { conversation_id, left, personId, isAuthor: author_id === personId };
  if (left === "[]" && !values.isAuthor) return false;
  const classes = db.all<{ class_id: string; org_id: string | null; roles: string }>(
    `SELECT class_id, org_id, roles FROM conversation_class JOIN class USING (class_id)
     WHERE conversation_id = @conversation_id AND (class_id IN (SELECT value FROM json_each(@left))
       OR (@isAuthor AND archive_date IS NULL AND roles != '["TEACHER"]'))`,
    values,
  );
  const isClosed = classes.some(({ roles, ...place }) =>
    (JSON.parse(roles) as ClassRole[]).some((role) => !viewer.typesFor([{ role, ...place }]).length),
  );
  if (isClosed || left === "[]") return isClosed;
  const people = db.column(
    `SELECT person_id FROM conversation_person AS named
     WHERE conversation_id = @conversation_id AND person_id != @personId AND can_view AND (
       EXISTS (SELECT 1 FROM class_student
         WHERE class_student.person_id = named.person_id AND class_id IN (SELECT value FROM json_each(@left)))
       OR EXISTS (SELECT 1 FROM connected_family JOIN class_student ON class_student.person_id = child_id
         WHERE parent_id = named.person_id AND class_id IN (SELECT value FROM json_each(@left))))`,
    values,
  );
  return people.some((id) => !mayStillWrite(viewer, id));
}

/** Whether all that they had in common, as a teacher and somebody of their class, is archived. */
function hasEnded(viewer: Viewer, id: string): boolean {
  const hasTaught = (teacherId: string | undefined, otherId: string | undefined) =>
    viewer.db.has(
      `SELECT 1 FROM class_teacher AS teacher JOIN class USING (class_id) JOIN class_student AS student USING (class_id)
       WHERE teacher.person_id = @teacherId AND archive_date IS NOT NULL AND student.person_id IN (
         SELECT @otherId UNION SELECT child_id FROM connected_family WHERE parent_id = @otherId)`,
      { teacherId, otherId },
    );
  return viewer.once(
    `ended with ${id}`,
    () => !mayStillWrite(viewer, id) && (hasTaught(viewer.personId, id) || hasTaught(id, viewer.personId)),
  );
}

/** Whether one could begin to write to the other today, if only by an announcement to their class. */
function mayStillWrite(viewer: Viewer, id: string): boolean {
  const reaches = (one: Viewer, otherId: string) => one.typesFor(one.placesOf(otherId)).length > 0;
  return id !== viewer.personId && (reaches(viewer, id) || reaches(viewer.as(id), viewer.personId!));
}

/** The first of the classes that a conversation was written to, once all of them are archived. */
export function archivedClassOf(db: Database, conversationId: string): string | undefined {
  const classes = db.all<{ class_id: string; archive_date: number | null }>(
    `SELECT class_id, archive_date FROM conversation_class JOIN class USING (class_id)
     WHERE conversation_id = @conversationId ORDER BY conversation_class.rowid`,
    { conversationId },
  );
  const isArchived = classes.length > 0 && classes.every(({ archive_date }) => archive_date !== null);
  return isArchived ? classRow(db, classes[0]!.class_id)!.class_name : undefined;
}

/** How many people a conversation names. A whole class is more than any of them. */
function sizeOf(db: Database, { conversation_id }: ConversationRow): number {
  const named = "SELECT count(*) FROM conversation_person WHERE conversation_id = @conversation_id";
  const whole = "SELECT 1 FROM conversation_class WHERE conversation_id = @conversation_id";
  return db.has(whole, { conversation_id }) ? Infinity : db.count(named, { conversation_id });
}

/** Who else reads it. Some may have left, or have deleted their account. */
function othersIn(
  db: Database,
  { conversation_id }: ConversationRow,
  personId: string | undefined,
): string[] {
  return db.column(
    `SELECT person_id FROM conversation_person
     WHERE conversation_id = @conversation_id AND person_id IS NOT @personId AND can_view`,
    { conversation_id, personId },
  );
}

/** Somebody who is blocked reads on, but can't answer whoever has blocked them. */
function isShutOut(
  db: Database,
  personId: string | undefined,
  row: ConversationRow,
  isBetweenTwo: boolean,
): boolean {
  const { conversation_id, author_id } = row;
  return db.has(
    `SELECT 1 FROM blocked_person WHERE blocked_person_id = @personId AND (person_id = @author_id
       OR (@isBetweenTwo AND person_id IN (
         SELECT person_id FROM conversation_person WHERE conversation_id = @conversation_id)))`,
    { personId, author_id, conversation_id, isBetweenTwo },
  );
}

/** Readers of an announcement see its owners, not each other. */
export function seesEverybody(viewer: Viewer, row: ConversationRow): boolean {
  return (
    viewer.isAuditor ||
    !row.is_closed_to_group ||
    viewer.once(`owns ${row.conversation_id}`, () => isOwner(viewer.db, viewer.personId, row.conversation_id))
  );
}

export function permissionsOn(viewer: Viewer, message: MessageRow, conversation: ConversationRow) {
  if (viewer.isAuditor || message.is_removed) return { canEdit: false, canRemove: false };
  // On the device of a class, anybody could pick the name of somebody with a way in of their own.
  const isTheirs = message.author_id === viewer.personId && !viewer.isGuarded;
  return {
    canEdit: isTheirs && permissionsIn(viewer, conversation).canReply,
    canRemove: isTheirs || (!viewer.isGuarded && moderates(viewer, message.conversation_id)),
  };
}

/** The classes that all members share. */
export function commonClassIds(viewer: Viewer, conversationId: string): string[] {
  const { db } = viewer;
  const wholeClasses = db.column(
    "SELECT class_id FROM conversation_class WHERE conversation_id = @conversationId",
    { conversationId },
  );
  if (wholeClasses.length > 1) return [];
  const candidates = wholeClasses.length ? wholeClasses : classIdsOf(viewer.places);
  return candidates.filter(
    (classId) =>
      !db.has(
        `SELECT 1 FROM conversation_person AS named WHERE conversation_id = @conversationId
           AND NOT EXISTS (SELECT 1 FROM present_member
             WHERE class_id = @classId AND person_id = named.person_id)
           AND NOT EXISTS (SELECT 1 FROM connected_family JOIN present_member ON person_id = child_id
             WHERE parent_id = named.person_id AND class_id = @classId)`,
        { conversationId, classId },
      ),
  );
}
