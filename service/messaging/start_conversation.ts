/*
 * Starts conversations and announcements, and decides beforehand whether the viewer may address
 * everybody named. startConversation checks the message, stores the conversation and its first
 * message in one transaction, and announces them afterwards. Within it, createConversation looks
 * for an earlier attempt with the same temporary id before it checks the recipients and writes any
 * rows. A Refusal thrown on the way ends the attempt. tellOfConversation is for showing readers a
 * conversation that is already stored.
 */
import { audienceOf, membersOf, type ConversationRow } from "../access/conversations";
import { Refusal } from "../graphql/schema";
import { newId } from "../ids";
import { classRow } from "../people/rows";
import type { Service } from "../service";
import { announceMessage, linkedMessage, refuseContent, storeMessage } from "./messages";
import { findPerson, mayLookUp } from "./people";
import { classIdsOf, type ClassRole } from "./places";
import { refuseForeignPost } from "./posts";
import { presentConversation } from "./present_conversation";
import { conversationRow } from "./rows";
import { tellReaders } from "./topics";
import type { ConversationType, Viewer } from "./viewer";

export interface ClassRecipient {
  classId: string;
  roles: ClassRole[];
}

export interface Recipients {
  personRecipients?: string[] | null;
  classRecipients?: ClassRecipient[] | null;
}

/**
 * Both limits are applied after tidying, so repeated ids and the viewer's own don't use them up.
 */
const MOST_PEOPLE = 300;
/** A large school at once. */
const MOST_CLASSES = 500;
export const LONGEST_LABEL = 250;

/** Each person once, without the viewer, and each class once with all its roles. */
export function tidyRecipients(viewer: Viewer, { personRecipients, classRecipients }: Recipients) {
  // Asking for a class once with TEACHER and once with TEACHER and FAMILY gives one entry with
  // both roles. A class for which no role was asked is dropped at the end, and so is neither
  // checked nor stored.
  const roles = new Map<string, Set<ClassRole>>();
  for (const { classId, roles: wanted } of classRecipients ?? []) {
    roles.set(classId, new Set([...(roles.get(classId) ?? []), ...wanted]));
  }
  return {
    people: [...new Set(personRecipients ?? [])].filter((id) => id !== viewer.personId),
    classes: [...roles]
      .map(([classId, wanted]) => ({ classId, roles: [...wanted] }))
      .filter((one) => one.roles.length),
  };
}

/** Whom somebody may write to is the school's to decide, not the page's. */
export function refuseRecipients(viewer: Viewer, recipients: Recipients, isClosedToGroup: boolean): void {
  // Returns quietly if everything is allowed and throws at the first thing that isn't. An empty
  // choice passes here; createConversation refuses it.
  const { people, classes } = tidyRecipients(viewer, recipients);
  if (people.length > MOST_PEOPLE || classes.length > MOST_CLASSES) {
    const words = `Please choose at most ${MOST_PEOPLE} people and ${MOST_CLASSES} classes.`;
    throw new Refusal("InvalidArgument", words, "TooManyRecipients");
  }
  const type: ConversationType = isClosedToGroup ? "ANNOUNCEMENT" : "CONVERSATION";
  for (const personId of people) {
    const person = findPerson(viewer, personId);
    if (!person) throw new Refusal("NotFound", "One of these people has no account any more.");
    if (!mayName(viewer, personId, { type, classes })) {
      // The name is given only to a viewer who may look this person up; an id alone must not
      // reveal whose it is.
      const name = mayLookUp(viewer, personId) ? person.display_name : "one of these people";
      throw new Refusal("NotAllowed", `You can't start this with ${name}.`);
    }
  }
  for (const { classId, roles } of classes) {
    const row = classRow(viewer.db, classId);
    if (!row || row.archive_date)
      throw new Refusal("NotFound", "One of these classes is not in use any more.");
    const places = roles.map((role) => ({ role, class_id: classId, org_id: row.org_id }));
    // Each role is asked by itself, so that a permitted one can't cover for another: with TEACHER
    // allowed and FAMILY not, the class is refused.
    if (!places.every((place) => viewer.typesFor([place]).includes(type))) {
      const name = viewer.places.some((mine) => mine.class_id === classId) ? row.class_name : "this class";
      throw new Refusal("NotAllowed", `You can't start this with everybody in ${name}.`);
    }
  }
}

interface NewConversation extends Recipients {
  isClosedToGroup: boolean;
  label?: string | null;
  tempId?: string | null;
  hasBegun: boolean;
}

/** Within a transaction. The same author and temporary id again give the first conversation. */
export function createConversation(viewer: Viewer, wanted: NewConversation): ConversationRow {
  const { db, service, personId } = viewer;
  const { isClosedToGroup, tempId, hasBegun } = wanted;
  // Comes before the checks, so a repeated request gets its conversation even if the recipients
  // differ or are no longer allowed.
  const started = startedAs(viewer, tempId);
  if (started) return started;
  const { people, classes } = tidyRecipients(viewer, wanted);
  // Also met by somebody who chose only themselves, since tidying removes the viewer.
  if (!people.length && !classes.length) {
    throw new Refusal("InvalidArgument", "Please choose somebody to write to.");
  }
  refuseRecipients(viewer, wanted, isClosedToGroup);
  const conversation_id = newId("conv");
  const now = service.now();
  // A label that is missing or blank is stored as null, and one that is too long is cut, not
  // refused.
  db.put("conversation", {
    conversation_id,
    author_id: personId,
    first_temp_id: tempId,
    has_begun: hasBegun,
    is_closed_to_group: isClosedToGroup,
    create_date: now,
    last_updated: now,
    label: wanted.label?.trim().slice(0, LONGEST_LABEL) || null,
  });
  // The author is always an owner. Others become owners only in an announcement, and only if they
  // teach one of its classes.
  for (const person_id of [personId!, ...people]) {
    const is_owner = person_id === personId || (isClosedToGroup && teachesOneOf(viewer, person_id, classes));
    db.put("conversation_person", { conversation_id, person_id, is_owner });
  }
  for (const { classId, roles } of classes) {
    db.put("conversation_class", { conversation_id, class_id: classId, roles: JSON.stringify(roles) });
  }
  // Has to follow the inserts, because membersOf looks the people up by the stored conversation. A
  // refusal here counts on the surrounding transaction to take the rows back.
  if (!viewer.isStaff) refuseUnread(viewer, conversation_id);
  return conversationRow(db, conversation_id)!;
}

/** Words from somebody blocked are folded. Families and students would wait for an answer; what staff write must arrive. */
function refuseUnread({ db, personId }: Viewer, conversationId: string): void {
  const readers = membersOf(db, conversationId).filter((id) => id !== personId);
  const blockers = new Set(
    db.column("SELECT person_id FROM blocked_person WHERE blocked_person_id = @personId", { personId }),
  );
  // An empty list has to be let through explicitly, as every() is true for it. One reader who
  // hasn't blocked the author is enough: with two of three blocking, the conversation is still
  // made.
  if (!readers.length || !readers.every((id) => blockers.has(id))) return;
  const words = "Your messages are not read there at the moment. Please get in touch in another way.";
  throw new Refusal("NotAllowed", words, "NotReadByAnybody");
}

/** Pages promise whoever adds the teachers of a class with it that these can write in the announcement, too. */
export function teachesOneOf(
  viewer: Viewer,
  personId: string,
  classes: Pick<ClassRecipient, "classId">[],
): boolean {
  // Looks at the places of the person named, not at the viewer's own. Without classes the answer
  // is false.
  const taughtIds = classIdsOf(viewer.placesOf(personId), "TEACHER");
  return classes.some(({ classId }) => taughtIds.includes(classId));
}

/** Also such teachers where their school has them begin no conversations with each other. */
export function mayName(
  viewer: Viewer,
  personId: string,
  { type, classes }: { type: ConversationType; classes: Pick<ClassRecipient, "classId">[] },
): boolean {
  return (
    viewer.typesWith(personId).includes(type) ||
    (type === "ANNOUNCEMENT" && teachesOneOf(viewer, personId, classes))
  );
}

export function startedAs(
  { db, personId }: Viewer,
  tempId: string | null | undefined,
): ConversationRow | undefined {
  // In SQL nothing equals null, so without a temporary id no earlier conversation is found and
  // each request starts a new one.
  return db.get<ConversationRow>(
    "SELECT * FROM conversation WHERE author_id = @personId AND first_temp_id = @tempId",
    { personId, tempId },
  );
}

interface StartConversationInput extends Recipients {
  isClosedToGroup: boolean;
  label?: string | null;
  initialMessageContent?: string | null;
  initialMessageItemId?: string | null;
  initialMessageTempId?: string | null;
  linkedConversationMessageId?: string | null;
}

export function startConversation(viewer: Viewer, input: StartConversationInput) {
  const { db, service, personId } = viewer;
  const { initialMessageTempId: tempId, initialMessageItemId: itemId } = input;
  const content = input.initialMessageContent ?? "";
  // The message is checked before the transaction, so a refusal here leaves nothing to undo.
  refuseContent(db, content, itemId);
  refuseForeignPost(viewer, itemId);
  const linkedMessageId = linkedMessage(viewer, input.linkedConversationMessageId);
  // Together, or a crash in between would leave a conversation that nobody ever gets.
  const { row, isNew } = db.transaction(() => {
    const { conversation_id } = createConversation(viewer, { ...input, tempId, hasBegun: false });
    const message = {
      conversationId: conversation_id,
      authorId: personId!,
      content,
      itemId,
      linkedMessageId,
    };
    // The message carries the same temporary id as the conversation, so both belong to one attempt
    // when a request is repeated.
    return storeMessage(service, { ...message, tempId: tempId ?? undefined });
  });
  // Waits for the transaction, so that nobody hears of a message that was rolled back, and leaves
  // out one that was already stored, so that a repeated request isn't announced twice.
  if (isNew) announceMessage(service, row);
  return { __typename: "StartConversationPayload", conversationId: row.conversation_id, tempId };
}

/** Shows everybody, or these people, the conversation as it is for them now; as a renewal only where their pages hold it. */
export function tellOfConversation(
  service: Service,
  conversationId: string,
  { people, isRenewal = false }: { people?: string[]; isRenewal?: boolean } = {},
): void {
  const row = conversationRow(service.db, conversationId);
  if (!row) return;
  // Only a missing list means the whole audience; an empty one tells nobody.
  const readers = people ?? audienceOf(service.db, row);
  // The update is built from the viewer it is meant for, because what a conversation allows
  // differs from one reader to another.
  tellReaders(service, "conversationUpdates", readers, conversationId, (viewer, latest) => ({
    __typename: "ConversationUpdate",
    conversation: presentConversation(viewer, latest),
    isRenewal,
  }));
}
