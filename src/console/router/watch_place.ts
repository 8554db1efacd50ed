import { watchConsole } from "../lifetime";
import { router } from "./console_router";

/**
 * Answers whether the person is still at the same address, and hasn't been elsewhere meanwhile. What ends after they have
 * gone on must not move them, and a screen stays on show until the next one is ready.
 */
export function watchPlace(): () => boolean {
  const { location } = router;
  const { path, visit } = location;
  const runsOn = watchConsole();
  return () => runsOn() && location.visit === visit && location.path === path;
}
