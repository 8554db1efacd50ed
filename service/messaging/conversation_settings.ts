/*
 * Changes a conversation that already exists: its label, who may answer, who is in it and who owns
 * it, and also what one person keeps for themselves, such as hiding, reading and blocking. A
 * change to the shared conversation passes `permitted`, writes to the database and ends in
 * `changed`, which tells the members and answers the state after the write. A person's own marks
 * need no such permission and answer small payloads instead. Refusals are thrown before the first
 * write, so a refused request leaves nothing half done.
 */
import { audienceOf, readersOf, type ConversationRow } from "../access/conversations";
import { Refusal } from "../graphql/schema";
import { auditorOf, mayAudit, readerOf } from "./audit";
import { tellOfRemoval, visibleConversation } from "./messages";
import { findPerson, mayBlock, mayLookUp } from "./people";
import { mayRemove, permissionsIn, type ConversationPermissions } from "./permissions";
import { isStaffPlace } from "./places";
import { presentConversation } from "./present_conversation";
import { tellOfReader } from "./readers";
import { conversationRow, findMessage } from "./rows";
import {
  LONGEST_LABEL,
  refuseRecipients,
  teachesOneOf,
  tellOfConversation,
  tidyRecipients,
  type ClassRecipient,
  type Recipients,
} from "./start_conversation";
import { tell } from "./topics";
import { publishUnread } from "./unread";
import { Viewer } from "./viewer";

/**
 * An auditor gets the row straight from the table, everybody else by way of `visibleConversation`.
 * The row was read before the caller's change, so it is good for checks but not for the answer.
 */
function permitted(
  viewer: Viewer,
  conversationId: string,
  permission: keyof ConversationPermissions,
): ConversationRow {
  const row = viewer.isAuditor
    ? conversationRow(viewer.db, conversationId)!
    : visibleConversation(viewer, conversationId);
  if (!permissionsIn(viewer, row)[permission]) {
    throw new Refusal("NotAllowed", "You can't change this in this conversation.");
  }
  return row;
}

/** Answers the changed conversation, and shows it to everybody in it. */
function changed(viewer: Viewer, payload: string, conversationId: string) {
  tellOfConversation(viewer.service, conversationId);
  // Read again after the write, and shown to a viewer from `anew()`, because the row from
  // `permitted` still holds the old values.
  const row = conversationRow(viewer.db, conversationId)!;
  return { __typename: payload, conversation: presentConversation(viewer.anew(), row) };
}

export function updateLabel(
  viewer: Viewer,
  { conversationId, label }: { conversationId: string; label: string },
) {
  permitted(viewer, conversationId, "canEditConversationLabel");
  // Blanks at the ends go before the cut, so they don't use up the length. A label of blanks alone
  // becomes an empty string and is stored as null.
  viewer.db.change("conversation", {
    conversation_id: conversationId,
    label: label.trim().slice(0, LONGEST_LABEL) || null,
  });
  return changed(viewer, "UpdateConversationLabelPayload", conversationId);
}

interface TypeInput {
  conversationId: string;
  isClosedToGroup: boolean;
}

export function updateIsClosedToGroup(viewer: Viewer, { conversationId, isClosedToGroup }: TypeInput) {
  const row = permitted(viewer, conversationId, "canEditConversationAudiences");
  // Closing needs `canModerate` on top of the right to edit audiences; opening it again needs only
  // the latter.
  if (isClosedToGroup && !permissionsIn(viewer, row).canModerate) {
    throw new Refusal("NotAllowed", "Only teachers and administrators can make an announcement of it.");
  }
  viewer.db.change("conversation", { conversation_id: conversationId, is_closed_to_group: isClosedToGroup });
  return changed(viewer, "UpdateConversationIsClosedToGroupPayload", conversationId);
}

interface RepliesInput {
  conversationId: string;
  repliesEnabled: boolean;
}

/** Also for administrators who look into the conversation, be they members of it or not. */
export function updateReplies(caller: Viewer, { conversationId, repliesEnabled }: RepliesInput) {
  const reader = readerOf(caller, conversationId);
  const mayAsReader = permissionsIn(reader, conversationRow(caller.db, conversationId)!).canTurnOffReplies;
  // The auditor's view is taken only when the caller can't do it as a reader and may audit.
  // Whoever has neither right stays a reader and is refused by `permitted` below.
  const viewer = !mayAsReader && mayAudit(caller, conversationId) ? auditorOf(caller) : reader;
  permitted(viewer, conversationId, "canTurnOffReplies");
  viewer.db.change("conversation", { conversation_id: conversationId, replies_enabled: repliesEnabled });
  // The switch holds for the whole conversation, so the counts of all its readers are published,
  // not just the caller's.
  publishUnread(viewer.service, ...readersOf(viewer.db, conversationId));
  return changed(viewer, "UpdateConversationRepliesPayload", conversationId);
}

interface VisibilityInput {
  conversationId: string;
  isHidden: boolean;
}

export function updateVisibility(viewer: Viewer, { conversationId, isHidden }: VisibilityInput) {
  const { db, service, personId } = viewer;
  // Called for its check alone; the row isn't needed.
  visibleConversation(viewer, conversationId);
  const mark = { conversation_id: conversationId, person_id: personId };
  // Hidden means that a row for this person and conversation exists. Nothing changes for the
  // others, so only this person's count is published.
  if (isHidden) db.put("conversation_hidden", mark);
  else db.remove("conversation_hidden", mark);
  publishUnread(service, personId!);
  return { __typename: "UpdateConversationVisibilityPayload", isHidden };
}

interface OwnerInput {
  userId: string;
  ownershipRevoked: boolean;
  conversationId: string;
}

/** Somebody must own a conversation, or nobody could manage it. */
export function updateOwner(viewer: Viewer, { userId, ownershipRevoked, conversationId }: OwnerInput) {
  const { db } = viewer;
  permitted(viewer, conversationId, "canEditOwnership");
  const values = { conversationId, userId };
  // Only people named one by one have a row here. Somebody who belongs to the conversation through
  // a class alone is answered with NotFound.
  const isNamed = db.has(
    "SELECT 1 FROM conversation_person WHERE conversation_id = @conversationId AND person_id = @userId",
    values,
  );
  if (!isNamed) throw new Refusal("NotFound", "This person is not in the conversation any more.");
  // Asked only when ownership is given, so it can still be taken from somebody who has no staff
  // place any more.
  if (!ownershipRevoked && !viewer.placesOf(userId).some(isStaffPlace)) {
    throw new Refusal("NotAllowed", "Only teachers and administrators can be added as owners.");
  }
  // An owner who can't view the conversation doesn't count. With owners A and B, where B has lost
  // sight of it, revoking A is refused.
  const hasOthers = db.has(
    `SELECT 1 FROM conversation_person WHERE conversation_id = @conversationId AND is_owner AND can_view
       AND person_id != @userId`,
    values,
  );
  if (ownershipRevoked && !hasOthers) throw new Refusal("NotAllowed", "A conversation needs an owner.");
  db.change("conversation_person", {
    conversation_id: conversationId,
    person_id: userId,
    is_owner: !ownershipRevoked,
  });
  return changed(viewer, "UpdateConversationPersonOwnerPayload", conversationId);
}

interface RecipientsInput extends Recipients {
  conversationId: string;
}

export function addRecipients(viewer: Viewer, input: RecipientsInput) {
  const { db } = viewer;
  const { conversationId } = input;
  const row = permitted(viewer, conversationId, "canEditConversationAudiences");
  refuseRecipients(viewer, input, Boolean(row.is_closed_to_group));
  const { people, classes } = tidyRecipients(viewer, input);
  db.transaction(() => {
    for (const person_id of people) {
      // In a conversation closed to the group, a person who teaches one of the classes added in
      // this same request becomes an owner. Classes that were in it before aren't looked at.
      const writes = row.is_closed_to_group && teachesOneOf(viewer, person_id, classes);
      // Must come before the `put`, which sets `can_view` to 1: after it, `NOT can_view` would
      // find nobody. A person without a row isn't marked.
      db.run(
        `UPDATE conversation_person SET is_let_back = 1
         WHERE conversation_id = @conversationId AND person_id = @person_id AND NOT can_view`,
        { conversationId, person_id },
      );
      const recipient = { conversation_id: conversationId, person_id, can_view: 1 };
      db.put("conversation_person", writes ? { ...recipient, is_owner: 1 } : recipient);
    }
    for (const { classId, roles } of classes) {
      // New roles join the stored ones: FAMILY in the table and STUDENT, FAMILY in the input give
      // FAMILY, STUDENT, each once.
      setRoles(viewer, conversationId, classId, [
        ...new Set([...rolesIn(viewer, conversationId, classId), ...roles]),
      ]);
    }
  });
  return changed(viewer, "AddConversationRecipientsPayload", conversationId);
}

export function removeRecipients(viewer: Viewer, input: RecipientsInput) {
  const { db, service } = viewer;
  const { conversationId } = input;
  const row = permitted(viewer, conversationId, "canEditConversationAudiences");
  // Has to be read before the removal, to be compared with the audience after it.
  const before = audienceOf(db, row);
  const { people, classes } = tidyRecipients(viewer, input);
  // People are checked one by one, classes all together: a single person who may not be removed
  // refuses the whole request.
  if (
    !people.every((id) => mayRemove(viewer, row, id)) ||
    (classes.length && !permissionsIn(viewer, row).canModerate)
  ) {
    const words = "Only teachers and administrators can remove somebody who has written here.";
    throw new Refusal("NotAllowed", words);
  }
  db.transaction(() => {
    for (const personId of people) {
      db.remove("conversation_person", { conversation_id: conversationId, person_id: personId });
    }
    for (const { classId, roles } of classes) {
      // FAMILY and STUDENT less STUDENT leaves FAMILY. If nothing is left, `setRoles` removes the
      // class.
      const left = rolesIn(viewer, conversationId, classId).filter((role) => !roles.includes(role));
      setRoles(viewer, conversationId, classId, left);
    }
  });
  // Somebody removed by name may still belong through a class. They are in both audiences then,
  // and aren't told that they lost the conversation.
  const after = new Set(audienceOf(db, row));
  tellOfRemoval(
    service,
    row,
    before.filter((personId) => !after.has(personId)),
  );
  return changed(viewer, "RemoveConversationRecipientsPayload", conversationId);
}

/**
 * A class that isn't in the conversation has no row and reads as an empty list, so callers needn't
 * tell the two apart.
 */
function rolesIn({ db }: Viewer, conversationId: string, classId: string): ClassRecipient["roles"] {
  const row = db.get<{ roles: string }>(
    "SELECT roles FROM conversation_class WHERE conversation_id = @conversationId AND class_id = @classId",
    { conversationId, classId },
  );
  return JSON.parse(row?.roles ?? "[]") as ClassRecipient["roles"];
}

/**
 * Replaces the whole list, so callers pass all the roles that shall remain. An empty list is not
 * stored: the row goes instead.
 */
function setRoles(
  { db }: Viewer,
  conversation_id: string,
  class_id: string,
  roles: ClassRecipient["roles"],
): void {
  if (roles.length) db.put("conversation_class", { conversation_id, class_id, roles: JSON.stringify(roles) });
  else {
    db.remove("conversation_class", { conversation_id, class_id });
  }
}

interface ReadStatusInput {
  conversationId: string;
  lastSeenMessageId: string;
}

export function updateReadStatus(viewer: Viewer, { conversationId, lastSeenMessageId }: ReadStatusInput) {
  const { db, service, personId } = viewer;
  const row = visibleConversation(viewer, conversationId);
  const message = findMessage(db, lastSeenMessageId);
  // Covers two cases at once: a message that wasn't found gives undefined here, which differs from
  // the id just as another conversation's does.
  if (message?.conversation_id !== conversationId) {
    throw new Refusal("NotFound", "There is no such message in this conversation.");
  }
  const values = { conversation_id: conversationId, person_id: personId };
  const seen = db.count(
    "SELECT last_seen_number FROM conversation_read WHERE conversation_id = @conversation_id AND person_id = @person_id",
    values,
  );
  // Another device of theirs may have read further.
  if (message.number > seen) {
    db.put("conversation_read", { ...values, last_seen_number: message.number, seen_date: service.now() });
    tellOfReader(service, row, personId!);
    publishUnread(service, personId!);
  }
  // Repeats what the caller sent, even if nothing was written: with 5 seen and message 3 sent, 5
  // stays in the table and the answer names message 3.
  const readStatusEdge = { conversationId, personId, lastSeenMessageId };
  return { __typename: "UpdateConversationReadStatusPayload", readStatusEdge };
}

export function updateBlockStatus(
  viewer: Viewer,
  { userId, isBlocked }: { userId: string; isBlocked: boolean },
) {
  const { db, service, personId } = viewer;
  const values = { person_id: personId, blocked_person_id: userId };
  if (!findPerson(viewer, userId)) throw new Refusal("NotFound", "There is no such person.");
  // Both are told of it: nobody may tell strangers anything.
  if (isBlocked && !(mayLookUp(viewer, userId) && mayBlock(viewer, userId))) {
    throw new Refusal("NotAllowed", "You can't block this person.");
  }
  // The check above is for blocking only, so a block can be lifted even when the person could not
  // be blocked now.
  if (isBlocked) db.put("blocked_person", { ...values, block_date: service.now() });
  // Blocking counts as a change even when repeated. Unblocking counts only if a row went, so
  // nobody hears of a block that wasn't there.
  const isChanged = isBlocked || db.remove("blocked_person", values) > 0;
  const edge = { __typename: "BlockUserEdge", personId, blockedPersonId: userId, isBlocking: isBlocked };
  if (isChanged) tell(service, "blockStatus", [personId!, userId], () => edge);
  return { __typename: "BlockUserPayload", isBlocked, blockUserEdge: edge };
}
