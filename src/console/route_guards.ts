import type { RouteGuard } from "./router/console_route";
import { services } from "./services";

/** What the routes ask of the sign-in subsystem, which registers the service. */
export interface AuthCheckService {
  /** Resolves when the route may open; otherwise it rejects and has moved the user on. */
  checkAuth(requireLogin: boolean, allowedRoles?: RouteRole[]): Promise<void>;
  checkActivityLibraryAuth(): Promise<void>;
  checkFeatureFlag(flag: string): Promise<unknown>;
  /** For a screen that must close when the flag is switched off. Answers the function that ends the watch. */
  restrictPageAccessByFeatureFlag(flag: string, onAllowed?: () => void, onDenied?: () => void): () => void;
}

export type RouteRole = "teacher" | "student" | "parent" | "org_admin" | "district_admin" | "admin";

declare module "./services" {
  interface Services {
    authCheckService: AuthCheckService;
  }
}

/** Anyone may come in, but a signed-in account is made ready first. */
export const open: RouteGuard = () => services.authCheckService.checkAuth(false);

export const signedIn: RouteGuard = () => services.authCheckService.checkAuth(true);

export function signedInAs(...roles: RouteRole[]): RouteGuard {
  return () => services.authCheckService.checkAuth(true, roles);
}

export const library: RouteGuard = () => services.authCheckService.checkActivityLibraryAuth();

export function withFlag(flag: string): RouteGuard {
  return () => services.authCheckService.checkFeatureFlag(flag);
}
