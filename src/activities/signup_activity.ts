import { runInAction } from "mobx";
import { accountSession } from "../console/account/account_session";
import { orTell } from "../console/alerts/or_tell";
import { withSpinner } from "../design/dialogs/ask";
import { addSharedPromptToLibrary } from "./library_requests";

let isSaving = false;

/** A teacher who has signed up from an activity finds it in their library, whichever screen of their class comes first. */
export async function saveSignupActivity(classId: string): Promise<void> {
  const signup = accountSession.signupPromptInfo;
  const { promptId, shareToken } = signup;
  if (!promptId || !shareToken || isSaving) return;
  isSaving = true;
  const saving = addSharedPromptToLibrary(classId, promptId, shareToken);
  const isSaved = await orTell(withSpinner("Adding your signup activity to your library...", saving));
  isSaving = false;
  if (!isSaved) return;
  const saved = { showPromptBanner: true, promptId: undefined, shareToken: undefined };
  runInAction(() => Object.assign(signup, saved));
}
