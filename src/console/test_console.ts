import { afterAll, vi } from "vitest";
import { startTestPage } from "../core/store/test_page";
import type { RouteTable } from "./router/console_route";

/** As much of a route as a guard needs. */
const ROUTES: RouteTable = Object.fromEntries(
  [
    "/",
    "/class/:classId",
    "/login/:continueUrl?",
    "/student/login/:continueUrl?",
    "/logout/:continueUrl?",
  ].map((pattern) => [pattern, {}]),
);

/**
 * The console's services as stores and services need them, against a real service. Alerts only note their words.
 * Import what is tested afterwards.
 */
export async function startTestConsole(routes: RouteTable = ROUTES) {
  const kivora = await startTestPage();
  vi.stubGlobal("window", document.defaultView);
  vi.stubGlobal("navigator", window.navigator);
  const { accountStore } = await import("../core/account/account_store");
  await accountStore.initializeFromStorage();
  const { services, startServices } = await import("./services");
  const { ConsoleRouter } = await import("./router/console_router");
  await Promise.all([
    import("./account/account_service"),
    import("./data/class_data_manager"),
    import("./flags/feature_flags_service"),
    import("./navigation/badge_counts_service"),
    import("./navigation/nav_service"),
    import("./requests/server_service"),
    import("./utils/util_service"),
  ]);

  const alerts: string[] = [];
  const openAlertModal = (title: unknown, message?: unknown) => {
    alerts.push([title, message].filter(Boolean).join(": "));
    return { closed: Promise.resolve() };
  };
  const ignore = () => {};
  const hooks = { locationChanged: ignore, routeStarts: ignore, routeSucceeded: ignore, routeFailed: ignore };
  const end = startServices({
    alertService: () => ({ openAlertModal }) as never,
    router: () => new ConsoleRouter(routes, hooks),
  });
  services.serverService.setLogoutCallback(ignore);
  afterAll(end);

  return {
    kivora,
    services,
    alerts,
    /** What stands in the address behind "#". */
    address: () => decodeURIComponent(window.location.hash.slice(1)),
    /** Replies to this address wait for the function that it answers. */
    holdReplies(path: string): () => void {
      const { fetch } = globalThis;
      let letGo = ignore;
      const isFree = new Promise<void>((resolve) => (letGo = resolve));
      vi.stubGlobal("fetch", async (address: string, init?: RequestInit) => {
        const reply = await fetch(address, init);
        if (address.startsWith(path)) await isFree;
        return reply;
      });
      return () => {
        vi.stubGlobal("fetch", fetch);
        letGo();
      };
    },
  };
}
