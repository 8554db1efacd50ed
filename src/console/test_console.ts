import { afterAll, vi } from "vitest";
import { startTestPage } from "../core/store/test_page";
import { defineScreen, ScreenController } from "./screen";

/** Those that a guard needs. */
const PATTERNS = [
  "/",
  "/class/:classId",
  "/login/:continueUrl?",
  "/student/login/:continueUrl?",
  "/logout/:continueUrl?",
];

const emptyScreen = defineScreen(ScreenController, () => null);

/**
 * A running console for tests of its services, against a real service. Alerts only note their words. Import what is
 * tested afterwards: services read the page when they are made.
 */
export async function startTestConsole(patterns = PATTERNS) {
  const kivora = await startTestPage();
  vi.doMock("../design/dialogs/ask", () => import("../design/dialogs/test_alerts"));
  const { alerts, answers } = await import("../design/dialogs/test_alerts");
  vi.stubGlobal("window", document.defaultView);
  vi.stubGlobal("navigator", window.navigator);
  const { openStoredAccount } = await import("../core/account/open_account");
  await openStoredAccount();
  const { beginConsole } = await import("./lifetime");
  const { router } = await import("./router/console_router");

  const ignore = () => {};
  const hooks = { locationChanged: ignore, routeSucceeded: ignore, routeFailed: ignore };
  const { tellFailuresWith } = await import("./alerts/or_tell");
  const { handleRequestError } = await import("./alerts/request_errors");
  afterAll(beginConsole());
  afterAll(tellFailuresWith(handleRequestError));
  router.connect(Object.fromEntries(patterns.map((pattern) => [pattern, { screen: emptyScreen }])), hooks);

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
