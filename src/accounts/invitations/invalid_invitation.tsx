/*
 * Tells why an invitation cannot be used and offers one button to the login. One that has ended
 * gets the plain button; one for another address gets a login link that carries the current path
 * along.
 */
import { router } from "../../console/router/console_router";
import { EndedLink } from "../shared/form_page";
import type { InvitationKind } from "./invitation_kind";

interface InvalidInvitationProps {
  kind: InvitationKind;
  /** The invitation is for another address. */
  isForOther?: boolean;
}

export function InvalidInvitation({ kind, isForOther }: InvalidInvitationProps) {
  if (!isForOther) {
    return (
      <EndedLink button="Go to login">
        {`This invitation is not valid or has expired. Please have the ${kind.sender} send you a new invitation.`}
      </EndedLink>
    );
  }
  // Signs out first, and leads back here with the right account.
  const search = { force_login: "signin", continueUrl: router.location.path, ...kind.signUpMark };
  // URLSearchParams escapes the path, so an "&" or "/" in `continueUrl` stays inside that one
  // parameter.
  return (
    <EndedLink
      title="This invitation is for another address"
      button="Go to login"
      href={`#/login?${new URLSearchParams(search)}`}
    >
      {`This invitation is not valid for the email you signed up with. Please sign up with the correct email or have the ${kind.sender} send you a new invitation.`}
    </EndedLink>
  );
}
