import { navService } from "../navigation/nav_service";
import { router } from "../router/console_router";

/** One step back; the sign-in page inside a learning platform goes back to the choice of a role. */
export function goBack(): void {
  const { location, current } = router;
  if (location.path.startsWith("/login") && current?.params.lti_launch_id) {
    location.setPath("/login").setSearchParam("role", null);
  } else {
    navService.goBack();
  }
}
