import { accountStore } from "../../core/account/account_store";
import { post } from "../../core/api/request";
import { loggingService } from "../../core/logging/logging_service";
import { accountSession } from "../account/account_session";
import { router } from "../router/console_router";
import { isWebAnalyticsBlocked, sendToWebAnalytics } from "./web_analytics";

/** Of a hundred opened links from e-mails, so many are counted. */
const COUNTED_CLICKS = 5;

const ignore = () => {};

/** Counts visits and a few events, never people: only their role goes along. */
export class TrackingService {
  readonly CATEGORIES = {
    OPEN_PROMPT_LIBRARY: "open_prompt_library",
    OPEN_LESSON_LIBRARY: "open_lesson_library",
    IN_PRODUCT_MARKETING: "in_product_marketing",
  } as const;

  #hasRegisteredInvite = false;
  #lastClickInfo?: string;

  trackRouteChange(): void {
    this.#countEmailClick();
    const { current } = router;
    // Addresses hold ids of children and tokens that open accounts; the pattern says enough.
    if (current && !this.#countsItself()) this.#sendPageView(current.pattern);
  }

  trackCustomPageView(path: string, addRolePrefix = false): void {
    if (!path) return;
    const role = accountStore.currentRole ?? this.#params.role;
    const prefix = accountStore.status === "AUTHED_USER" ? "/auth" : "/unauth";
    this.#sendPageView(addRolePrefix ? `${prefix}${role ? `/${role}` : ""}${path}` : path);
  }

  trackGenericEvent(category: string, action: string, label?: string): void {
    if (!category || !action || isWebAnalyticsBlocked()) return;
    // The fifth is a number that none of our events has.
    sendToWebAnalytics("send", "event", category, action, label || null, null, { dimension1: this.#role });
  }

  /** True, so that the link is followed. */
  trackOutboundLink(category: string, action: string, label?: string): true {
    this.trackGenericEvent(category, action, label);
    return true;
  }

  /** Lets the service know, once, that an invited teacher has come. */
  trackInviteClick(inviteId?: string, externalId?: string): void {
    if (!inviteId || !externalId || this.#hasRegisteredInvite) return;
    const params = { invite_id: inviteId, external_id: externalId };
    post("/api/invite/teacher/register_click", params, { onlyNow: true }).then(() => {
      this.#hasRegisteredInvite = true;
    }, ignore);
  }

  get #params() {
    return router.current?.params ?? {};
  }

  get #role(): string {
    const isSigningIn = router.location.path.startsWith("/login");
    return (isSigningIn && this.#params.role) || (accountStore.currentRole ?? "unknown");
  }

  /** These screens tell themselves what they show. */
  #countsItself(): boolean {
    const { path } = router.location;
    const isSignedIn = accountStore.status !== "LOGGED_OUT";
    return (
      this.#params.continueUrl !== undefined ||
      (path.startsWith("/login") && (isSignedIn || !this.#params.role)) ||
      (path.startsWith("/empty_user") && this.#role === "teacher" && accountSession.isNewTeacherAccount) ||
      ["/item/item.", "/parent/notifications"].some((start) => path.startsWith(start))
    );
  }

  #sendPageView(page: string): void {
    if (isWebAnalyticsBlocked()) {
      loggingService.log("Google Analytics Blocked Country -- not recording any events.");
      return;
    }
    sendToWebAnalytics("send", "pageview", { page, dimension1: this.#role });
  }

  #countEmailClick(): void {
    const { click_info } = this.#params;
    if (Math.random() * 100 >= COUNTED_CLICKS || !click_info || click_info === this.#lastClickInfo) return;
    this.#lastClickInfo = click_info;
    post("/api/email/click", { click_info }, { onlyNow: true }).catch(ignore);
  }
}

export const trackingService = new TrackingService();
