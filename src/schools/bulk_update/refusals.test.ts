import { expect, test } from "vitest";
import { accountStore } from "../../core/account/account_store";
import type { TaskInfo } from "../../core/records/tasks";
import { refusalBefore, refusalWhile } from "./refusals";
import { readWaitingUpdate } from "./waiting_update";

test.each([
  ["csv_updating_students", "Bulk student updates are still processing"],
  ["uploading", "Import in progress"],
  ["error", undefined],
  ["activated", undefined],
  [undefined, undefined],
])("the import status %s", (code, title) => {
  expect(refusalWhile(code)?.title).toBe(title);
});

const [me, colleague] = ["person.me", "person.other"];

test.each<[string, TaskInfo["status"], string, string, string | undefined]>([
  [me, "SUCCEED", "classes_upload", "EMAIL_RESULTS", "Your class preview is ready"],
  [me, "PROCESSING", "classes_upload", "EMAIL_RESULTS", "Generating your preview"],
  [me, "ABORTED", "classes_upload", "EMAIL_RESULTS", undefined],
  [me, "SUCCEED", "classes_upload", "RESULTS_VIEWED", undefined],
  [me, "SUCCEED", "another_upload", "EMAIL_RESULTS", undefined],
  [colleague, "SUCCEED", "students_upload", "EMAIL_RESULTS", "A bulk data import is already in progress"],
  [colleague, "ERROR", "students_upload", "EMAIL_RESULTS", undefined],
])("a task of %s that is %s (%s, %s)", (auth_user_id, status, csv_type, task_mode, title) => {
  accountStore.authUser = { person_id: me };
  const param = JSON.stringify({ auth_user_id, csv_type });
  const update = readWaitingUpdate({ task_info_id: "task.1", status, task_mode, param });
  expect(refusalBefore(update, true)?.title).toBe(title);
});
