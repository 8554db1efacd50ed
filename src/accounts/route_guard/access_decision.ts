/** What a route asks for. Without roles, anybody may come who is signed in. */
interface RouteAccess {
  path: string;
  requireLogin: boolean;
  allowedRoles?: readonly string[];
}

export interface Visitor {
  isLoggedIn: boolean;
  /** As the service names them, in its order. */
  roles: readonly string[];
  currentRole?: string;
  sessionType: string;
  /** The page was launched by a school's learning platform. */
  isLtiSession: boolean;
}

/** `role` is the one to go on in. A session of a learning platform ends outside of it. */
type AccessDecision = { is: "allowed"; role?: string } | { is: "refused" } | { is: "outsideLaunch" };

const LTI_SESSION = "session/lti_user";

export function decideAccess(route: RouteAccess, visitor: Visitor): AccessDecision {
  const { path, requireLogin, allowedRoles } = route;
  const { isLoggedIn, sessionType, isLtiSession } = visitor;
  if (isLoggedIn && sessionType === LTI_SESSION && !isLtiSession && path !== "/lti/login") {
    return { is: "outsideLaunch" };
  }
  if (!requireLogin) return { is: "allowed" };
  if (!isLoggedIn) return { is: "refused" };
  if (!allowedRoles) return { is: "allowed" };
  const role = pickRole(visitor, allowedRoles);
  return role ? { is: "allowed", role } : { is: "refused" };
}

/** The current role if it will do, or else the first that does. */
function pickRole({ roles, currentRole }: Visitor, allowedRoles: readonly string[]): string | undefined {
  if (currentRole && allowedRoles.includes(currentRole)) return currentRole;
  return roles.find((role) => allowedRoles.includes(role));
}
