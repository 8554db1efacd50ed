/*
 * Opens a message's details by adding `msg/` and its id to the current path, as a new history
 * entry that keeps the query.
 */
import { queryPreservingHistory } from "../../../core/routing/history";
import { appendRouteComponent } from "../../../core/routing/routing_utils";

export function openMessageInfo(messageId: string): void {
  const { pathname, search } = queryPreservingHistory.location;
  queryPreservingHistory.push({ pathname: appendRouteComponent(pathname, `msg/${messageId}`), search });
}
