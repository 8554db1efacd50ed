import { orTell } from "../../console/alerts/or_tell";
import { features } from "../../console/features";
import { accountStore } from "../../core/account/account_store";
import { flagStore } from "../../core/flags/flag_store";
import type { Activity } from "../../core/records/activity";
import { ask, tell, withSpinner } from "../../design/dialogs/ask";
import { tellAssigned } from "../assigning/tell_assigned";
import { openActivityShareMenu, openAssignActivity, openAssignToClasses } from "../dialogs";
import { getSharedActivity } from "../library_requests";
import { bookmarkActivity, getActivityById } from "../../console/data/activities";
import { writeLessonCopies } from "./lesson_copies";
import { libraryFrame, type PageParameters } from "./frame";
import { libraryNews } from "./news";

/** The teacher's own copy where there is one, else what the library holds. */
export function loadFromLibrary({
  promptId,
  userPromptId,
}: Pick<PageParameters, "promptId" | "userPromptId">): Promise<Activity | undefined> {
  if (userPromptId) return orTell(getActivityById(userPromptId));
  return promptId ? orTell(getSharedActivity(promptId)) : Promise.resolve(undefined);
}

export async function assign(activity: Activity): Promise<void> {
  libraryNews.hide();
  const { currentRole, teachesSummaryList } = accountStore;
  // Administrators have no class: they share with those who do.
  if (currentRole === "org_admin") {
    openActivityShareMenu({ activity });
    return;
  }
  if (!teachesSummaryList.length) {
    const question = { title: "You don't have any classes yet.", ok: "Create your first class!" };
    if (await ask(question)) features.openNewClassModal(true);
    return;
  }
  // One press gives it to the first of them.
  const here = accountStore.getUserClassId();
  const classes = teachesSummaryList.toSorted(
    (one, other) => Number(other.class_id === here) - Number(one.class_id === here),
  );
  if (flagStore.isOn("bts-2023-activity-playlists")) {
    openAssignActivity({ activity, classes });
    return;
  }
  const assigned = await openAssignToClasses({ activity, classes }).result;
  if (assigned) tellAssigned(assigned);
}

/**
 * What the page shows is what others get. A lesson stands there as it is now, with what the teacher has changed of it: their
 * copy follows it when it is saved again.
 */
async function loadShown(parameters: PageParameters): Promise<Activity | undefined> {
  const { promptId, userPromptId, containerId } = parameters;
  const isSavedLesson = promptId && promptId === containerId && userPromptId && userPromptId !== promptId;
  if (!isSavedLesson) return loadFromLibrary(parameters);
  return (await orTell(bookmarkActivity(promptId)))?.duplicatedActivity;
}

/** Assigns to classes, or shares with other teachers. */
export async function share(parameters: PageParameters): Promise<void> {
  const activity = await withSpinner(undefined, loadShown(parameters));
  if (!activity) return;
  if (parameters.shareToOtherTeachers) {
    const shareType = parameters.shareType as "freeTeacherLesson" | undefined;
    openActivityShareMenu({ activity, shareType });
  } else await assign(activity);
}

/** An activity of a lesson goes with the lesson: that is saved first, if the teacher hasn't done so. */
export async function shareContained(parameters: PageParameters): Promise<void> {
  const userPromptId = parameters.userPromptId ?? (await saveLesson(parameters));
  if (userPromptId) await share({ ...parameters, userPromptId });
}

/** Saves the lesson around an activity. Answers the id of the teacher's copy of that activity. */
export async function saveLesson({ containerId, promptId }: PageParameters): Promise<string | undefined> {
  if (!containerId || !promptId) return undefined;
  const saved = await orTell(withSpinner("Saving...", bookmarkActivity(containerId)));
  if (!saved) return undefined;
  const copyId = writeLessonCopies(saved.duplicatedActivity, promptId);
  if (!copyId) {
    libraryFrame.reload();
    void tell({ title: "This activity is no longer part of the lesson." });
  }
  return copyId;
}
