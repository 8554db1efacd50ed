import { accountStore } from "../../core/account/account_store";
import { trackingService } from "../tracking/tracking_service";
import { badgeCountsService } from "./badge_counts_service";

/** In local storage: those who have seen it, by the pieces of their ids. */
const KEY = "teacher-invite-banner-in-school-selection";

/** "person.aaa-bbb-ccc" is kept as "ccc.bbb.aaa". */
const dismissalKey = (userId: string) => (userId.split(".")[1] ?? "").split("-").reverse().join(".");

function dismissals(): string[] {
  try {
    const kept: unknown = JSON.parse(localStorage.getItem(KEY) ?? "[]");
    return Array.isArray(kept) ? (kept as string[]) : [];
  } catch {
    return [];
  }
}

/** Reminds teachers, where they choose their school, that they can invite colleagues. */
export function showInviteBadge(userId: string): void {
  if (dismissals().includes(dismissalKey(userId)) || accountStore.personId !== userId) return;
  badgeCountsService.setSchoolBadge(true);
  trackingService.trackCustomPageView("/schoolSelectionInvitesJewelShown");
}

/** They have seen where that is. */
export function dismissInviteBadge(userId: string): void {
  const kept = dismissals();
  const key = dismissalKey(userId);
  if (!kept.includes(key)) {
    trackingService.trackCustomPageView("/schoolSelectionInvitesJewelDismissed");
    try {
      localStorage.setItem(KEY, JSON.stringify([...kept, key]));
    } catch {
      // With a full storage it comes again.
    }
  }
  badgeCountsService.setSchoolBadge(false);
}
