import { orTell } from "../../console/alerts/or_tell";
import { accountStore } from "../../core/account/account_store";
import { flagStore } from "../../core/flags/flag_store";
import type { Activity } from "../../core/records/activity";
import { ItemType } from "../../core/records/enums";
import { openURLInNewWindow } from "../../core/utils/open_url";
import { safeHref } from "../../core/utils/safe_href";
import { withSpinner } from "../../design/dialogs/ask";
import { openItemPreview } from "../../journal";
import { openActivityShareMenu } from "../dialogs";
import { getSharedActivity } from "../library_requests";
import { bookmarkActivity, getActivityById } from "../../console/data/activities";
import { writeLessonCopies } from "./lesson_copies";
import type { LibraryController } from "./library_controller";
import type { Parameters } from "./messages";

/** The teacher's own copy where there is one, else what the library holds. */
export function loadFromLibrary({
  promptId,
  userPromptId,
}: Pick<Parameters, "promptId" | "userPromptId">): Promise<Activity | undefined> {
  if (userPromptId) return orTell(getActivityById(userPromptId));
  return promptId ? orTell(getSharedActivity(promptId)) : Promise.resolve(undefined);
}

/** Assigns to classes, or shares with other teachers. */
export async function share(library: LibraryController, parameters: Parameters): Promise<void> {
  const activity = await withSpinner(undefined, loadFromLibrary(parameters));
  if (!activity) return;
  if (parameters.shareToOtherTeachers) {
    const shareType = parameters.shareType as "freeTeacherLesson" | undefined;
    openActivityShareMenu({ promptObj: activity, shareType });
  } else await library.assign(activity);
}

/** An activity of a lesson goes with the lesson: that is saved first, if the teacher hasn't done so. */
export async function shareContained(library: LibraryController, parameters: Parameters): Promise<void> {
  const userPromptId = parameters.userPromptId ?? (await saveLesson(parameters));
  if (userPromptId) await share(library, { ...parameters, userPromptId });
}

/** Saves the lesson around an activity. Answers the id of the teacher's copy of that activity. */
export async function saveLesson({ containerId, promptId }: Parameters): Promise<string | undefined> {
  if (!containerId || !promptId) return undefined;
  const saved = await orTell(withSpinner("Saving...", bookmarkActivity(containerId)));
  if (!saved) return undefined;
  const { prompt_id, contained_prompt_ids = [] } = saved.duplicatedActivity;
  return writeLessonCopies(prompt_id, contained_prompt_ids, promptId);
}

/** The work alone, with what one may want to do with it. */
export async function previewActivity(library: LibraryController, parameters: Parameters): Promise<void> {
  const activity = await withSpinner(undefined, loadFromLibrary(parameters));
  const item = activity?.preview_item;
  if (!activity || !item) return;
  if (item.primary_item_type === ItemType.LINK) {
    const address = safeHref(item.attachment?.url);
    if (address) openURLInNewWindow(address);
    return;
  }
  const isOwn = activity.author_id === accountStore.personId;
  const isOffered = !parameters.isPreviewOnly && (isOwn || flagStore.isOn("show-share-button"));
  const isAdministrator = accountStore.currentRole === "org_admin";
  openItemPreview({
    item,
    options: {
      name: activity.name,
      presentFn: () => void library.presentation.present(activity),
      assignShareFn: () => void shareContained(library, parameters),
      // What students answer on is presented.
      shouldShowPresentBtn: isOffered && Boolean(activity.template_item_id),
      shouldShowShareBtn: isOffered,
      shareText: isAdministrator ? "Share" : "Assign",
    },
  });
}
