import { orTell } from "../console/alerts/or_tell";
import { getActivityById } from "../console/data/activities";
import type { Activity } from "../core/records/activity";
import { ask, withSpinner } from "../design/dialogs/ask";

/**
 * Somebody else may have changed it since the page came, so an editor begins with what holds now. Nothing where that
 * doesn't come, or the teacher would rather leave a published one as it is.
 */
export async function loadForEditing(place: Place): Promise<Activity | undefined> {
  const loaded = await orTell(withSpinner(undefined, load(place)));
  const question = {
    title: "Edit Community Library Activity?",
    message:
      "If you edit this activity, it will need to be re-approved by the Kivora Editorial Team before it shows up again in the Community Library.",
  };
  return !loaded?.isPublished || (await ask(question)) ? loaded?.activity : undefined;
}

type Place = Pick<Activity, "prompt_id" | "class_id">;

async function load({ prompt_id, class_id }: Place): Promise<{ activity: Activity; isPublished: boolean }> {
  const activity = await getActivityById(prompt_id, class_id);
  const { container_prompt_id } = activity;
  // The activities of a lesson are there with the lesson, which leaves with any change of theirs.
  const published = container_prompt_id ? await getActivityById(container_prompt_id) : activity;
  return { activity, isPublished: published.community_submission_status === "approved" };
}
