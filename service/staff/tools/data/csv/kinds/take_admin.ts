import type { FileRow } from "../../../../../schools/bulk_update/file_row";
import { addAdmins, inviteAdmins } from "../../../../creation/new_admins";
import type { Work } from "./kind";

export const ADMIN_COLUMNS = ["Admin Email", "Admin First Name", "Admin Last Name"] as const;

/**
 * Whoever has an address there gets in, so a new school needs one. Answers what makes them its administrator, and tells
 * them: the last thing to do, as a mail can't be taken back.
 */
export function takeAdmin({ service }: Work, row: FileRow, role: "org_admin" | "district_admin"): () => void {
  const [admin_email, admin_first_name, admin_last_name] = ADMIN_COLUMNS.map(
    (column) => row.take(column) ?? "",
  ) as [string, string, string];
  return () => {
    if (!admin_email) return;
    const admin = { admin_email, admin_first_name, admin_last_name };
    inviteAdmins(service, addAdmins(service, [admin], role, row.id), role);
  };
}
