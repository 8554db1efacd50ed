import { accountStore } from "../../core/account/account_store";
import { reloadAccount } from "../../core/account/open_account";
import { ApiError } from "../../core/api/api_error";
import { get } from "../../core/api/request";
import { flagStore } from "../../core/flags/flag_store";
import type { ParentCounts, StudentClassCounts, TeacherClassCounts } from "../../core/records/dashboard";
import { whenNobodyTypes } from "../../core/utils/when_nobody_types";
import { loadDashboard } from "../account/dashboard";
import { tellError } from "../alerts/or_tell";
import { BADGE_POLL_INTERVAL_MS } from "../constants/limits";
import { router } from "../router/console_router";
import { endInvalidSession } from "../start/end_session";
import { badgeCountsService } from "./badge_counts_service";

interface PollReply {
  teacher_notification_count?: Record<string, TeacherClassCounts>;
  parent_notification_count?: ParentCounts;
  student_notification_count?: Record<string, StudentClassCounts>;
  is_poll_enabled: boolean;
  /** Milliseconds until the next question: the service sets the pace. */
  interval?: number;
}

/** From this pace on, somebody who comes back to the page gets the numbers at once. */
const SLOW = 4 * BADGE_POLL_INTERVAL_MS;

const SIGNS_OF_USE = ["keydown", "pointerdown", "visibilitychange"];

/** Asks for the unread numbers once: something has just changed them, or somebody looks at them. */
export async function fetchNotificationData(
  isInUse = true,
  interval = BADGE_POLL_INTERVAL_MS,
): Promise<PollReply | null> {
  const { currentRole: role, authUser, authToken } = accountStore;
  if (!role) return null;
  const { changes } = badgeCountsService;
  const params = {
    role,
    // On a class's device nobody may have picked their name yet. It hears only whether it is still signed in.
    user_id: authUser?.person_id,
    user_active: isInUse ? "active" : "inactive",
    page_active: document.visibilityState === "hidden" ? "hidden" : "active",
    current_interval: interval,
  };
  // Nobody has asked for this, so most failures are neither told nor do they lead anybody elsewhere.
  const reply = await get<PollReply>("/api/poll/notifications_count", params, { movesNobody: true }).catch(
    (error: unknown) => {
      void leaveEndedSession(error, authToken);
      return null;
    },
  );
  // By now they may work in another role.
  if (!reply || accountStore.currentRole !== role) return null;
  const counts =
    reply.teacher_notification_count ?? reply.parent_notification_count ?? reply.student_notification_count;
  // What somebody has done since then isn't in it yet.
  if (counts && changes === badgeCountsService.changes) badgeCountsService.setBadgeCounts(counts, role);
  return reply;
}

/**
 * Whoever was signed out from elsewhere may have left the device, and the next person would read on. Where somebody works,
 * the next question tries again.
 */
async function leaveEndedSession(error: unknown, authToken: string | undefined): Promise<void> {
  if (!(error instanceof ApiError) || error.suggestedAction !== "logout") return;
  await whenNobodyTypes();
  if (accountStore.authToken !== authToken || router.location.holdsWork) return;
  endInvalidSession();
  await tellError(error);
}

/** Somebody opens the menu: a class that they have come to since the page began is to stand there, too. */
export async function renewMenu(): Promise<void> {
  const reply = await fetchNotificationData();
  const counts = reply?.teacher_notification_count ?? reply?.student_notification_count ?? {};
  const isListed = (id: string) => accountStore.classes.some(({ class_id }) => class_id === id);
  if (Object.keys(counts).every(isListed)) return;
  try {
    await reloadAccount({ isQuiet: true });
    await loadDashboard(false);
  } catch {
    // The next look at the menu tries again.
  }
}

/**
 * Asks for the unread numbers again and again, so that they follow what people do at other devices. Answers the function
 * that ends it.
 */
export function pollBadgeCounts(): () => void {
  let interval = BADGE_POLL_INTERVAL_MS;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let isInUse = true;
  let hasEnded = false;

  const end = () => {
    hasEnded = true;
    clearTimeout(timer);
    for (const event of SIGNS_OF_USE) document.removeEventListener(event, noteUse);
  };
  const tick = async () => {
    clearTimeout(timer);
    timer = setTimeout(tick, interval);
    const reply = await fetchNotificationData(isInUse, interval);
    if (!reply || hasEnded) return;
    isInUse = false;
    interval = reply.interval || interval;
    if (!reply.is_poll_enabled) end();
  };
  const noteUse = () => {
    if (document.visibilityState === "hidden") return;
    isInUse = true;
    if (interval < SLOW) return;
    interval = BADGE_POLL_INTERVAL_MS;
    void tick();
  };

  const begin = async () => {
    const isOn = await flagStore.ask("poll-notification-counts").catch(() => null);
    if (hasEnded) return;
    // Until they can be asked for, the numbers of the dashboard stay.
    if (isOn === null) timer = setTimeout(begin, interval);
    else if (isOn) {
      void tick();
      for (const event of SIGNS_OF_USE) document.addEventListener(event, noteUse);
    }
  };
  void begin();
  return end;
}
