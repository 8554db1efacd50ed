/*
 * Decides whether an instructor sees the campaign's banner, and handles its two buttons. An answer
 * stored in localStorage goes before the flag and the seen hints, which are asked when nothing is
 * stored. Closing the banner stores a "false" that the next call finds first.
 */
import { addSeenFeatureNux, shouldShowFeatureNux } from "../../console/account/seen_hints";
import { accountStore } from "../../core/account/account_store";
import { NUX_KEYS } from "../../console/constants/hints";
import { classService } from "../../console/navigation/class_service";
import { trackingService } from "../../console/tracking/tracking_service";
import { flagStore } from "../../core/flags/flag_store";

const KEY = NUX_KEYS.ZORBEL_CHALLENGE;

/** Whether the reading campaign is announced to this teacher. The decision holds until they close the banner. */
export function showsCampaign(): boolean {
  if (!accountStore.isInstructor()) return false;
  // Null means that nothing is stored. A stored "false" is an answer as well and ends the search
  // here.
  const decided = localStorage.getItem(KEY);
  if (decided !== null) return decided === "true";
  const flag = flagStore.value("in-product-marketing-banner");
  // Without a value for the flag nothing is stored, so a later call can still decide.
  if (flag === undefined) return false;
  const isShown = Boolean(flag) && shouldShowFeatureNux(KEY);
  keepDecision(isShown);
  return isShown;
}

export function closeCampaign(): void {
  // This replaces a stored "true", which would otherwise be returned before the hints are asked.
  keepDecision(false);
  addSeenFeatureNux(KEY);
}

function keepDecision(isShown: boolean): void {
  try {
    localStorage.setItem(KEY, String(isShown));
  } catch {
    // With a full storage the next visit decides again.
  }
}

export function startCampaign(): void {
  const product = "we-zorbel-challenge";
  classService.openProductPage(product);
  trackingService.trackGenericEvent(trackingService.CATEGORIES.OPEN_LESSON_LIBRARY, product);
}
