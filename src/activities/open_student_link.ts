import { navService } from "../console/navigation/nav_service";
import { watchPlace } from "../console/router/watch_place";
import { accountStore } from "../core/account/account_store";
import type { StudentLinkInfo } from "../core/records/activity";
import { loadItem, openInFeed } from "../journal";
import { openActivityViewModal } from "./open_activity";
import { getActivityById } from "../console/data/activities";

/**
 * Opens what a student's link or a scanned code leads to, in the way of whoever has it. Rejects with an `ApiError` when
 * the activity or the answer doesn't come.
 */
export async function openStudentLink(info: StudentLinkInfo): Promise<void> {
  const { action, prompt_id, class_id = "", response_item_id } = info;
  const isFamily = accountStore.currentRole === "parent";
  const isHere = watchPlace();
  if (action === "open_lti_prompt_details") {
    navService.goToLtiClassActivity(class_id, prompt_id);
  } else if (action === "open_prompt_response" && response_item_id) {
    const item = await loadItem(response_item_id);
    if (isHere() && !openInFeed(item)) navService.goToAccountHome();
  } else if (action === "open_prompt_details" && isFamily) {
    const activity = await getActivityById(prompt_id, class_id);
    if (!isHere()) return;
    navService.goToAccountHome();
    openActivityViewModal({ activity });
  } else if (action === "open_prompt_details") {
    navService.goToClassActivity(class_id, prompt_id);
  }
}
