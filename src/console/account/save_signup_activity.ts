import { changeSession } from "./account_session";
import { findSignupActivity, keepSignupActivity } from "./signup_activity";
import { tellError } from "../alerts/or_tell";
import type { ApiError } from "../../core/api/api_error";
import { post } from "../../core/api/request";
import { withSpinner } from "../../design/dialogs/ask";

let isSaving = false;

/** A teacher who has signed up from an activity finds it in their library, whichever screen of their class comes first. */
export async function saveSignupActivity(classId: string): Promise<void> {
  const activity = findSignupActivity();
  if (!activity || isSaving) return;
  isSaving = true;
  try {
    const params = {
      class_id: classId,
      prompt_id: activity.promptId,
      share_token: activity.shareToken,
    };
    const saving = post("/api/prompt/share/add", params);
    await withSpinner("Adding your signup activity to your library...", saving);
    keepSignupActivity(undefined);
    changeSession({ hasSavedSignupActivity: true });
  } catch (error) {
    // One that is gone won't come back; after a lost connection the next screen tries again.
    if ((error as ApiError).suggestedAction === "cancel") keepSignupActivity(undefined);
    void tellError(error);
  } finally {
    isSaving = false;
  }
}
