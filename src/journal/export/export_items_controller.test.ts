/*
 * Drives the export controller through a refusal for too many posts and then a failed run of the
 * recent ones, with both request modules replaced. It checks that the offer of the recent posts
 * outlasts the second failure.
 */
import { expect, test, vi } from "vitest";
import { BackendError } from "../../core/api/api_error";
import { wordsOf } from "../../core/tasks/followed_task";

const post = vi.fn<(url: string, params: object) => Promise<unknown>>();
vi.mock("../../core/api/request", () => ({ post }));
vi.mock("../../core/api/request_as_user", () => ({
  getAsUser: async () => ({ status: "ERROR" }),
}));
/**
 * Imported only here, after post has its value: the mock's factory reads that constant when the
 * request module is first loaded.
 */
const { ExportItemsModalController } = await import("./export_items_controller");

test("too many posts lead to the most recent ones, which can be tried again", async () => {
  const refusal = { error_code: 720, error_title: "Too many posts.", error_message: "" };
  // The first request is refused with 720, and later ones get a task id. The mocked status ERROR
  // then fails that task, which leads to the general words below.
  post.mockRejectedValueOnce(new BackendError(refusal)).mockResolvedValue({ task_info_id: "task.1" });
  const controller = new ExportItemsModalController({ class_id: "class.1" });
  const stop = controller.start();
  const words = () => controller.task.error && wordsOf(controller.task.error);
  await expect.poll(words).toBe("Too many posts.");
  expect(controller.showExportMostRecentItemsButton).toBe(true);
  controller.didClickExportRecentItems();
  await expect.poll(words).toBe("The PDF could not be made. Please try again.");
  expect(post).toHaveBeenLastCalledWith("/api/export/items", { class_id: "class.1", most_recent_only: true });
  expect(controller.showExportMostRecentItemsButton).toBe(true);
  stop();
});
