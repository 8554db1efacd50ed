import { EndedLink } from "../shared/form_page";
import type { InvitationKind } from "./invitation_kind";

interface InvalidInvitationProps {
  kind: InvitationKind;
  /** The invitation is for another address. */
  isForOther?: boolean;
}

export function InvalidInvitation({ kind, isForOther }: InvalidInvitationProps) {
  return (
    <EndedLink title={isForOther ? "This invitation is for another address" : undefined} button="Go to login">
      {isForOther
        ? `This invitation is not valid for the email you signed up with. Please sign up with the correct email or have the ${kind.sender} send you a new invitation.`
        : `This invitation is not valid or has expired. Please have the ${kind.sender} send you a new invitation.`}
    </EndedLink>
  );
}
