/*
 * Answers questions about a conversation from the records passed in: whether it counts as a group,
 * who belongs to it, who has seen a message, which type it has. Nothing here changes a record or
 * keeps state. A connection that is absent counts as empty, so an answer is only as complete as
 * the edges the record holds. Two tables tie the roles of class recipients to member lists and the
 * roles of accounts to those of recipients.
 */
import { getClassIds } from "../../core/account/roles";
import type { AuthUser, Role } from "../../core/records/account";
import { ClassRecipientRole, ConversationType } from "../graphql/enums";
import { DRAFT_ANNOUNCEMENT_ID, DRAFT_CONVERSATION_ID } from "../graphql/placeholder_ids";
import type { ConversationRecord, Message, MessagingClass, PeopleEdge, ReadEdge } from "../graphql/records";

/**
 * Two people and no class are no group; a third person or a single class makes one. A closed
 * conversation is one whatever its size.
 */
export function isGroupConversation(conversation: ConversationRecord): boolean {
  const { isClosedToGroup, peopleConnection, classesConnection } = conversation;
  return (
    isClosedToGroup === true ||
    (peopleConnection?.edges.length ?? 0) > 2 ||
    (classesConnection?.edges.length ?? 0) > 0
  );
}

const MEMBER_IDS = {
  [ClassRecipientRole.Family]: "familyIds",
  [ClassRecipientRole.Student]: "studentIds",
  [ClassRecipientRole.Teacher]: "teacherIds",
} as const;

export function classRoleMemberIds(record: MessagingClass, role: ClassRecipientRole): string[] {
  // A missing list gives an empty array, and empty ids inside a list are dropped.
  return (record[MEMBER_IDS[role]] ?? []).filter((id): id is string => Boolean(id));
}

export function getLastMessage(conversation: ConversationRecord): Message | undefined {
  // Relies on the edges standing newest first.
  return conversation.messagesConnection?.edges[0]?.message;
}

export function isAnnouncementRecipient(conversation: ConversationRecord, personId: string): boolean {
  // Without `ownerIds` everybody counts as a recipient.
  return conversation.isClosedToGroup === true && !conversation.ownerIds?.includes(personId);
}

/**
 * An account role without an entry can be a member by name only, never through a class.
 */
const ROLES_IN_CLASSES: Partial<Record<Role, ClassRecipientRole>> = {
  student: ClassRecipientRole.Student,
  teacher: ClassRecipientRole.Teacher,
  parent: ClassRecipientRole.Family,
};

/** Whether it reached the person, by name or through a class, without being theirs. */
export function isNonOwnerMember(
  conversation?: ConversationRecord,
  user?: AuthUser,
  accountRole?: Role,
): boolean {
  if (!conversation || !user) return false;
  const { peopleConnection, classesConnection, ownerIds } = conversation;
  const role = accountRole && ROLES_IN_CLASSES[accountRole];
  const classIds = getClassIds(user);
  const isMember =
    peopleConnection?.edges.some(({ personId }) => personId === user.person_id) ||
    classesConnection?.edges.some(
      ({ classId, roles }) => role && classIds.includes(classId) && roles.includes(role),
    );
  return Boolean(isMember) && !ownerIds?.includes(user.person_id);
}

/** Who, but its author and that person, has seen the message: the ids of messages sort as text. */
export function getSeenByEdges(
  { peopleConnection, readConnection }: ConversationRecord,
  { id, authorId }: Pick<Message, "id" | "authorId">,
  personId?: string,
): (PeopleEdge | ReadEdge)[] {
  // Whoever stopped at exactly this message has seen it too, hence `>=`; whoever has no
  // `lastSeenMessageId` is left out.
  return [...(peopleConnection?.edges ?? []), ...(readConnection?.edges ?? [])].filter(
    ({ person, lastSeenMessageId }) =>
      person.id !== personId && person.id !== authorId && lastSeenMessageId && lastSeenMessageId >= id,
  );
}

/** To whom a message goes, for the events. */
export function trackingPropertiesOf(conversation: ConversationRecord) {
  const { isClosedToGroup, peopleConnection, classesConnection } = conversation;
  // `||` turns a count of 0 into undefined, the same as for a connection that is absent.
  return {
    messageType: isClosedToGroup ? "announcement" : "conversation",
    personRecipientCount: peopleConnection?.edges.length || undefined,
    classRecipientCount: classesConnection?.edges.length || undefined,
    isStartingNewConversation: false,
  };
}

export function conversationTypeOf(isClosedToGroup?: boolean): ConversationType {
  return isClosedToGroup ? ConversationType.Announcement : ConversationType.Conversation;
}

export function draftIdForConversationType(type: ConversationType): string {
  return type === ConversationType.Announcement ? DRAFT_ANNOUNCEMENT_ID : DRAFT_CONVERSATION_ID;
}
