import type { TaskInfo } from "../../src/core/records/tasks";
import type { ApiRequest } from "../http/api";
import { ServiceError } from "../http/errors";
import { allow, type PersonSession } from "../rights";
import { newId } from "../ids";
import type { Service } from "../service";

interface TaskRow {
  task_info_id: string;
  person_id: string;
  status: NonNullable<TaskInfo["status"]>;
  task_mode: string | null;
  param: string;
  result: string | null;
  polling_interval: number;
}

interface NewTask {
  personId: string;
  /** What the work was started with, for pages that find the task again. */
  param?: Record<string, unknown>;
  /** Handed to the page as it is: some screens read it as milliseconds, others as seconds. */
  pollingInterval: number;
  /** The result goes out by mail, as nobody waits for it. */
  isMailed?: boolean;
  work(): Promise<unknown>;
}

/** Answers at once with a task to ask about, and does the work meanwhile. */
export function startTask(
  service: Service,
  { personId, param = {}, pollingInterval, isMailed, work }: NewTask,
): TaskInfo {
  const { db, now } = service;
  const taskId = newId("task");
  db.put("task", {
    task_info_id: taskId,
    person_id: personId,
    status: "WAITING",
    task_mode: isMailed ? "EMAIL_RESULTS" : undefined,
    param: JSON.stringify(param),
    polling_interval: pollingInterval,
    create_date: now(),
  });
  const run = finish(service, taskId, work).finally(() => service.running.delete(run));
  service.running.add(run);
  return presentTask(taskRow(service, taskId));
}

async function finish(service: Service, taskId: string, work: NewTask["work"]): Promise<void> {
  const { db } = service;
  db.run("UPDATE task SET status = 'PROCESSING' WHERE task_info_id = @taskId", { taskId });
  let status: TaskRow["status"] = "SUCCEED";
  let result: unknown;
  try {
    result = await work();
  } catch (error) {
    console.error(`Task ${taskId} failed:`, error);
    status = "ERROR";
  }
  db.run("UPDATE task SET status = @status, result = @result WHERE task_info_id = @taskId", {
    taskId,
    status,
    result: JSON.stringify(result ?? {}),
  });
  mailResult(service, taskRow(service, taskId));
}

/** Tasks of a service that stopped will never end by themselves. */
export function failBrokenTasks(service: Service): void {
  const broken = service.db.all<TaskRow>(
    "UPDATE task SET status = 'ERROR' WHERE status IN ('WAITING', 'PROCESSING') RETURNING *",
  );
  for (const task of broken) mailResult(service, task);
}

export function pollTask(request: ApiRequest<PersonSession>): TaskInfo {
  return presentTask(ownTask(request));
}

/** The person doesn't want to wait: the result goes out by mail, unless it has just come. */
export function changeTaskMode(request: ApiRequest<PersonSession>): { task_info: TaskInfo } {
  const { service, db, parameters } = request;
  const { task_info_id: taskId } = ownTask(request);
  db.run("UPDATE task SET task_mode = @mode WHERE task_info_id = @taskId", {
    taskId,
    mode: parameters.text("task_mode"),
  });
  const row = taskRow(service, taskId);
  // Whoever leaves now has not heard of the failure.
  if (row.status === "ERROR") mailResult(service, row);
  return { task_info: { ...presentTask(row), result: row.result ?? undefined } };
}

function ownTask({ db, parameters, session }: ApiRequest<PersonSession>): TaskRow {
  const task = db.get<TaskRow>("SELECT * FROM task WHERE task_info_id = @taskId", {
    taskId: parameters.text("task_info_id"),
  });
  if (!task) throw new ServiceError(404, "This task no longer exists.");
  allow(task.person_id === session.personId);
  return task;
}

function taskRow({ db }: Service, taskId: string): TaskRow {
  return db.get<TaskRow>("SELECT * FROM task WHERE task_info_id = @taskId", { taskId })!;
}

function presentTask({
  task_info_id,
  status,
  task_mode,
  param,
  result,
  polling_interval,
}: TaskRow): TaskInfo {
  return {
    task_info_id,
    status,
    task_mode: task_mode ?? undefined,
    param,
    polling_interval,
    result: result ? (JSON.parse(result) as unknown) : undefined,
  };
}

function mailResult({ db, outbox }: Service, { person_id, task_mode, status, result }: TaskRow): void {
  if (task_mode !== "EMAIL_RESULTS") return;
  const person = db.get<{ email: string | null }>("SELECT email FROM person WHERE person_id = @person_id", {
    person_id,
  });
  if (!person?.email) return;
  const { download_url } = JSON.parse(result ?? "{}") as { download_url?: string | null };
  const isReady = status === "SUCCEED" && download_url;
  outbox.send({
    to: person.email,
    subject: isReady ? "Your Kivora download is ready" : "Your Kivora download",
    text: isReady
      ? "The download that you asked for is ready."
      : status === "SUCCEED"
        ? "There was nothing to download."
        : "Your download could not be made. Please try again.",
    link: download_url ?? undefined,
  });
}
