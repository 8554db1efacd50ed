import { isSignInPath } from "../../../console/constants/routes";
import { queryPreservingHistory } from "../../../core/routing/history";
import { WEBAPP_REFERRER_KEY } from "../../../core/routing/navigation";
import { tabStorage } from "../../../core/store/tab_storage";

/**
 * Leads to the console screen from which people came to their messages. A link may have brought its address, so it must
 * not sign anybody out; one that the console doesn't know leads to its start.
 */
export function exitMessaging(): void {
  const address = tabStorage.get(WEBAPP_REFERRER_KEY) ?? "";
  tabStorage.remove(WEBAPP_REFERRER_KEY);
  const [, path = ""] = /#(\/.*)/.exec(address) ?? [];
  queryPreservingHistory.push({ pathname: "/", hash: isSignInPath(path) ? "#/" : `#${path || "/"}` });
}
