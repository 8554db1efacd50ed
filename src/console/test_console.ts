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
 * A running console for tests of its services, against a real service. Alerts only note their words. Import what is
 * tested afterwards: services read the page when they are made.
 */
export async function startTestConsole(routes: RouteTable = ROUTES) {
  const kivora = await startTestPage();
  vi.doMock("../design/dialogs/ask", () => import("../design/dialogs/test_alerts"));
  const { alerts, answers } = await import("../design/dialogs/test_alerts");
  vi.stubGlobal("window", document.defaultView);
  vi.stubGlobal("navigator", window.navigator);
  const { accountStore } = await import("../core/account/account_store");
  await accountStore.initializeFromStorage();
  const { beginConsole } = await import("./lifetime");
  const { router } = await import("./router/console_router");

  const ignore = () => {};
  const hooks = { locationChanged: ignore, routeStarts: ignore, routeSucceeded: ignore, routeFailed: ignore };
  const { tellFailuresWith } = await import("./alerts/or_tell");
  const { handleRequestError } = await import("./utils/request_errors");
  afterAll(beginConsole());
  afterAll(tellFailuresWith(handleRequestError));
  router.connect(routes, hooks);

  return {
    kivora,
    alerts,
    answers,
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
