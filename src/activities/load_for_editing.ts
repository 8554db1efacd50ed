import { orTell } from "../console/alerts/or_tell";
import { getActivityById } from "../console/data/activities";
import type { Activity } from "../core/records/activity";
import { ask, withSpinner } from "../design/dialogs/ask";

/**
 * Somebody else may have changed it since the page came, so an editor begins with what holds now. Nothing where that
 * doesn't come, or the teacher would rather leave a published one as it is.
 */
export async function loadForEditing({ prompt_id, class_id }: Activity): Promise<Activity | undefined> {
  const activity = await orTell(withSpinner(undefined, getActivityById(prompt_id, class_id)));
  const isPublished = activity?.community_submission_status === "approved";
  const question = {
    title: "Edit Community Library Activity?",
    message:
      "If you edit this activity, it will need to be re-approved by the Kivora Editorial Team before it shows up again in the Community Library.",
  };
  return !isPublished || (await ask(question)) ? activity : undefined;
}
