import type { Role } from "../../core/records/account";
import { MESSAGING_BASE_ROUTE } from "../../core/routing/routing_utils";

/** Where the phone app opens the page when it was started by a notification or a link. */
export const NATIVE_ENTRY_ROUTE = "nativeEntryPoint";

/** What the phone app hands over: a tapped notification or an opened link. */
export interface NativeEntry {
  pushNotification?: PushNotification;
  universalLink?: string;
}

interface PushNotification {
  /** An address of the phone app's own scheme: its host names the target, its query holds the ids. */
  action?: string;
  category?: string;
  person_id?: string;
  role?: string;
  /** A class id. */
  c?: string;
}

export interface NativeEntryTarget {
  /** A path of the shell, or of the console behind the hash. */
  route: string;
  isShellRoute?: boolean;
  /** For whom it is, which may be another account of this device. */
  recipientId?: string;
  recipientRole?: Role;
  classId?: string;
}

/** The console's route for each kind of notification, by the host of its action. */
const CONSOLE_ROUTES: Record<string, ((ids: URLSearchParams, classId?: string) => string) | undefined> = {
  convo_c: conversationRoute,
  convo_p: conversationRoute,
  view_item: (ids) => `/item/${ids.get("id")}`,
  comments: (ids) => `/comments/${ids.get("id")}`,
  c_nc: notificationsRoute,
  p_nc: notificationsRoute,
  approvalf: (_ids, classId) => `/class/${classId}/display/unapproved`,
};

function conversationRoute(ids: URLSearchParams, classId?: string): string {
  return `/inbox/${classId ? `class/${classId}` : "family"}?conversationId=${ids.get("conversationId")}`;
}

function notificationsRoute(_ids: URLSearchParams, classId?: string): string {
  return classId ? `/class_notifications/${classId}` : "/parent/notifications";
}

const messagingRoute = (conversationId: string) => `/${MESSAGING_BASE_ROUTE}/${conversationId}`;

export function readPushNotification(notification: PushNotification): NativeEntryTarget | undefined {
  const address = (notification.action ?? "").replace(/^.*:\/\//s, "https://");
  if (!URL.canParse(address)) {
    console.error("The action of a notification is no address:", notification.action);
    return undefined;
  }
  const { host, searchParams } = new URL(address);
  if (host === "accnt_set") return { route: "/account_settings" };

  const classId = notification.c || undefined;
  const recipient = {
    recipientId: notification.person_id || undefined,
    recipientRole: (notification.role || undefined) as Role | undefined,
    classId,
  };
  if (notification.category === "BREVOLIN_MESSAGING") {
    if (host !== "view_convo") return undefined;
    return {
      route: messagingRoute(searchParams.get("conversationId") ?? ""),
      isShellRoute: true,
      ...recipient,
    };
  }
  const getRoute = CONSOLE_ROUTES[host];
  return getRoute && { route: getRoute(searchParams, classId), ...recipient };
}

export function readUniversalLink(link: string): NativeEntryTarget | undefined {
  const { pathname } = new URL(link);
  if (/\/auth\/(clever|classlink)/.test(pathname)) return { route: "/thirdpartymobilesignin" };

  const redirect = /[^_](?:app_redirect|class_app_redirect)\/(.*)/.exec(pathname);
  if (redirect) return { route: `/${redirect[1]}` };

  const activity = /\/(?:a|adev|abeta|A|ADEV|ABETA)\/(.*)/.exec(pathname);
  if (activity) return { route: `/activity/student_link/${activity[1]}` };

  const conversation = /messaging_app_redirect\/c\/(conv\.[\w.-]*)\/?$/.exec(pathname);
  return conversation ? { route: messagingRoute(conversation[1]!), isShellRoute: true } : undefined;
}

/** These links lead to screens for people who can't sign in yet. */
export function isForSignedOut(link: string): boolean {
  return /change_password|reset_password|\/auth\/clever|\/auth\/classlink/.test(link);
}
