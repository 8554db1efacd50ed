import { signOut } from "../../console/account/sign_out";
import { ltiErrorTexts, showLtiError } from "../../console/alerts/lti_error";
import { orTell } from "../../console/alerts/or_tell";
import { post } from "../../core/api/request";
import type { SignedInPerson } from "../../core/records/sign_in";
import { ask } from "../../design/dialogs/ask";

/**
 * From now on, an account of a learning platform opens that of whoever has signed in. Somebody else may have left the page
 * open, so it is they who are asked. Answers whether they stay.
 */
export async function connectLaunch({ lms_account, person }: SignedInPerson): Promise<boolean> {
  if (!lms_account) return true;
  const { name, course_name: course, launch_id } = lms_account;
  const account = person.display_name;
  const isTheirs = await ask({
    title: { i18nKey: "ltiIntegration:launch.connectTitle" },
    message: name
      ? { i18nKey: "ltiIntegration:launch.connectMessage", values: { course, name, account } }
      : { i18nKey: "ltiIntegration:launch.connectNamelessMessage", values: { course, account } },
    ok: { i18nKey: "ltiIntegration:launch.connectCta" },
    cancel: { i18nKey: "ltiIntegration:launch.notMeCta" },
  });
  if (isTheirs) {
    // They are signed in all the same, and asked again the next time.
    await orTell(post("/api/lti/connect_account", { lti_launch_id: launch_id }));
    return true;
  }
  await signOut({ reason: "lti_login" });
  showLtiError(ltiErrorTexts("otherPerson"));
  return false;
}
