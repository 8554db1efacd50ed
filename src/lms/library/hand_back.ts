import { orTell } from "../../console/alerts/or_tell";
import { post } from "../../core/api/request";
import type { LtiAssignActivityResult } from "../../core/records/lms";
import { trackScreenEvent } from "../../core/tracking/analytics";

/**
 * Gives the activity to the course's class, and the choice back to the learning platform: the frame leaves for it.
 * False when that came to nothing; the person has been told.
 */
export async function handBack(
  promptId: string,
  launchId: string,
  /** In seconds; "" for at once. */
  time: number | "",
): Promise<boolean> {
  trackScreenEvent("lmsActivityAssigned", "LMSActivityLibrary", {
    promptId,
    launchId,
    scheduledPublishData: Math.max(time || 0, Date.now() / 1000),
  });
  // Without a time it is at once by the service's clock: that of the device may be ahead.
  const params = { prompt_id: promptId, launch_id: launchId, scheduled_publish_date: time || undefined };
  const reply = await orTell(
    post<LtiAssignActivityResult>("/api/lti/assign_activity", null, { query: params }),
  );
  if (!reply) return false;
  submit(reply);
  return true;
}

function submit({ deep_link_return_url, jwt }: LtiAssignActivityResult): void {
  const form = document.createElement("form");
  Object.assign(form, { method: "post", action: deep_link_return_url, hidden: true });
  const field = document.createElement("input");
  Object.assign(field, { type: "hidden", name: "JWT", value: jwt });
  form.append(field);
  document.body.append(form);
  form.submit();
}
