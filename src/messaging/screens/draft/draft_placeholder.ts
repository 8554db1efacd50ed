/*
 * Words the composer's placeholder by counting recipients. The mixed case comes first, then one
 * named person, several people, groups alone, and last a text without recipients. Narrow screens
 * get shorter texts, which don't tell announcements from messages.
 */
import { accountStore } from "../../../core/account/account_store";
import { isNonStaffUser } from "../../../core/account/roles";
import { t } from "../../../strings";
import type { DraftRecipients } from "../../people/draft_recipients";

/** Says to whom it will go. */
export function draftPlaceholder(
  { isClosedToGroup, personRecipients, classRoleKeyRecipients }: DraftRecipients,
  isWidescreen: boolean,
): string {
  const { authUser } = accountStore;
  // Two people and one class give 2 and 1, and the mixed case answers before either count is
  // looked at alone.
  const [personCount, groupCount] = [personRecipients.length, classRoleKeyRecipients.length];
  if (personCount && groupCount) {
    const values = { personCount, groupCount };
    if (!isWidescreen) return t("messaging:sendToPersonAndGroup", values);
    return isClosedToGroup
      ? t("messaging:sendAnAnnouncementToPeopleAndGroup", values)
      : t("messaging:sendAMessageToPersonAndGroup", values);
  }
  // Undefined without people, which the check below catches.
  const name = personRecipients[0]?.displayName;
  // One person in an announcement, or one without a name, matches none of the counted cases and
  // ends at the general text in the last line.
  if (personCount === 1 && !isClosedToGroup && name) {
    return isWidescreen
      ? t("messaging:sendAMessageToAPerson", { name })
      : t("messaging:sendToAPerson", { name });
  }
  if (personCount > 1) {
    const values = { count: personCount };
    if (!isWidescreen) return t("messaging:sendToPeople", values);
    if (isClosedToGroup) return t("messaging:sendAnAnnouncementToPeople", values);
    return authUser && isNonStaffUser(authUser)
      ? t("messaging:sendAMessageToPersonIncludingTeacher", values)
      : t("messaging:sendAMessageToPeople", values);
  }
  // No people are left here: together with groups they have been answered above.
  if (groupCount) {
    const values = { count: groupCount };
    if (!isWidescreen) return t("messaging:sendToGroup", values);
    return isClosedToGroup
      ? t("messaging:sendAnAnnouncementToGroup", values)
      : t("messaging:sendAMessageToClassGroups", values);
  }
  return isClosedToGroup ? t("messaging:sendAnAnnouncement") : t("messaging:sendAMessage");
}
