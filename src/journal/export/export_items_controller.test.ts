import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { BackendError } from "../../core/api/api_error";
import type { ErrorDict } from "../../core/records/errors";
import type { TaskInfo } from "../../core/records/tasks";

const replies: unknown[] = [];
const answer = vi.fn<(url: string, params: object) => Promise<unknown>>(async () => {
  const reply = replies.shift() as ErrorDict;
  if (reply.error_code) throw new BackendError(reply);
  return reply;
});
vi.mock("../../core/api/request", () => ({ get: answer, post: answer }));
const { ExportItemsModalController } = await import("./export_items_controller");

beforeEach(() => {
  vi.useFakeTimers();
  answer.mockClear();
});
afterEach(() => vi.useRealTimers());

const task = (status?: TaskInfo["status"]) => ({ task_info_id: "task.1", polling_interval: 2, status });
const TOO_LARGE = { error_code: "720", error_message: "Too many posts." };

test("the bar follows the work, and a failed task ends the waiting", async () => {
  replies.push(task(), task("WAITING"), task("PROCESSING"), task("ERROR"));
  const controller = new ExportItemsModalController({});
  const stop = controller.start();
  await vi.advanceTimersByTimeAsync(0);
  expect(controller.progress).toBe(40);
  await vi.advanceTimersByTimeAsync(2000);
  expect([controller.message, controller.progress]).toEqual(["Processing...", 60]);
  await vi.advanceTimersByTimeAsync(2000);
  expect([controller.status, controller.showExportMostRecentItemsButton]).toEqual(["error", false]);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(answer).toHaveBeenCalledTimes(4);
  stop();
});

test("too many posts lead to the most recent ones, and a closed dialog asks no more", async () => {
  replies.push(TOO_LARGE, task(), task("WAITING"));
  const controller = new ExportItemsModalController({});
  const stop = controller.start();
  await vi.advanceTimersByTimeAsync(0);
  expect([controller.errorMessage, controller.showExportMostRecentItemsButton]).toEqual([
    "Too many posts.",
    true,
  ]);
  controller.didClickExportRecentItems();
  await vi.advanceTimersByTimeAsync(0);
  expect(answer).toHaveBeenCalledWith("/api/export/items", { most_recent_only: true });
  stop();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(answer).toHaveBeenCalledTimes(3);
});

test("a refusal without a message is told by its title", async () => {
  replies.push({ error_code: "404", error_title: "There is nothing to print.", error_message: "" });
  const controller = new ExportItemsModalController({});
  const stop = controller.start();
  await vi.advanceTimersByTimeAsync(0);
  expect(controller.errorMessage).toBe("There is nothing to print.");
  stop();
});
