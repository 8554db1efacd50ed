import { watchConsole } from "../lifetime";
import { router } from "./console_router";

/**
 * Answers whether the person is still at the same address, on the same visit: they may have gone and come back. What ends
 * after they have gone on must not move them, and a screen stays on show until the next one is ready. A screen asks from
 * its `start` on, as the one before stands until then.
 */
export function watchPlace(): () => boolean {
  const { location, screen } = router;
  const { path } = location;
  const runsOn = watchConsole();
  return () => runsOn() && router.screen === screen && location.path === path;
}
