import { orTell } from "../../console/alerts/or_tell";
import type { Activity } from "../../core/records/activity";
import { withSpinner } from "../../design/dialogs/ask";
import { openEditActivity } from "../dialogs";
import { copyAndEdit } from "../library_requests";
import { loadForEditing } from "../load_for_editing";

/** Answers what was saved. Of somebody else's activity the teacher changes a copy of their own. */
export async function editOwnCopy(activity: Activity): Promise<Activity | undefined> {
  const own = activity.permissions?.can_edit
    ? await loadForEditing(activity)
    : await orTell(withSpinner("Copying...", copyAndEdit(activity.prompt_id)));
  return own && openEditActivity({ activity: own }).result;
}
