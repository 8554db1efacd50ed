import { UPLOAD_MODEL_TYPES } from "../../console/constants/school_tables";
import { accountStore } from "../../core/account/account_store";
import type { BulkUpdateModelType, BulkUpdateParam } from "../../core/records/bulk_update";
import type { TaskInfo } from "../../core/records/tasks";

/** An update whose administrator has left its preview, or before it was there. */
export interface WaitingUpdate {
  type: BulkUpdateModelType;
  state: "busy" | "ready" | "failed";
  isOwn: boolean;
  /** A mail tells that it is ready. */
  isMailed: boolean;
  /** Of the administrator who has sent the file. */
  email: string;
  taskId: string;
  /** Names the file. */
  csvId: string;
}

/** Nothing for other tasks, and for what nobody waits for: somebody else's failure, or a preview that was dealt with. */
export function readWaitingUpdate(task: TaskInfo | undefined): WaitingUpdate | undefined {
  if (!task || (task.task_mode && task.task_mode !== "EMAIL_RESULTS")) return undefined;
  const param = JSON.parse(task.param || "{}") as Partial<BulkUpdateParam>;
  const { csv_type = "", auth_user_id, auth_user_email = "", raw_csv_s3_key = "" } = param;
  if (!Object.hasOwn(UPLOAD_MODEL_TYPES, csv_type)) return undefined;
  const isOwn = auth_user_id === accountStore.authUser?.person_id;
  const state = stateOf(task);
  if (state === "failed" && !isOwn) return undefined;
  return {
    type: UPLOAD_MODEL_TYPES[csv_type as keyof typeof UPLOAD_MODEL_TYPES],
    state,
    isOwn,
    isMailed: task.task_mode === "EMAIL_RESULTS",
    email: auth_user_email,
    taskId: task.task_info_id,
    csvId: raw_csv_s3_key,
  };
}

function stateOf({ status }: TaskInfo): WaitingUpdate["state"] {
  if (status === "SUCCEED") return "ready";
  return status === "ERROR" || status === "ABORTED" || status === "SKIPPED" ? "failed" : "busy";
}
