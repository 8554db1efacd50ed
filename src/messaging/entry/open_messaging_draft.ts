import { accountStore } from "../../core/account/account_store";
import { goToMessagingFromWebapp } from "../../core/routing/navigation";
import { ask } from "../../design/dialogs/ask";
import { draftIdForConversationType } from "../conversations/conversation_utils";
import { draftOf } from "../drafts/draft";
import type { ConversationType } from "../graphql/enums";
import { draftRecipients } from "../people/draft_recipients";
import type { ProposedRecipients } from "./choose_recipients_dialog";
import { openChooseRecipients } from "./dialogs";

interface MessagingDraftOptions extends ProposedRecipients {
  initialMessage?: string;
  /** A post to go with it. */
  itemId?: string;
  /** What the draft held before goes, unless this is false. */
  resetDraft?: boolean;
  /** Where there are several, people choose among them first. */
  selectRecipients?: boolean;
}

/**
 * Leads to the messages, where a new one stands ready. Whoever closes the choice of recipients, or doesn't want to lose what
 * they had begun there, stays where they are.
 */
export async function openMessagingDraft(
  type: ConversationType,
  { initialMessage, itemId, resetDraft = true, selectRecipients, ...proposed }: MessagingDraftOptions,
): Promise<void> {
  if (!accountStore.authUser) throw new Error("User is not logged in");
  const { personRecipients = [], classRecipients = [] } = proposed;
  const isChoice = selectRecipients && personRecipients.length + classRecipients.length > 1;
  const recipients = isChoice ? await openChooseRecipients(proposed).result : proposed;
  if (!recipients) return;
  const draftId = draftIdForConversationType(type);
  const draft = draftRecipients.of(draftId);
  if (resetDraft) {
    if (draft.hasContent && !(await askToReplace(draftOf(draftId).text))) return;
    draft.reset();
  }
  if (recipients.personRecipients?.length) draft.addPeople(recipients.personRecipients);
  if (recipients.classRecipients?.length) draft.addClassRoleKeys(recipients.classRecipients);
  const content = { ...(initialMessage && { text: initialMessage }), ...(itemId && { itemId }) };
  if (Object.keys(content).length) draftOf(draftId).write(content);
  goToMessagingFromWebapp({ path: draftId });
}

const LONGEST_QUOTE = 100;

function askToReplace(text: string): Promise<boolean> {
  const quote = text.length > LONGEST_QUOTE ? `${text.slice(0, LONGEST_QUOTE)}…` : text;
  return ask({
    title: "Replace Your Draft?",
    message: `You have begun another new message that is not sent yet${quote && `:\n${quote}`}`,
    ok: "Replace",
    tone: "DANGER",
  });
}
