import { navService } from "../../console/navigation/nav_service";
import { Button } from "../../design/core/button";
import type { InvitationKind } from "./invitation_kind";

interface InvalidInvitationProps {
  kind: InvitationKind;
  /** The invitation is for another address. */
  isForOther?: boolean;
}

export function InvalidInvitation({ kind, isForOther }: InvalidInvitationProps) {
  return (
    <>
      <p>
        {isForOther
          ? `This invitation is not valid for the email you signed up with. Please sign up with the correct email or have the ${kind.sender} send you a new invitation.`
          : `This invitation is not valid or has expired. Please have the ${kind.sender} send you a new invitation.`}
      </p>
      <Button variant="contained" color="primary" onClick={() => navService.goToPath("/login/", true)}>
        Go to login
      </Button>
    </>
  );
}
