// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from "vitest";
import { setLtiContinueUrl, setLtiLaunchId } from "../../core/account/lti_launch";
import { alerts, answers } from "../../design/dialogs/test_alerts";
import { getLtiError } from "./lti_error";

const reload = vi.fn<() => void>();
/**
 * Shared by all tests and not restored by `beforeEach`: a test that changes `path` has to put it
 * back.
 */
const location = { path: "/class/7", reload };
const router = { location, screen: {} };
const signOut = vi.fn<() => void>();
vi.mock("../../design/dialogs/ask", () => import("../../design/dialogs/test_alerts"));
vi.mock("../router/console_router", () => ({ router }));
vi.mock("../account/sign_out", () => ({ leadToSignIn: signOut }));
/**
 * Imported only now, because loading it runs the mock factories, which read `router` and
 * `signOut`.
 */
const { handleRequestError, handleRequestWarning } = await import("./request_errors");

beforeEach(() => {
  vi.clearAllMocks();
  // Emptied in place, since an imported binding can't be assigned anew.
  alerts.length = 0;
});

const words = { error_title: "Oh", error_message: "no" };

// The numbers are the expected alerts, sign-outs and reloads. Code 610 without words gives 0, 0,
// 0: no alert is made, so the handler skips `react`, which would sign out.
test.each([
  ["is told", words, [1, 0, 0]],
  ["without words says nothing", { error_code: 610 }, [0, 0, 0]],
  ["of a session that ended signs out", { ...words, error_code: 610 }, [1, 1, 0]],
  ["about a stale screen makes it anew", { ...words, error_code: 709 }, [1, 0, 1]],
  ["for which the person is being moved stays silent", { status_code: 403 }, [0, 0, 0]],
])("an error %s", async (_, error, [count, signOuts, reloads]) => {
  await handleRequestError(error);
  expect(alerts).toHaveLength(count!);
  expect(signOut).toHaveBeenCalledTimes(signOuts!);
  expect(reload).toHaveBeenCalledTimes(reloads!);
});

test("what every request of a screen runs into is told once a screen", async () => {
  const error = { ...words, error_code: 705 };
  // The first call notes the screen before it first waits, so the second already finds it told.
  await Promise.all([handleRequestError(error), handleRequestError(error)]);
  expect(alerts).toHaveLength(1);
  // Screens are compared by identity, so a new empty object counts as another screen.
  router.screen = {};
  await handleRequestError(error);
  expect(alerts).toHaveLength(2);
});

test("alike failures of a screen make one alert, also with a button of the service's own", async () => {
  // There is no `error_code`, so the once-a-screen rule doesn't apply: it is `tellFailure` that
  // joins the two.
  const error = { ...words, error_alert_button: { title: "Why?", action: "close" } };
  await Promise.all([handleRequestError(error), handleRequestError(error)]);
  expect(alerts).toHaveLength(1);
});

test("a screen that is stale again under the same alert isn't made anew once more", async () => {
  const error = { ...words, error_code: 709 };
  // Both calls get the same alert, and `react` reloads once for each alert. The later call gets a
  // new one, hence the second reload.
  await Promise.all([handleRequestError(error), handleRequestError(error)]);
  expect(reload).toHaveBeenCalledTimes(1);
  await handleRequestError(error);
  expect(reload).toHaveBeenCalledTimes(2);
});

test("who is on the way to the sign-in hears there that the session has ended", async () => {
  location.path = "/logout/%2Fclass%2F7";
  await handleRequestError({ ...words, error_code: 610 });
  // Put back before the check, so that a failing one can't leave the path to later tests.
  location.path = "/class/7";
  expect(alerts).toEqual([]);
});

test("within a learning platform only what needs another account takes the place of the page", async () => {
  setLtiLaunchId("launch.1");
  setLtiContinueUrl("%2Flti%2Fitem%2F5");
  await handleRequestError({ ...words, error_code: 5 });
  expect([alerts.length, getLtiError()]).toEqual([1, null]);
  // Code 1201 needs another account and a continue URL is set, so the error goes to the page and
  // the alerts stay at 1.
  await handleRequestError({ ...words, error_code: 1201 });
  setLtiLaunchId(null);
  expect(getLtiError()).toEqual({ uiTitle: "Oh", uiMessage: "no", code: 1201 });
  expect(alerts).toHaveLength(1);
});

test("a warning asks whether to go on", async () => {
  const warning = { ...words, error_alert_button: { title: "Delete anyway", action: "continue" } };
  // The two calls below use up the answers in this order.
  answers.push("goOn", "cancel");
  expect([await handleRequestWarning(warning), await handleRequestWarning(warning)]).toEqual([true, false]);
});
