import type { RoleName } from "../core/records/account";
import type { FeatureFlagKey } from "../core/flags/feature_flags";
import { features } from "./features";
import type { RouteGuard } from "./router/console_route";

/** Anyone may come in, but a signed-in account is made ready first. */
export const open: RouteGuard = () => features.authCheckService.checkAuth(false);

export const signedIn: RouteGuard = () => features.authCheckService.checkAuth(true);

export function signedInAs(...roles: RoleName[]): RouteGuard {
  return () => features.authCheckService.checkAuth(true, roles);
}

/** Before the pages of a class. Families have only some of them. */
export function ofClass(guard: RouteGuard, isForFamilies = false): RouteGuard {
  return async (params) => {
    await guard(params);
    await features.authCheckService.checkClass(params.classId, isForFamilies);
  };
}

export const library: RouteGuard = () => features.authCheckService.checkActivityLibraryAuth();

export function withFlag(flag: FeatureFlagKey): RouteGuard {
  return () => features.authCheckService.checkFeatureFlag(flag);
}
