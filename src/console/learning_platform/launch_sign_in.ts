import { getLtiContinueUrl, getLtiLaunchId, getLtiRole } from "../../core/account/lti_launch";
import type { ConsoleLocation } from "../router/console_location";
import { router } from "../router/console_router";

/** To the sign-in page as the learning platform has opened it: it knows the role, and leads on to what somebody came for. */
export function goToLaunchSignIn(): ConsoleLocation {
  const role = getLtiRole();
  const isStudent = role === "student";
  return router.location.setPath(isStudent ? "/student/login" : "/login").setSearch({
    lti_launch_id: getLtiLaunchId(),
    ...(!isStudent && { role }),
    continueUrl: getLtiContinueUrl(),
  });
}
