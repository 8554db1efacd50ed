/*
 * Drives `FollowedTask` with fake timers and a scripted `getAsUser`, so that polls, the climbing
 * bar and the final pause fall on known milliseconds. `follow` begins a task whose request is
 * already answered, and the tests then move the clock.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { BackendError, ClientNetworkError, HttpError } from "../api/api_error";
import type { TaskInfo } from "../records/tasks";

const ask = vi.fn<() => Promise<Partial<TaskInfo>>>();
vi.mock("../api/request_as_user", () => ({ getAsUser: ask }));
/**
 * Imported only after `ask` exists, as the factory of the mock reads it when the module is loaded.
 */
const { climbing, FollowedTask, TaskFailed } = await import("./followed_task");

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  // Also drops answers that a test has queued and not used up.
  ask.mockReset();
});

function follow() {
  const task = new FollowedTask(climbing(40, 60));
  // An interval of 2 counts as seconds, so polls come at 0, 2000, 4000 ms and so on.
  const outcome = task.follow(Promise.resolve({ task_info_id: "task.1", polling_interval: 2 }));
  return { task, outcome };
}

test("answers that get lost don't end the wait", async () => {
  ask
    .mockResolvedValueOnce({})
    .mockRejectedValueOnce(new ClientNetworkError("Failed to fetch"))
    .mockRejectedValueOnce(new HttpError({ status: 502, statusText: "" }))
    .mockResolvedValueOnce({ status: "PROCESSING" })
    .mockResolvedValueOnce({ status: "SUCCEED", result: "file" });
  const { task, outcome } = follow();
  // The fourth poll, at 6000 ms, says "PROCESSING" and lifts the bar from the forties to 60; its
  // next step would come at 7000.
  await vi.advanceTimersByTimeAsync(6500);
  expect(task.bar).toMatchObject({ message: "Processing...", progress: 60 });
  await vi.advanceTimersByTimeAsync(1600);
  expect(task.bar.progress).toBe(100);
  // The poll at 8000 ms succeeds, but the full bar stands for 1300 ms before the task is handed
  // over.
  await vi.advanceTimersByTimeAsync(1300);
  expect(await outcome).toMatchObject({ result: "file" });
});

test.each([
  ...(["ERROR", "ABORTED", "SKIPPED"] as const).map((status) => [status, { status }, TaskFailed] as const),
  ["refused", new BackendError({ error_code: 404, error_title: "Gone" }), BackendError] as const,
])("a task that is %s has ended", async (_, answer, failure) => {
  ask.mockImplementation(async () => {
    if (answer instanceof Error) throw answer;
    return answer;
  });
  await expect(follow().outcome).rejects.toThrow(failure);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(ask).toHaveBeenCalledOnce();
});

test("whoever stops hears nothing more", async () => {
  ask.mockResolvedValue({ status: "PROCESSING" });
  const { task, outcome } = follow();
  await vi.advanceTimersByTimeAsync(3000);
  task.stop();
  const { bar } = task;
  // Forgets the calls so far but keeps the answer, so a further poll would be counted.
  ask.mockClear();
  // `outcome` settles only in this time: the pause between polls runs out before the loop notices
  // the stop.
  await vi.advanceTimersByTimeAsync(60_000);
  expect([await outcome, ask.mock.calls, task.bar]).toEqual([undefined, [], bar]);
});
