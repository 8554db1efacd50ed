/*
 * Turns a conversation into words: its label if it has one, else the names of its recipients
 * joined by commas, else a phrase for nobody. conversationTitle and isAlone both rest on
 * recipientNames, so the title and the check agree on who counts. The reader is left out, as are
 * people without a display name.
 */
import { flagStore } from "../../../core/flags/flag_store";
import type { ConversationRecord } from "../../graphql/records";
import { t } from "../../../strings";
import { describePerson } from "./describe_person";
import { groupRecipients, personRecipients, roleListLabel, type PersonRecipient } from "./recipients";

/** Its own name, or whom it reaches. */
export function conversationTitle(conversation: ConversationRecord): string {
  // An empty label counts as none.
  if (conversation.label) return conversation.label;
  return isAlone(conversation) ? t("messaging:nobodyElse") : recipientNames(conversation).join(", ");
}

/** The others have deleted their accounts. */
export function isAlone(conversation: ConversationRecord): boolean {
  // People who have not been loaded are not the same as no people: without the connection the
  // answer is false, and the title may then be empty.
  return conversation.peopleConnection !== undefined && !recipientNames(conversation).length;
}

/** People, classes, then its owners. */
export function recipientNames(conversation: ConversationRecord): string[] {
  const people = personRecipients(conversation, { withoutSelf: true }).filter(
    ({ displayName }) => displayName,
  );
  // Two passes over the same list keep its order within both groups.
  const [owners, others] = [true, false].map((isOwner) => people.filter((one) => one.isOwner === isOwner));
  return [
    ...others!.map((person) => nameOf(person, conversation)),
    ...groupRecipients(conversation).map(({ className, roles }) =>
      t("messaging:classRoleInClassName", { roleString: roleListLabel(roles), className }),
    ),
    ...owners!.map(({ displayName }) => displayName),
  ];
}

function nameOf({ id, displayName }: PersonRecipient, conversation: ConversationRecord): string {
  if (!flagStore.isOn("messaging-gc-relationship-context-refactor")) return displayName;
  const { isBlocked, isDisconnected, children } = describePerson(id, { conversation });
  // One mark at most: somebody both blocked and disconnected is marked as blocked.
  const mark = isBlocked ? t("messaging:blocked") : isDisconnected && t("messaging:disconnected");
  const name = mark ? `${mark} - ${displayName}` : displayName;
  // The related students follow the name, as in "Ana (Family of Felix)".
  return children ? `${name} ${children}` : name;
}
