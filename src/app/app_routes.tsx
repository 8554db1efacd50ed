/*
 * Chooses a screen by the page's own address, from a table that is built once when the module
 * loads. Whether the phone app's entry route belongs to it is therefore settled at that moment.
 * Full-page screens stand inside WholePage, while the console and the redirects do without it. The
 * district settings have AuthedRoute around them as well, so a person without the needed role is
 * redirected before that screen is drawn.
 */
import type { ReactNode } from "react";
import { accountStore } from "../core/account/account_store";
import { isMobileWebviewApp } from "../core/environment/environment";
import { FirstMatchingRoute, Redirect, type RouteEntry } from "../core/routing/router";
import { MESSAGING_AUDIT_BASE_ROUTE, MESSAGING_BASE_ROUTE } from "../core/routing/routing_utils";
import { IsMissed, lazyComponent } from "../core/utils/load_on_demand";
import { AuthedRoute } from "./authed_route";
import ConsoleAppRoute from "./console_app_route";
import { NATIVE_ENTRY_ROUTE } from "./entry/native_entry_target";
import { PushNotificationRouter } from "./entry/push_notification_router";
import { SharedRedirect } from "./entry/shared_redirect";
import { withTextsOfSchools } from "./with_texts_of_schools";

/**
 * Made once, outside of drawing: a component created anew each time would be another type to
 * React, which would throw away the screen and its state. Two routes share this one and differ
 * only in `view`, so /c/conv.1 gets "user" and an audit address gets "audit".
 */
const MessagingRoot = lazyComponent(() => withTextsOfSchools(import("../messaging/screens/messaging_root")));
const DistrictSettingsScreen = lazyComponent(
  () => withTextsOfSchools(import("../schools/district/settings_screen")),
  accountStore.isAnyAdmin,
);
const DebugConversationsScreen = lazyComponent(() => import("./debug_conversations_screen"));

/**
 * Tried in this order. Any other address leads to the root. Most visits begin there, so the console's frame is no script
 * of its own; its screens are.
 */
const ROUTES: RouteEntry[] = [
  { path: "/pages/shared_item", screen: <SharedRedirect name="item_id" path={["item", "share"]} /> },
  {
    path: "/pages/shared_activity",
    screen: <SharedRedirect name="prompt_id" path={["activity", "share_token"]} />,
  },
  {
    path: "/debugConversations",
    screen: (
      <WholePage>
        <DebugConversationsScreen />
      </WholePage>
    ),
  },
  ...(isMobileWebviewApp() ? [{ path: `/${NATIVE_ENTRY_ROUTE}`, screen: <PushNotificationRouter /> }] : []),
  {
    path: "/district/:districtId/settings/:settingGroupKey?",
    screen: (
      <AuthedRoute requireLoggedIn requiredRoles={["district_admin"]}>
        <WholePage>
          <DistrictSettingsScreen />
        </WholePage>
      </AuthedRoute>
    ),
  },
  {
    path: `/${MESSAGING_BASE_ROUTE}/:conversationId(conv[^/]*)?`,
    screen: (
      <WholePage>
        <MessagingRoot view="user" />
      </WholePage>
    ),
  },
  {
    path: `/${MESSAGING_AUDIT_BASE_ROUTE}/:auditType/:auditId/:conversationId?`,
    screen: (
      <WholePage>
        <MessagingRoot view="audit" />
      </WholePage>
    ),
  },
  { path: "/", exact: true, screen: <ConsoleAppRoute /> },
  { path: "", screen: <Redirect to="/" /> },
];

export function AppRoutes() {
  // The same array is handed over at each drawing, as nothing here depends on props or state.
  return <FirstMatchingRoute routes={ROUTES} />;
}

/** Without a page that is a script of its own there is nothing to see: then the crash page offers another try. */
function WholePage({ children }: { children: ReactNode }) {
  // `value` without anything after it passes true. Only the screens inside this wrapper are given
  // it.
  return <IsMissed value>{children}</IsMissed>;
}
