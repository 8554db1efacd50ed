import { router } from "../router/console_router";
import { writeSearch } from "../router/search";

/**
 * "/login" becomes "/login/%2Fclass%2F7", which leads back to this screen after the sign-in. Who came here by such an
 * address already has tried that.
 */
export function withReturnPath(path: string): string {
  const { location } = router;
  // What a mail's link proves goes along; a launch and the address that the mail went to are for the sign-in itself.
  const { used_continue_url, lti_launch_id: _, nc_email: __, ...search } = location.search;
  return used_continue_url === "1"
    ? path
    : `${path}/${encodeURIComponent(location.path + writeSearch(search))}`;
}
