import { bookmarkActivity } from "../../console/data/activities";
import { orTell } from "../../console/alerts/or_tell";
import { router } from "../../console/router/console_router";
import { trackingService } from "../../console/tracking/tracking_service";
import { accountStore } from "../../core/account/account_store";
import { withSpinner } from "../../design/dialogs/ask";
import { dialog } from "../../design/dialogs/open_dialog";
import type { PostMaker } from "./post_maker";

/** Closes once they are signed in. */
const openTryItSignup = dialog(() => import("./try_it_signup_dialog"), {
  name: "tryItSignup",
  fullWidth: true,
  fillsPhones: true,
});

/**
 * A visitor has tried an activity. In a new account they find what they made as the first post of their class; whoever
 * had an account before finds the activity in their library.
 */
export async function signUp(maker: PostMaker): Promise<void> {
  trackingService.trackGenericEvent("public_library_link", "try_it_green_check");
  const result = await openTryItSignup().result;
  if (!result) return;
  const classId = accountStore.teachesSummaryList[0]?.class_id;
  if (result.isNewAccount && classId) {
    maker.classId = classId;
    await maker.sender.send();
    return;
  }
  const { prompt_id } = maker.attributes.promptObj!;
  await orTell(withSpinner("Loading...", bookmarkActivity(prompt_id)));
  maker.release();
  router.location.setPath("/activities/library").setSearch({ promptId: prompt_id });
}
