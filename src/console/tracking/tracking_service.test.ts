// @vitest-environment jsdom
import { runInAction } from "mobx";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { accountStore } from "../../core/account/account_store";

const analytics = vi.fn<(...command: unknown[]) => void>();
/**
 * Vitest moves vi.mock above the imports, so a factory may run while accountStore is loading.
 * Hoisting makes sure that post exists by then.
 */
const { post } = vi.hoisted(() => ({
  post: vi.fn<(url: string, params: object) => Promise<object>>(async () => ({})),
}));
const router = { location: { path: "" }, current: { pattern: "", params: {} } };
vi.mock("../router/console_router", () => ({ router }));
vi.mock("../account/account_session", () => ({ accountSession: { isNewTeacherAccount: true } }));
vi.mock("../data/location_service", () => ({
  locationService: { isCountryAGoogleBlockedCountries: () => false },
}));
vi.mock("../../core/api/request", () => ({ post }));
const { TrackingService } = await import("./tracking_service");

let tracking: InstanceType<typeof TrackingService>;
beforeEach(() => {
  vi.stubGlobal("ga", analytics);
  // A new service for each test, as it remembers the last click_info it has reported.
  tracking = new TrackingService();
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

function visit(path: string, pattern: string, params: object = {}): void {
  // Changes the object in place, because the service holds a reference to this same router.
  Object.assign(router, { location: { path }, current: { pattern, params } });
  tracking.trackRouteChange();
}

test("a visit is counted by its screen, never by the ids and tokens of its address", () => {
  runInAction(() => Object.assign(accountStore, { status: "AUTHED_USER", currentRole: "teacher" }));
  visit("/change_password/secret", "/change_password/:passwordToken");
  visit("/class/class.7/person.felix", "/class/:classId/:studentId?");
  // These tell themselves what they show.
  visit("/item/item.9", "/item/:itemId");
  // Left out because the role is teacher and the mocked session says the account is new; otherwise
  // its pattern would be sent.
  visit("/empty_user", "/empty_user");
  // A continueUrl among the params is enough to leave a visit out, whatever its path.
  visit("/login/%2Fclass%2F7", "/login/:continueUrl?", { continueUrl: "/class/7" });
  expect(analytics.mock.calls).toEqual(
    ["/change_password/:passwordToken", "/class/:classId/:studentId?"].map((page) => [
      "send",
      "pageview",
      { page, dimension1: "teacher" },
    ]),
  );
});

test("of the links in mails a few are reported, each once", () => {
  // 0.04 * 100 is 4, below the limit of 5, so this click counts. The second visit has the same
  // click_info and is passed over. Later 0.05 * 100 is 5, which is no longer below the limit, so
  // digest.2 isn't sent although it is new.
  const chance = vi.spyOn(Math, "random").mockReturnValue(0.04);
  visit("/family/feed", "/family/feed", { click_info: "digest.1" });
  visit("/family/journals", "/family/journals", { click_info: "digest.1" });
  chance.mockReturnValue(0.05);
  visit("/family/feed", "/family/feed", { click_info: "digest.2" });
  expect(post.mock.calls.map(([url, params]) => [url, params])).toEqual([
    ["/api/email/click", { click_info: "digest.1" }],
  ]);
});
