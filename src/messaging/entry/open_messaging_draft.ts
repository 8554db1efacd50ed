import { accountStore } from "../../core/account/account_store";
import { goToMessagingFromWebapp } from "../../core/routing/navigation";
import { draftOf } from "../drafts/draft";
import { DRAFT_CONVERSATION_ID } from "../graphql/placeholder_ids";
import { draftRecipients } from "../people/draft_recipients";
import type { KnownPerson } from "../people/person";

/** Leads to the messages, where a new one to these people stands ready. What the draft held before goes. */
export function openMessagingDraft(people: readonly KnownPerson[], text?: string): void {
  if (!accountStore.authUser) throw new Error("User is not logged in");
  const recipients = draftRecipients.of(DRAFT_CONVERSATION_ID);
  recipients.reset();
  recipients.addPeople(people);
  if (text) draftOf(DRAFT_CONVERSATION_ID).write({ text });
  goToMessagingFromWebapp({ path: DRAFT_CONVERSATION_ID });
}
