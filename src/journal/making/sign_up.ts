import { bookmarkActivity } from "../../console/data/activities";
import { orTell } from "../../console/alerts/or_tell";
import { router } from "../../console/router/console_router";
import { trackingService } from "../../console/tracking/tracking_service";
import { accountStore } from "../../core/account/account_store";
import { withSpinner } from "../../design/dialogs/ask";
import { dialog } from "../../design/dialogs/open_dialog";
import type { PostInMaking } from "./post_in_making";

/** Closes once they are signed in. */
const openTryItSignup = dialog(() => import("./try_it_signup_dialog"), {
  name: "tryItSignup",
  fillsPhones: true,
});

/**
 * A visitor has tried an activity. In a new account they find what they made as the first post of their class; whoever
 * had an account before finds the activity in their library. True when the post is to be sent.
 */
export async function signUp(post: PostInMaking): Promise<boolean> {
  trackingService.trackGenericEvent("public_library_link", "try_it_green_check");
  const result = await openTryItSignup().result;
  if (!result) return false;
  const classId = accountStore.teachesSummaryList[0]?.class_id;
  if (result.isNewAccount && classId) {
    post.classId = classId;
    return true;
  }
  const { prompt_id } = post.attributes.activity!;
  await orTell(withSpinner("Loading...", bookmarkActivity(prompt_id)));
  post.release();
  router.location.setPath("/activities/library").setSearch({ promptId: prompt_id });
  return false;
}
