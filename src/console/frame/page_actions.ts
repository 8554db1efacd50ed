import { browserHistory } from "../../core/routing/history";
import { router } from "../router/console_router";

/** One step back; the sign-in page inside a learning platform goes back to the choice of a role. */
export function goBack(): void {
  const { location, current } = router;
  if (location.path.startsWith("/login") && current?.params.lti_launch_id) {
    location.setPath("/login").setSearchParam("role", null);
  } else {
    browserHistory.goBack();
  }
}
