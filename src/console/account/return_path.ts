import { router } from "../router/console_router";

/**
 * "/login" becomes "/login/%2Fclass%2F7", which leads back to this screen after the sign-in. Who came here by such an
 * address already has tried that.
 */
export function withReturnPath(path: string): string {
  const { location } = router;
  return location.search.used_continue_url === "1" ? path : `${path}/${encodeURIComponent(location.path)}`;
}
