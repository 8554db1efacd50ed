// @vitest-environment jsdom
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { TaskInfo } from "../../core/records/tasks";
import type { OpenDialog } from "../../design/dialogs/open_dialog";

/** What the service says to each question about the task, the last one for ever. */
let answers: Partial<TaskInfo>[] = [];
/**
 * Goes into the reply to the post and into each polled answer, so the id stays "task.1"
 * throughout, while `answers` supplies status, progress and result.
 */
const begun = { task_info_id: "task.1", polling_interval: 1 };

vi.mock("../../design/dialogs/ask", () => import("../../design/dialogs/test_alerts"));
// `answers` is read at the time of each question, so a test can swap the list halfway and the next
// poll already sees the new one.
vi.mock("../../core/api/request_as_user", () => ({
  getAsUser: async () => ({ ...begun, ...(answers.length > 1 ? answers.shift() : answers[0]) }),
}));
vi.mock("../../core/api/request", () => ({
  get: async () => ({}),
  post: async () => begun,
}));

const { Audience } = await import("./audience");
const { Sending } = await import("./sending");
const { alerts } = await import("../../design/dialogs/test_alerts");
const dismiss = vi.fn<() => void>();
const dialog = { dismiss } as unknown as OpenDialog;

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  // Emptied in place, because the mocked module holds on to this very array.
  alerts.length = 0;
  dismiss.mockClear();
});

/**
 * The async variant lets promises settle between timers. With the plain one the polls would never
 * get their answers while the clock runs.
 */
const seconds = (count: number) => vi.advanceTimersByTimeAsync(count * 1000);

test("the bar waits where the service waits, and climbs while it works", async () => {
  const audience = new Audience(dialog, "payload");
  const { task } = audience;
  answers = [{ status: "WAITING" }];
  audience.generate();
  expect([audience.page, task.bar.progress]).toEqual(["generating", 0]);
  // A whole minute, so that 30 shows a bar that has come to rest and not one passing by.
  await seconds(60);
  expect(task.bar).toMatchObject({ message: "Preparing...", progress: 30 });
  answers = [{ status: "PROCESSING" }];
  await seconds(2);
  expect(task.bar.progress).toBeGreaterThanOrEqual(60);
  await seconds(60);
  expect(task.bar).toMatchObject({ message: "Processing...", progress: 90 });
  // The mocked question isn't answered with yes, so the dialog must stay open: one alert, no
  // dismissal.
  await audience.leave();
  expect([alerts, dismiss.mock.calls]).toEqual([["Exit?: Are you sure you want to exit?"], []]);
  answers = [{ status: "SUCCEED", result: { s3_url: "/table", messages: "" } }];
  // Long enough for the next poll and for the pause in which the full bar shows without a result.
  await seconds(3);
  expect([task.bar.progress, task.result]).toEqual([100, { s3_url: "/table", messages: "" }]);
  await audience.leave();
  expect(dismiss).toHaveBeenCalledOnce();
});

test("a sending tells how far it is, and nothing more once somebody has gone back", async () => {
  const sending = new Sending(dialog, "source");
  answers = [{ status: "PROCESSING", progress: 0.5 }];
  sending.send();
  await seconds(2);
  // 20 + 70 * 0.5 = 55.
  expect(sending.task.bar).toMatchObject({ message: "Sending Pushes (50%)...", progress: 55 });
  sending.back();
  // Success is there to be fetched, but `back` has ended the polling, so it must not reach the
  // model.
  answers = [{ status: "SUCCEED", result: {} }];
  await seconds(5);
  expect([sending.page, sending.task.result]).toEqual(["source", undefined]);
});

test.each([
  ["SKIPPED", /has been skipped/],
  ["ERROR", /could not finish/],
] as const)("a task that ends as %s says so", async (status, words) => {
  const sending = new Sending(dialog, "source");
  answers = [{ status }];
  sending.send();
  await seconds(3);
  expect(sending.task.error?.uiMessage).toMatch(words);
});

test("a role with a space behind it is one", async () => {
  const audience = new Audience(dialog, "payload");
  audience.change({ user_role: "teacher " });
  await audience.sendToMe();
  expect(alerts).toEqual([]);
});

test("only a list of constraints is sent", () => {
  const audience = new Audience(dialog, "constraints");
  expect(audience.isValid).toBe(true);
  // The first parses but is no list, the second doesn't parse at all.
  for (const typed of ["{}", "[", ""]) {
    audience.constraints = typed;
    expect([typed, audience.isValid]).toEqual([typed, false]);
  }
});
