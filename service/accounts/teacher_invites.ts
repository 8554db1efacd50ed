import { sharedActivity } from "../activities/library";
import type { Tables } from "../database/tables";
import type { ApiRequest } from "../http/api";
import { photoUrl } from "../people/icons";
import { personRow } from "../people/rows";

type InviteRow = Tables["teacher_invite"];

/** Fills the sign-up form of an invited teacher. Without an invitation the form stays empty. */
export function inviteInfo(request: ApiRequest) {
  const { service, db } = request;
  const invite = requestedInvite(request);
  const inviter = invite && personRow(db, invite.inviter_id);
  return {
    external_email: invite?.email,
    external_first_name: invite?.first_name,
    external_last_name: invite?.last_name,
    inviter_name: inviter?.display_name,
    inviter_first_name: inviter?.first_name,
    inviter_profile_url: photoUrl(service, inviter?.photo),
    // What the inviter shares. Whoever has the link may read it.
    prompt: request.parameters.has("prompt_id") ? sharedActivity(request) : undefined,
  };
}

export function registerInviteClick(request: ApiRequest): void {
  request.db.run("UPDATE teacher_invite SET click_count = click_count + 1 WHERE invite_id = @inviteId", {
    inviteId: requestedInvite(request)?.invite_id,
  });
}

/** Both ids of the link have to fit: one alone may have been guessed. */
function requestedInvite({ db, parameters }: ApiRequest): InviteRow | undefined {
  return db.get<InviteRow>(
    "SELECT * FROM teacher_invite WHERE invite_id = @inviteId AND external_id = @externalId",
    {
      inviteId: parameters.optionalText("invite_id"),
      externalId: parameters.optionalText("external_id"),
    },
  );
}
