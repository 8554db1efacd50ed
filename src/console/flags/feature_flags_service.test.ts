// @vitest-environment jsdom
import { beforeEach, expect, test, vi } from "vitest";
import { callbacksService } from "../../core/callbacks/callbacks_service";
import type { FeatureFlags } from "../../core/flags/feature_flags";
import { EVENTS } from "../../core/store/user_data";

/**
 * Serves as the executor of the promise that the mocked `get` returns. Its first argument is thus
 * the resolver, and a request stays open until a test calls it.
 */
const asked = vi.fn<(reply: (flags: FeatureFlags) => void) => void>();
const overrides: Record<string, Record<string, unknown>> = { "class.7": { off: false, gone: null } };
/**
 * The mock hands out this very object, so a test can move to another class by changing `classId`.
 */
const router = { current: { params: { classId: "class.7" } } };
vi.mock("../router/console_router", () => ({ router }));
vi.mock("../account/account_service", () => ({
  accountService: { lastAccessedClassId: null, lastAccessedOrgId: null, currentStudentId: false },
}));
vi.mock("../data/class_data_manager", () => ({
  classDataManager: {
    getClassCachedInfo: (id: string) => overrides[id] && { feature_flag_class_overrides: overrides[id] },
  },
}));
vi.mock("../../core/api/request", () => ({ get: () => new Promise<FeatureFlags>(asked) }));
/**
 * Imported here and not at the top, since the mock factories use the constants above, which must
 * have their values by then.
 */
const { FeatureFlagsService } = await import("./feature_flags_service");

let flags: InstanceType<typeof FeatureFlagsService>;
beforeEach(() => {
  asked.mockReset();
  flags = new FeatureFlagsService();
});

test("a class may decide for itself, also to have something off", () => {
  expect(flags.variation("off")).toBeUndefined();
  flags.update({ off: true, gone: 5, on: true });
  // An override counts even when it is false or null; `on` has none and keeps the general value.
  expect(flags.allVariations()).toEqual({ off: false, gone: null, on: true });
  router.current.params.classId = "class.8";
  expect(flags.allVariations()).toEqual({ off: true, gone: 5, on: true });
});

test("one request serves all who ask, and its reply comes too late for the next account", async () => {
  const answers = Promise.all([flags.safeGetVariation("on"), flags.safeGetVariation("on")]);
  expect(asked).toHaveBeenCalledTimes(1);
  // The account is cleared while the request is open, so both callers get undefined in spite of
  // the reply.
  callbacksService.notify(EVENTS.CLEAR_USER_DATA);
  asked.mock.lastCall![0]({ on: true });
  expect(await answers).toEqual([undefined, undefined]);

  void flags.refresh();
  asked.mock.lastCall![0]({ on: "yes" });
  // Lets the promise callbacks run that store the reply.
  await Promise.resolve();
  expect(flags.variation("on")).toBe("yes");
});

test("of two requests the newer one counts, whichever is answered first", async () => {
  void flags.refresh();
  // With `true` a second request goes out although the first is still open.
  void flags.refresh(true);
  const [first, second] = asked.mock.calls.map(([reply]) => reply);
  second!({ size: 2 });
  // The older reply arrives last and must not replace size 2 with 1.
  first!({ size: 1 });
  await Promise.resolve();
  expect(flags.variation("size")).toBe(2);
});
