// @vitest-environment jsdom
import { renderToString } from "react-dom/server";
import { beforeAll, expect, test, vi } from "vitest";
import { setLtiContinueUrl, setLtiLaunchId, setLtiRole } from "../../core/account/lti_launch";
import { loadi18nNamespaces } from "../../strings";

const isInFrame = vi.fn<() => boolean>();
vi.mock("../../core/environment/is_in_frame", () => ({ isInFrame }));
const { LtiErrorPage } = await import("./error_page");

beforeAll(() => loadi18nNamespaces());

const TITLE = "This went wrong";
const OTHER_ACCOUNT = "Sign In with a Different Kivora Account";
const CLOSE = "Close Window And Retry";

test.each<[string, { code?: number; inFrame?: boolean; unknownPlace?: boolean }, string[], string[]]>([
  ["a failure has its own words", {}, [TITLE, "Details"], [OTHER_ACCOUNT, CLOSE]],
  ["a notice has no title", { code: 1214 }, ["Details"], [TITLE, "lti_error", OTHER_ACCOUNT]],
  ["a wrong password", { code: 900 }, ["Uh oh! Invalid password or email address.", OTHER_ACCOUNT], [TITLE]],
  ["somebody else's account", { code: 1201 }, [TITLE, OTHER_ACCOUNT], [CLOSE]],
  ["in a tab of its own", { code: 1218, inFrame: false }, [TITLE, CLOSE], [OTHER_ACCOUNT]],
  ["without a place to go on to", { code: 900, unknownPlace: true }, ["Details"], [OTHER_ACCOUNT, CLOSE]],
])("%s", (_, { code, inFrame = true, unknownPlace }, shown, missing) => {
  isInFrame.mockReturnValue(inFrame);
  setLtiLaunchId("launch-1");
  setLtiRole("teacher");
  setLtiContinueUrl(unknownPlace ? null : "%2Flti%2Fitem%2F5");
  const error = { uiTitle: TITLE, uiMessage: "Details", code };
  const page = renderToString(<LtiErrorPage error={error} onSignIn={() => {}} />);
  for (const text of [...shown, "View Help and FAQs"]) expect(page).toContain(text);
  for (const text of [...missing, "Try again"]) expect(page).not.toContain(text);
});
