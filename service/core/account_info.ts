import type { Role, TokenValidity, UserOrClassInfo } from "../../src/core/records/account";
import type { ApiRequest } from "../http/api";
import type { Session } from "../rights";
import { presentAuthUser } from "../people/present_account";
import { presentClass } from "../people/present_class";
import { rolesOf } from "../people/roles";
import { classRow } from "../people/rows";
import { endSession } from "../sessions";

/** What the token stands for: a person, a class, or a student whom the class's device has picked. */
export function userOrClassInfo({ service, db, session }: ApiRequest<Session>): UserOrClassInfo {
  return {
    auth_user: session.personId ? presentAuthUser(service, session.personId, session) : null,
    auth_class:
      session.kind === "class" ? presentClass(service, classRow(db, session.classId)!, session) : null,
    is_lti_session: session.isLti,
  };
}

/** Never refuses: a page asks this to learn why another request was refused. */
export function tokenValidity({ session }: ApiRequest): TokenValidity {
  return {
    auth_user_id: session?.kind === "person" ? session.personId : null,
    auth_class_id: session?.kind === "class" ? session.classId : null,
  };
}

/** The roles of the token's owner, and the one to begin with. */
export function userRoles({ db, session }: ApiRequest<Session>): {
  user: { roles: string[] };
  default_role: Role;
} {
  const roles = session.kind === "person" ? rolesOf(db, session.personId) : ["student"];
  const offered: Role[] = ["teacher", "student", "parent", "org_admin"];
  const isOffered = (role: Role) =>
    roles.includes(role) || (role === "org_admin" && roles.includes("district_admin"));
  return { user: { roles }, default_role: offered.find(isOffered) ?? "student" };
}

export function logout({ service, session }: ApiRequest): void {
  if (session) endSession(service, session.sessionId);
}
