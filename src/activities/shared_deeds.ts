import { hasDistrictActivityLibrary } from "../console/account/districts";
import { orTell } from "../console/alerts/or_tell";
import { getActivityById } from "../console/data/activities";
import { LIBRARY_TABS, type Activity } from "../core/records/activity";
import { ask, tell, withSpinner } from "../design/dialogs/ask";
import { serviceText } from "../design/text/service_text";
import { t } from "../strings";
import { libraryLocations } from "./library/locations";
import { removeActivityFromOrg } from "./library_requests";

// What menus on several screens offer.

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

export const schoolRemovalTitle = (): string =>
  hasDistrictActivityLibrary() ? "Remove from School/District" : "Remove from School Library";

/** Asks first, and leads to the shelf that it has left. */
export async function removeFromSchoolLibrary(promptId: string, kind: "Activity" | "Lesson"): Promise<void> {
  const place = hasDistrictActivityLibrary() ? "schoolAndDistrict" : "school";
  const words = "activityLibrary:removePromptFromSchoolLibraryConfirmationAlert";
  const isSure = await ask({
    title: t(`${words}.${place}${kind}Title`),
    message: serviceText(t(`${words}.${place}${kind}Message`)),
    ok: t(`${words}.removeButton`),
    tone: "DANGER",
  });
  if (!isSure || !(await orTell(withSpinner(undefined, removeActivityFromOrg(promptId))))) return;
  const places = place === "school" ? "School Library" : "School and District Libraries.";
  const title =
    kind === "Lesson"
      ? t(`activityLibrary:removedPromptFromSchoolLibrarySuccessAlert.${place}Message`)
      : `The activity has been removed from your ${places}`;
  if (await tell({ title })) libraryLocations.goToTabWithDefaultGrade(LIBRARY_TABS.school);
}
