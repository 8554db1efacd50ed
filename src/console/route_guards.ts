import type { FeatureFlagKey } from "../core/flags/feature_flags";
import { features } from "./features";
import type { RouteGuard } from "./router/console_route";

/** What the routes ask of the sign-in subsystem, which registers the service. */
export interface AuthCheckService {
  /** Resolves when the route may open; otherwise it rejects and has moved the user on. */
  checkAuth(requireLogin: boolean, allowedRoles?: RouteRole[]): Promise<void>;
  checkActivityLibraryAuth(): Promise<void>;
  checkFeatureFlag(flag: FeatureFlagKey): Promise<unknown>;
}

export type RouteRole = "teacher" | "student" | "parent" | "org_admin" | "district_admin" | "admin";

/** Anyone may come in, but a signed-in account is made ready first. */
export const open: RouteGuard = () => features.authCheckService.checkAuth(false);

export const signedIn: RouteGuard = () => features.authCheckService.checkAuth(true);

export function signedInAs(...roles: RouteRole[]): RouteGuard {
  return () => features.authCheckService.checkAuth(true, roles);
}

export const library: RouteGuard = () => features.authCheckService.checkActivityLibraryAuth();

export function withFlag(flag: FeatureFlagKey): RouteGuard {
  return () => features.authCheckService.checkFeatureFlag(flag);
}
