import { accountStore } from "../../../core/account/account_store";
import { retrieveEstablishedDirectConversation } from "../../conversations/new_conversation";
import { draftOf } from "../../drafts/draft";
import { DraftStorageKey, getDraftValue, setDraftValue } from "../../drafts/draft_storage";
import { ConversationType } from "../../graphql/enums";
import { REPLY_DRAFT_ID } from "../../graphql/placeholder_ids";
import type { ConversationRecord, Message, Person } from "../../graphql/records";
import { peopleCache } from "../../people/people_cache";

/** Whether the reader may write to somebody in this announcement alone. */
export function canReplyPrivately(conversation: ConversationRecord, personId: string | undefined): boolean {
  const person = peopleCache.getCachedPerson(personId)?.person;
  const ownId = accountStore.authUser?.person_id;
  return (
    conversation.isClosedToGroup === true &&
    !conversation.isArchived &&
    ownId !== undefined &&
    person !== undefined &&
    person.id !== ownId &&
    person.canMessageUserForType?.includes(ConversationType.Conversation) === true
  );
}

/** Begins an answer to the message, and tells in which conversation: an old one of the two, or a new one. */
export function beginPrivateReply(
  conversation: ConversationRecord,
  personId: string,
  message?: Message,
): string {
  const person = peopleCache.getCachedPerson(personId)!.person!;
  const ownId = accountStore.authUser!.person_id;
  const targetId = retrieveEstablishedDirectConversation(ownId, personId)?.id ?? REPLY_DRAFT_ID;
  const draft = draftOf(targetId);
  // What waits in the old conversation is still to be sent, and so is what was begun for the same person.
  const [last] =
    getDraftValue<Person[]>(DraftStorageKey.DRAFT_PERSON_RECIPIENTS, ownId, REPLY_DRAFT_ID) ?? [];
  if (targetId === REPLY_DRAFT_ID && last?.id !== personId) draft.clear();
  setDraftValue(DraftStorageKey.DRAFT_PERSON_RECIPIENTS, [person], ownId, targetId);
  draft.write({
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
