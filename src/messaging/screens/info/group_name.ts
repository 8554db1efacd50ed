/*
 * Names a class row by its first role, in capitals, and its class; roles must hold at least one
 * entry.
 */
import { t } from "../../../strings";
import { roleName } from "../../audiences/class_role_key";
import type { GroupRecipient } from "../recipients/recipients";

/** "FAMILY MEMBERS - Room 12" */
export function groupName({ className = "", roles }: GroupRecipient): string {
  const role = roleName(roles[0]!).toLocaleUpperCase();
  return t("messaging:recipientList.group.displayName", { role, className });
}
