import { t } from "../../../strings";
import { ClassRecipientRole } from "../../graphql/enums";
import type { GroupRecipient } from "../recipients/recipients";

const ROLE_NAMES = {
  [ClassRecipientRole.Teacher]: "common:teachers",
  [ClassRecipientRole.Student]: "common:students",
  [ClassRecipientRole.Family]: "common:familyMembers",
} as const;

/** "FAMILY MEMBERS - Room 12" */
export function groupName({ className = "", roles }: GroupRecipient): string {
  const role = t(ROLE_NAMES[roles[0]!]).toLocaleUpperCase();
  return t("messaging:recipientList.group.displayName", { role, className });
}
