/*
 * Builds the placeholder of the message field from the number and kind of recipients. Existing
 * conversations and drafts have separate entry points, because the first know a member count and
 * the second hold lists of people and classes. Both hand over to the same two helpers for one
 * person and for several, which choose between the wide and the short wording.
 */
import { accountStore } from "../../../core/account/account_store";
import { isNonStaffUser } from "../../../core/account/roles";
import { t } from "../../../strings";
import { isGroupConversation } from "../../conversations/conversation_utils";
import type { ConversationRecord } from "../../graphql/records";
import type { DraftRecipients } from "../../people/draft_recipients";
import { personRecipients } from "../recipients/recipients";

// Says in the empty composer who will read the message; on phones in fewer words.

export function composerPlaceholder(conversation: ConversationRecord, isWidescreen: boolean): string {
  const { isClosedToGroup, membersCount, reachesStaff } = conversation;
  // The member count includes the writer, so a group of 5 is addressed as 4 people. A group whose
  // count is missing or 0 is treated like a single conversation below.
  if (isGroupConversation(conversation) && membersCount) {
    return toPeople(membersCount - 1, isClosedToGroup, isWidescreen, reachesStaff);
  }
  // Takes the first recipient besides the reader; without a name the neutral text is used.
  const name = personRecipients(conversation, { withoutSelf: true })[0]?.displayName;
  return name ? toPerson(name, isWidescreen) : t("messaging:sendMessagePlaceholder");
}

/** Of something new, which may go to people, classes or both. */
export function draftPlaceholder(
  { isClosedToGroup, personRecipients: people, classRoleKeyRecipients }: DraftRecipients,
  isWidescreen: boolean,
): string {
  const [personCount, groupCount] = [people.length, classRoleKeyRecipients.length];
  // Handled first, so that from here on at most one of the two counts is above zero.
  if (personCount && groupCount) {
    const values = { personCount, groupCount };
    if (!isWidescreen) return t("messaging:sendToPersonAndGroup", values);
    return isClosedToGroup
      ? t("messaging:sendAnAnnouncementToPeopleAndGroup", values)
      : t("messaging:sendAMessageToPersonAndGroup", values);
  }
  const name = people[0]?.displayName;
  // An announcement to one person, or one person without a name, fits neither this line nor the
  // two branches below and ends at the general text.
  if (personCount === 1 && !isClosedToGroup && name) return toPerson(name, isWidescreen);
  if (personCount > 1) return toPeople(personCount, isClosedToGroup, isWidescreen);
  // Counts the entries in classRoleKeyRecipients, not the people behind them.
  if (groupCount) {
    const values = { count: groupCount };
    if (!isWidescreen) return t("messaging:sendToGroup", values);
    return isClosedToGroup
      ? t("messaging:sendAnAnnouncementToGroup", values)
      : t("messaging:sendAMessageToClassGroups", values);
  }
  return isClosedToGroup ? t("messaging:sendAnAnnouncement") : t("messaging:sendAMessage");
}

function toPerson(name: string, isWidescreen: boolean): string {
  return isWidescreen
    ? t("messaging:sendAMessageToAPerson", { name })
    : t("messaging:sendToAPerson", { name });
}

/**
 * Leaving out reachesStaff, as drafts do, or passing undefined counts as reaching staff, so just
 * an explicit false takes the teacher out of the wording for families and students.
 */
function toPeople(
  count: number,
  isClosedToGroup: boolean | undefined,
  isWidescreen: boolean,
  reachesStaff = true,
): string {
  const { authUser } = accountStore;
  // Comes first because the short text is the same for announcements and messages.
  if (!isWidescreen) return t("messaging:sendToPeople", { count });
  if (isClosedToGroup) return t("messaging:sendAnAnnouncementToPeople", { count });
  return authUser && isNonStaffUser(authUser) && reachesStaff
    ? t("messaging:sendAMessageToPersonIncludingTeacher", { count })
    : t("messaging:sendAMessageToPeople", { count });
}
