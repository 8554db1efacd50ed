import { isConsoleRunning, services } from "../services";

/**
 * Answers whether the person is still at the same address. What ends after they have gone on must not move them, and a
 * screen stays on show until the next one is ready.
 */
export function watchPlace(): () => boolean {
  const { location } = services.router;
  const { path } = location;
  return () => isConsoleRunning() && location.path === path;
}
