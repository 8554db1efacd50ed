/*
 * Answers two questions of staff about invitations: what a given activity looks like, and whether
 * a person is currently asked to tell colleagues of activities. The second can also end a pause,
 * which is noted as a deed on that person. Both throw when the activity isn't found or the person
 * can't be looked up.
 */
import type { Activity } from "../../../src/core/records/activity";
import type { InvitePause } from "../../../src/core/records/library_approval";
import { activityRow } from "../../access/activities";
import { noSuchActivity } from "../../activities/activities";
import { declinedInvites, endInvitePause, invitePauseOf } from "../../activities/invite_pause";
import { presentActivity } from "../../activities/presenters";
import { noteDeed } from "../../core/deeds";
import { foundPerson } from "../people/found_person";
import type { StaffRequest } from "../rights";

export function anyActivity({ service, parameters, session }: StaffRequest): { prompt: Activity } {
  // Spaces around a pasted id are dropped, as they would keep it from matching.
  const activity = activityRow(service, parameters.text("prompt_id").trim());
  if (!activity) throw noSuchActivity();
  const { personId } = session;
  // Staff get the activity as a reader would, not as its author.
  return { prompt: presentActivity(service, activity, { relation: "reader", personId }) };
}

/** Whether somebody is asked to invite colleagues, after it was made so again if that is wanted. */
export function checkInvitePause(request: StaffRequest): InvitePause {
  const { service, parameters } = request;
  const { person_id } = foundPerson(request, "email");
  // Comes before the pause is read, so the answer already shows the state after clearing.
  if (parameters.flag("clear_suppression")) {
    endInvitePause(service, person_id);
    noteDeed(request, person_id, "Let them be asked to invite colleagues again");
  }
  const until = invitePauseOf(service, person_id);
  // A missing pause is undefined, which JSON would leave out, so it is sent as null.
  return {
    is_activity_suppressed: until !== undefined,
    activity_suppressed_until: until ?? null,
    activity_decline_count: declinedInvites(service, person_id),
    // Nothing of this kind comes by itself yet.
    is_item_suppressed: false,
    item_approval_suppressed_until: null,
    item_approval_decline_count: 0,
    banner_suppressed_until: null,
    school_selection_banner_suppressed: null,
  };
}
