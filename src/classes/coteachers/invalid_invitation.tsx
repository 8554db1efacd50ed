/*
 * Tells a visitor that their invitation can't be used, and offers the login page as the one way on
 * from here.
 */
import { navService } from "../../console/navigation/nav_service";
import { Button } from "../../design/core/button";

export function InvalidInvitation() {
  return (
    <>
      <p>
        This invitation is not valid or has expired. Please have the teacher of the class send you a new
        invitation.
      </p>
      <Button variant="contained" color="primary" onClick={() => navService.goToPath("/login/", true)}>
        Go to login
      </Button>
    </>
  );
}
