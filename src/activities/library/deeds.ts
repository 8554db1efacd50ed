import { hasDistrictActivityLibrary } from "../../console/account/districts";
import { orTell } from "../../console/alerts/or_tell";
import { bookmarkActivity } from "../../console/data/activities";
import { accountStore } from "../../core/account/account_store";
import { flagStore } from "../../core/flags/flag_store";
import { LIBRARY_TABS, type Activity } from "../../core/records/activity";
import { ask, tell, withSpinner } from "../../design/dialogs/ask";
import { serviceText } from "../../design/text/service_text";
import { t } from "../../strings";
import { isOwn } from "../card/card_texts";
import { libraryFrame } from "./frame";
import { libraryLocations } from "./locations";
import { removeActivityFromOrg } from "../library_requests";

// What several screens offer with an activity of the library.

/** Keeps a copy in the teacher's own library, of which the page in the frame learns, too. Answers the copy. */
export async function saveToMyLibrary(promptId: string, classId?: string): Promise<Activity | undefined> {
  libraryFrame.bridge?.didTryToBookmark(promptId);
  const saved = await orTell(bookmarkActivity(promptId, null, classId));
  if (!saved) return undefined;
  const { duplicatedActivity: copy, libraryInfo } = saved;
  libraryFrame.bridge?.bookmarkDidSucceed(promptId, copy.prompt_id);
  // Without its class the shelves would forget the grade.
  if (classId) libraryLocations.keepInfo(libraryInfo);
  return copy;
}

/** Sharing stands in for assigning where somebody has no classes. */
export const assignTitle = (): string => (accountStore.currentRole === "org_admin" ? "Share" : "Assign");

export const canAssign = (activity: Activity): boolean =>
  isOwn(activity) || flagStore.isOn("show-share-button");

/** The buttons above a post of the activity while it is shown large. */
export const previewButtons = (
  activity: Activity,
  deeds: { presentFn: () => void; assignShareFn: () => void },
  isOffered = canAssign(activity),
) => ({
  ...deeds,
  // What students answer on is presented.
  shouldShowPresentBtn: isOffered && Boolean(activity.template_item_id),
  shouldShowShareBtn: isOffered,
  shareText: assignTitle(),
});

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
