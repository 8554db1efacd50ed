import { useEffect, type ReactNode } from "react";
import { isMobileWebviewApp } from "../core/environment/environment";
import { FirstMatchingRoute, Redirect, useRouteMatch, type RouteEntry } from "../core/routing/router";
import { nameNavigation } from "../core/tracking/performance_traces";
import { lazyComponent } from "../core/utils/load_on_demand";
import { AuthedRoute } from "./authed_route";
import { NATIVE_ENTRY_ROUTE } from "./entry/native_entry_target";
import { PushNotificationRouter } from "./entry/push_notification_router";
import { HomeScreen } from "./home_screen";

const DebugConversationsScreen = lazyComponent(() => import("./debug_conversations_screen"));

/** Tried in this order. Any other address leads to the root. */
const ROUTES: RouteEntry[] = [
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
  { path: "/", exact: true, screen: <HomeScreen /> },
  { path: "", screen: <Redirect to="/" /> },
];

const TRACED_ROUTES = ROUTES.map((route) => ({
  ...route,
  screen: <Traced>{route.screen as ReactNode}</Traced>,
}));

export function AppRoutes() {
  return <FirstMatchingRoute routes={TRACED_ROUTES} />;
}

/** Lets traces name a screen by its route, which is the same for everybody. */
function Traced({ children }: { children: ReactNode }) {
  const { path } = useRouteMatch();
  useEffect(() => nameNavigation(path), [path]);
  return children;
}
