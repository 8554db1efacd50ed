import { isMember } from "../access/conversations";
import type { Database } from "../database/database";
import type { Service } from "../service";
import { tellOfRemoval } from "./conversation_settings";
import { classIdsOf, isStaffPlace, orgIdsOf, placesOf, type Place } from "./places";
import { presentConversation } from "./present_conversation";
import { conversationRow } from "./rows";
import { tell } from "./topics";
import type { Viewer } from "./viewer";

/** Milliseconds that one round may take: a school that imports its students must not hold up everybody else. */
const PATIENCE = 30;
/** Somebody who is new in a class gets what stands on the first page of the list. */
const NEWEST = 15;

interface MembershipChange {
  person_id: string;
  class_id: string;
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
    `DELETE FROM membership_change WHERE class_id NOT IN (SELECT class_id FROM conversation_class)
       AND person_id NOT IN (SELECT person_id FROM conversation_person)`,
  );
  while (performance.now() - start < PATIENCE) {
    const change = db.get<MembershipChange>("SELECT * FROM membership_change LIMIT 1");
    if (!change) return;
    const { person_id: personId, class_id } = change;
    const conversationIds = db.transaction(() => {
      db.remove("membership_change", { ...change });
      return [...changeViews(db, personId), ...conversationsOfClass(db, class_id)];
    });
    for (const conversationId of new Set(conversationIds)) {
      const row = conversationRow(db, conversationId)!;
      if (!isMember(db, personId, conversationId)) tellOfRemoval(service, row, [personId]);
      else {
        const present = (viewer: Viewer) => ({
          __typename: "ConversationUpdate",
          conversation: presentConversation(viewer, row),
        });
        tell(service, "conversationUpdates", [personId], present, conversationId);
      }
    }
  }
}

function conversationsOfClass(db: Database, classId: string): string[] {
  return db.column(
    `SELECT conversation_id FROM conversation_class JOIN conversation USING (conversation_id)
       WHERE class_id = @classId AND has_begun ORDER BY last_updated DESC LIMIT ${NEWEST}`,
    { classId },
  );
}

/** Answers the conversations that the person sees from now on, or no longer. */
function changeViews(db: Database, personId: string): string[] {
  const places = placesOf(db, personId);
  const isStaff = places.some(isStaffPlace);
  return db
    .all<{ conversation_id: string; can_view: number }>(
      "SELECT conversation_id, can_view FROM conversation_person WHERE person_id = @personId",
      { personId },
    )
    .filter(({ conversation_id, can_view }) => {
      const canView = isStaff || isConnected(db, places, personId, conversation_id);
      if (canView === Boolean(can_view)) return false;
      db.run(
        `UPDATE conversation_person SET can_view = @canView
         WHERE conversation_id = @conversation_id AND person_id = @personId`,
        { canView, conversation_id, personId },
      );
      return true;
    })
    .map(({ conversation_id }) => conversation_id);
}

/** Whether the person shares a class or school with its classes, or with whoever leads it. */
function isConnected(db: Database, mine: Place[], personId: string, conversationId: string): boolean {
  const classIds = db.column(
    "SELECT class_id FROM conversation_class WHERE conversation_id = @conversationId",
    { conversationId },
  );
  if (classIds.some((classId) => classIdsOf(mine).includes(classId))) return true;
  const others = db.all<{ person_id: string; is_owner: number }>(
    `SELECT person_id, is_owner FROM conversation_person
     WHERE conversation_id = @conversationId AND person_id != @personId ORDER BY is_owner DESC`,
    { conversationId, personId },
  );
  const leaders = others.filter(({ is_owner }) => is_owner);
  return (leaders.length ? leaders : others).some(({ person_id }) => {
    const theirs = placesOf(db, person_id);
    return (
      classIdsOf(theirs).some((id) => classIdsOf(mine).includes(id)) ||
      orgIdsOf(theirs).some((id) => orgIdsOf(mine).includes(id))
    );
  });
}
