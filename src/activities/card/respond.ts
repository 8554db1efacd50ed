import { openStudentPicker } from "../../accounts";
import { classService } from "../../console/navigation/class_service";
import { accountStore } from "../../core/account/account_store";
import { getLtiLaunchId } from "../../core/account/lti_launch";
import type { Activity } from "../../core/records/activity";
import { trackScreenEvent } from "../../core/tracking/analytics";
import { idsOfAssignees } from "./card_texts";

export const SCREEN = "ClassActivitiesTab";

/** The student who answers: oneself, or one of those who have the activity where a teacher or a whole class is here. */
async function chooseResponder(activity: Activity): Promise<string | undefined> {
  const own = accountStore.personId ?? (accountStore.currentStudentId || undefined);
  if (own && !accountStore.isInstructor()) return own;
  const picker = openStudentPicker({
    classId: activity.class_id ?? "",
    // Of a whole class also those who have come since the activity was loaded.
    studentIdList: activity.assigned_to_entire_class ? undefined : idsOfAssignees(activity),
  });
  return (await picker.result)?.person_id;
}

/**
 * Opens the begun answer, else a copy of the template, else an empty post. Answers whether that happens in another tab.
 */
export async function respondTo(activity: Activity): Promise<boolean> {
  const responder = await chooseResponder(activity);
  if (!responder) return false;
  const { prompt_id, class_id = "", template_item_id, draft_response_item_ids } = activity;
  const launchId = getLtiLaunchId();
  const draftId = draft_response_item_ids?.[0];
  if (draftId) {
    trackScreenEvent("ActivitiesFinishResponse", SCREEN, { class_id });
    return classService.openEditItemPage(draftId, class_id, responder, { ltiLaunchId: launchId });
  }
  return template_item_id
    ? classService.respondToActivityWithTemplateItem(
        { prompt_id, template_item_id, class_id },
        responder,
        launchId,
      )
    : classService.respondToActivityWithNewItem(prompt_id, class_id, responder, launchId);
}
