import { isMobileWebviewApp } from "../core/environment/environment";
import { browserHistory } from "../core/routing/history";
import { FirstMatchingRoute, Redirect, type RouteEntry } from "../core/routing/router";
import { lazyComponent } from "../core/utils/load_on_demand";
import { AuthedRoute } from "./authed_route";
import { NATIVE_ENTRY_ROUTE } from "./entry/native_entry_target";
import { SharedItemRedirect } from "./entry/shared_item_redirect";
import { PushNotificationRouter } from "./entry/push_notification_router";

const loadConsole = () => import("../console/start/console_app_route");
const ConsoleAppRoute = lazyComponent(loadConsole);
// Most visits begin there: the script comes while the page finds out who is signed in.
if (browserHistory.location.pathname === "/") loadConsole().catch(() => {});
const DebugConversationsScreen = lazyComponent(() => import("./debug_conversations_screen"));

/** Tried in this order. Any other address leads to the root. */
const ROUTES: RouteEntry[] = [
  { path: "/pages/shared_item", screen: <SharedItemRedirect /> },
  { path: "/debugConversations", screen: <DebugConversationsScreen /> },
  ...(isMobileWebviewApp() ? [{ path: `/${NATIVE_ENTRY_ROUTE}`, screen: <PushNotificationRouter /> }] : []),
  {
    path: "/district/:districtId/settings/:settingGroupKey?",
    screen: (
      <AuthedRoute requireLoggedIn requiredRoles={["district_admin"]}>
        <Redirect to="/" />
      </AuthedRoute>
    ),
  },
  { path: "/", exact: true, screen: <ConsoleAppRoute /> },
  { path: "", screen: <Redirect to="/" /> },
];

export function AppRoutes() {
  return <FirstMatchingRoute routes={ROUTES} />;
}
