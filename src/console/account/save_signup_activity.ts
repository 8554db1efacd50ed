import { changeSession } from "./account_session";
import { findSignupActivity, keepSignupActivity } from "./signup_activity";
import { tellError } from "../alerts/or_tell";
import type { ApiError } from "../../core/api/api_error";
import { post } from "../../core/api/request";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import { withSpinner } from "../../design/dialogs/ask";

const saving = new OneAtATime();

/** A teacher who has signed up from an activity finds it in their library, whichever screen of their class comes first. */
export async function saveSignupActivity(classId: string): Promise<void> {
  const activity = findSignupActivity();
  if (!activity) return;
  await saving.run(async () => {
    const params = {
      class_id: classId,
      prompt_id: activity.promptId,
      share_token: activity.shareToken,
    };
    try {
      const request = post("/api/prompt/share/add", params);
      await withSpinner("Adding your signup activity to your library...", request);
      keepSignupActivity(undefined);
      changeSession({ hasSavedSignupActivity: true });
    } catch (error) {
      // One that is gone won't come back; after a lost connection the next screen tries again.
      if ((error as ApiError).suggestedAction === "cancel") keepSignupActivity(undefined);
      void tellError(error);
    }
  });
}
