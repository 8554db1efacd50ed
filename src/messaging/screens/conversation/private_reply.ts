import { accountStore } from "../../../core/account/account_store";
import type { Conversation } from "../../conversations/conversation";
import { isLastMessage } from "../../conversations/conversation_loading";
import { retrieveEstablishedDirectConversation } from "../../conversations/new_conversation";
import { draftOf } from "../../drafts/draft";
import { firstReplies } from "../../drafts/draft_storage";
import { isReplyDraftId, REPLY_DRAFT_ID } from "../../graphql/placeholder_ids";
import type { ConversationRecord, Message, Person } from "../../graphql/records";
import { draftRecipients } from "../../people/draft_recipients";
import { mayWriteTo, peopleCache } from "../../people/people_cache";

/**
 * An open conversation has come with its people, and knows whom of them the reader may write to. Whoever else wrote there is asked
 * for, which takes a while and may fail.
 */
function personIn(
  { peopleConnection }: ConversationRecord,
  personId: string | undefined,
): Person | undefined {
  const member = peopleConnection?.edges.find((edge) => edge.personId === personId)?.person;
  return member?.canMessageUserForType ? member : peopleCache.getCachedPerson(personId)?.person;
}

/** Whether the reader may write to somebody in this announcement alone. */
export function canReplyPrivately(conversation: ConversationRecord, personId: string | undefined): boolean {
  const person = personIn(conversation, personId);
  const ownId = accountStore.authUser?.person_id;
  return (
    conversation.isClosedToGroup === true &&
    !conversation.isArchived &&
    ownId !== undefined &&
    person !== undefined &&
    person.id !== ownId &&
    mayWriteTo(person)
  );
}

/** Whether any of those whom the reader sees there takes an answer. */
export function takesPrivateReplies(conversation: ConversationRecord): boolean {
  const people = conversation.peopleConnection?.edges ?? [];
  return people.some(({ personId }) => canReplyPrivately(conversation, personId));
}

/** Where a private answer to somebody begins as long as there is no conversation of the two. */
const firstReplyTo = (personId: string) => `${REPLY_DRAFT_ID}.${personId}`;

/** With whom it would begin, as if it had. */
export function replyConversation(draftId: string): ConversationRecord | undefined {
  const people = draftOf(draftId).personRecipients;
  if (!people.length) return undefined;
  const edges = people.map((person) => ({ personId: person.id, person }));
  return { id: draftId, author: people[0], peopleConnection: { edges } };
}

/**
 * What somebody has begun to answer, and what a page that has ended couldn't send. They stand in the list of conversations, unless
 * they go on in one that is there.
 */
export function begunReplies(): string[] {
  const ownId = accountStore.authUser?.person_id ?? "";
  return firstReplies(ownId).filter((id) => {
    const other = replyConversation(id)?.author?.id;
    if (!other || !draftRecipients.of(id).hasContent) return false;
    return !retrieveEstablishedDirectConversation(ownId, other);
  });
}

/** The other one may have written first: then a first answer to them goes on in the conversation that has begun. */
export function takeFirstReply(conversation: Conversation): void {
  const { id, peopleConnection } = conversation;
  const ownId = accountStore.authUser?.person_id ?? "";
  const [other, ...others] = peopleConnection?.edges.filter(({ personId }) => personId !== ownId) ?? [];
  if (!other || others.length) return;
  const begun = draftOf(firstReplyTo(other.personId));
  if (begun.isEmpty || retrieveEstablishedDirectConversation(ownId, other.personId)?.id !== id) return;
  // With it the conversation has begun, and the browser died before it could store that.
  if (isLastMessage(conversation, begun)) return begun.clear();
  const draft = draftOf(id);
  draft.add(begun);
  if (!draft.replyTo) draft.write({ replyTo: begun.replyTo });
  begun.clear();
}

/** Begins an answer to the message, and tells in which conversation: an old one of the two, or a new one. */
export function beginPrivateReply(
  conversation: ConversationRecord,
  personId: string,
  message?: Message,
): string {
  const person = personIn(conversation, personId)!;
  const ownId = accountStore.authUser!.person_id;
  const targetId = retrieveEstablishedDirectConversation(ownId, personId)?.id ?? firstReplyTo(personId);
  // What was begun there is still to be sent.
  draftOf(targetId).write({
    personRecipients: isReplyDraftId(targetId) ? [person] : [],
    replyTo: message && {
      id: conversation.id,
      snippet: message.content,
      timestamp: message.createDate,
      messageId: message.id,
      messageHasItem: Boolean(message.item?.id),
    },
  });
  return targetId;
}
