/*
 * Looks up the icon for a person's role and draws it, or draws nothing.
 */
import type { Icon } from "./create_icon";
import { UserRoleAdmin } from "./user_role_admin";
import { UserRoleFamily } from "./user_role_family";
import { UserRoleStudent } from "./user_role_student";
import { UserRoleTeacher } from "./user_role_teacher";

/**
 * Keys must match the role strings exactly; the value type admits undefined, so that a lookup has
 * to be checked.
 */
const ICONS: { [role: string]: Icon | undefined } = {
  org_admin: UserRoleAdmin,
  teacher: UserRoleTeacher,
  student: UserRoleStudent,
  parent: UserRoleFamily,
};

/** Stands before people's names; other roles have none. */
export function UserRoleIcon({ role, className }: { role?: string; className?: string }) {
  // A missing or empty role is falsy and skips the lookup, so it ends in null below.
  const RoleIcon = role && ICONS[role];
  return RoleIcon ? <RoleIcon className={className} /> : null;
}
