import type { DownloadResult, TaskInfo } from "../../src/core/records/tasks";
import { inBackground, repeat } from "../background";
import type { Tables } from "../database/tables";
import type { ApiRequest } from "../http/api";
import { gone } from "../http/errors";
import { replyInPieces } from "../http/reply_in_pieces";
import { newId } from "../ids";
import type { Mail } from "../outbox";
import { allow, type PersonSession } from "../rights";
import { administersSchool, takesHome } from "../people/rights";
import type { Service } from "../service";
import { writeInSlices } from "./slices";

export type TaskRow = Tables["task"] & { status: NonNullable<TaskInfo["status"]> };

/** Seconds in which something that waits for an administrator keeps its place. */
export const WAITS_FOR = 3 * 24 * 3600;

/** Work that goes on after a restart. All that it needs stands in the task's `param`. */
interface TaskKind {
  name: string;
  /** Begins anew when the service was stopped in the middle: what is done already must stay as it is. */
  work(service: Service, task: TaskRow): Promise<unknown>;
  /** Tells whoever didn't wait how it ended. */
  mail(service: Service, task: TaskRow): Omit<Mail, "to" | "date">;
}

const kinds = new Map<string, TaskKind>();

/** Call it when the module loads, so that the start of the service finds the kind. */
export function taskKind(kind: TaskKind): TaskKind {
  kinds.set(kind.name, kind);
  return kind;
}

interface NewTask {
  personId: string;
  /** It is for a school's administrators: the others see when it waits for this person. */
  orgId?: string;
  /** What the work was started with, for pages that find the task again. Files about a class or a student name them here. */
  param?: Record<string, unknown>;
  /** Handed to the page as it is: most screens read it as milliseconds, some as seconds. */
  pollingInterval?: number;
  /** The result goes out by mail, as nobody waits for it. */
  isMailed?: boolean;
  /** A function ends with the service, and its task with an error. */
  work: TaskKind | (() => Promise<unknown>);
}

/** Answers at once with a task to ask about, and does the work meanwhile. */
export function startTask(
  service: Service,
  { personId, orgId, param = {}, pollingInterval = 1000, isMailed, work }: NewTask,
): TaskInfo {
  const { db, now } = service;
  const taskId = newId("task");
  db.put("task", {
    task_info_id: taskId,
    person_id: personId,
    org_id: orgId,
    status: "PROCESSING",
    task_mode: isMailed ? "EMAIL_RESULTS" : undefined,
    param: JSON.stringify(param),
    polling_interval: pollingInterval,
    create_date: now(),
    kind: typeof work === "function" ? undefined : work.name,
  });
  run(service, taskId, work);
  return presentTask(taskRow(service, taskId));
}

function run(service: Service, taskId: string, work: NewTask["work"]): void {
  inBackground(service, `Task ${taskId}`, () =>
    finish(service, taskId, () =>
      typeof work === "function" ? work() : work.work(service, taskRow(service, taskId)),
    ),
  );
}

/** Milliseconds. */
const LOOK_AGAIN = 1000;

async function finish(service: Service, taskId: string, work: () => Promise<unknown>): Promise<void> {
  let status: TaskRow["status"] = "SUCCEED";
  let result: unknown;
  try {
    result = await work();
  } catch (error) {
    console.error(`Task ${taskId} failed:`, error);
    status = "ERROR";
  }
  end(service, taskId, status, result ?? {});
}

function end(service: Service, taskId: string, status: TaskRow["status"], result: unknown = {}): void {
  service.unwrittenEnds.set(taskId, { status, result: JSON.stringify(result) });
  writeEnds(service);
}

function writeEnds(service: Service): void {
  for (const [taskId, ended] of service.unwrittenEnds) {
    service.db.change("task", { task_info_id: taskId, ...ended });
    service.unwrittenEnds.delete(taskId);
    const task = findTask(service, taskId);
    if (task?.task_mode === "EMAIL_RESULTS") mailResult(service, task);
  }
}

export function followEnds(service: Service): () => void {
  return repeat(LOOK_AGAIN, "Noting how tasks have ended", () => writeEnds(service));
}

/** Keeps what people are to look at, as the JSON text that it is sent as. */
export async function keepArtifact(
  { db }: Pick<Service, "db">,
  taskId: string,
  pieces: Iterable<string>,
): Promise<void> {
  // Those of a start that broke off.
  db.remove("task_artifact", { task_info_id: taskId });
  await writeInSlices(db, pieces, (json) =>
    db.run("INSERT INTO task_artifact (task_info_id, json) VALUES (@taskId, @json)", { taskId, json }),
  );
}

/** For pages that tell how far the work is, from 0 to 1. */
export function noteProgress({ db }: Pick<Service, "db">, taskId: string, progress: number): void {
  db.change("task", { task_info_id: taskId, progress });
}

/** What is done so far, for work that counts it: after a restart it finds that in its task. */
export function noteResult({ db }: Pick<Service, "db">, taskId: string, result: unknown): void {
  db.change("task", { task_info_id: taskId, result: JSON.stringify(result) });
}

/** Tasks of a service that stopped: some go on, the others will never end by themselves. */
export function settleBrokenTasks(service: Service): void {
  const broken = service.db.all<TaskRow>(`SELECT * FROM task WHERE status IN ('WAITING', 'PROCESSING')`);
  for (const task of broken) {
    const { task_info_id: taskId } = task;
    const kind = kinds.get(task.kind ?? "");
    if (kind) run(service, taskId, kind);
    else inBackground(service, `Ending task ${taskId}`, () => end(service, taskId, "ERROR"));
  }
}

export function pollTask(request: ApiRequest<PersonSession>): TaskInfo | Response {
  const task = ownTask(request);
  const pieces = request.db.column<number>(
    "SELECT piece_id FROM task_artifact WHERE task_info_id = @task_info_id ORDER BY piece_id",
    { task_info_id: task.task_info_id },
  );
  if (task.status !== "SUCCEED" || !pieces.length) return presentTask(task);
  return replyInPieces(request.context, replyWithArtifact(request.service, task, pieces));
}

/** Some artifacts are megabytes of JSON, which would take long to read and to write again. */
function* replyWithArtifact({ db }: Service, task: TaskRow, pieces: number[]): Generator<string> {
  const record = JSON.stringify(presentTask(task)).slice(0, -1);
  yield `{"status":"OK","response":${record},"artifact_data":{${JSON.stringify(task.task_info_id)}:`;
  for (const pieceId of pieces) {
    yield* db.column("SELECT json FROM task_artifact WHERE piece_id = @pieceId", { pieceId });
  }
  yield "}}}";
}

/**
 * "EMAIL_RESULTS" when the person doesn't want to wait: the result goes out by mail, unless it has just come and they are
 * still there.
 * "RESULTS_VIEWED" when they have it.
 */
export function changeTaskMode(request: ApiRequest<PersonSession>): { task_info: TaskInfo } {
  const { service, db, parameters } = request;
  const task = ownTask(request);
  const { task_info_id, status, kind, result } = task;
  const task_mode = parameters.text("task_mode", 100);
  if (task_mode !== task.task_mode) {
    db.change("task", { task_info_id, task_mode });
    // Whoever leaves now has not heard of the failure, and gets no other result than a download with this reply.
    const isUnheard = status === "ERROR" || (status === "SUCCEED" && (kind || parameters.flag("is_gone")));
    if (task_mode === "EMAIL_RESULTS" && isUnheard) mailResult(service, task);
  }
  return { task_info: { ...presentTask({ ...task, task_mode }), result: result ?? undefined } };
}

/**
 * What waits for one of a school's administrators, and what a tab of their own has left, which holds up nobody else.
 * Results are for the person alone, so they aren't among it.
 */
export function waitingTasks({ service, db, parameters, session }: ApiRequest<PersonSession>): {
  task_infos: TaskInfo[];
} {
  const orgId = parameters.text("associated_obj_id");
  allow(administersSchool(db, session.personId, orgId));
  const tasks = db.all<TaskRow>(
    `SELECT * FROM task WHERE org_id = @orgId AND create_date > @since
       AND (task_mode = @mode OR task_mode IS NULL AND person_id = @personId AND status != 'ERROR')
     ORDER BY create_date`,
    {
      orgId,
      mode: parameters.text("task_mode"),
      personId: session.personId,
      since: service.now() - WAITS_FOR,
    },
  );
  // Who has left the school will never decide.
  const held = tasks.filter(({ person_id }) => administersSchool(db, person_id, orgId));
  return { task_infos: held.map((task) => ({ ...presentTask(task), result: undefined })) };
}

function ownTask({ service, parameters, session }: ApiRequest<PersonSession>): TaskRow {
  const task = findTask(service, parameters.text("task_info_id"));
  if (!task) throw gone("This task no longer exists.");
  allow(task.person_id === session.personId && isStillTheirs(service, task));
  return task;
}

/** What was made shows a school's people or a journal, so it ends with the right by which somebody has ordered it. */
function isStillTheirs({ db }: Service, { person_id, org_id, kind, param }: TaskRow): boolean {
  if (org_id !== null) return administersSchool(db, person_id, org_id);
  const { class_id, student_id } = JSON.parse(param) as { class_id?: string; student_id?: string };
  // Work of a kind changes something, and may have ended the class itself.
  return kind !== null || !class_id || takesHome(db, person_id, class_id, student_id);
}

function findTask(service: Service, taskId: string): TaskRow | undefined {
  const row = service.db.get<TaskRow>(`SELECT * FROM task WHERE task_info_id = @taskId`, { taskId });
  return row && { ...row, ...service.unwrittenEnds.get(taskId) };
}

function taskRow(service: Service, taskId: string): TaskRow {
  const row = findTask(service, taskId);
  if (!row) throw new Error(`The task ${taskId} is gone.`);
  return row;
}

function presentTask({
  task_info_id,
  status,
  task_mode,
  param,
  result,
  polling_interval,
  progress,
}: TaskRow): TaskInfo {
  return {
    task_info_id,
    id: task_info_id,
    status,
    task_mode: task_mode ?? undefined,
    param,
    polling_interval,
    progress: progress ?? undefined,
    result: result ? (JSON.parse(result) as unknown) : undefined,
  };
}

/** To those who asked for it, as they didn't want to wait. */
function mailResult(service: Service, task: TaskRow): void {
  const { db, outbox } = service;
  const { person_id, kind } = task;
  const person = db.get<{ email: string | null }>("SELECT email FROM person WHERE person_id = @person_id", {
    person_id,
  });
  if (!person?.email) return;
  const words =
    kinds.get(kind ?? "")?.mail(service, task) ?? downloadMail(task, isStillTheirs(service, task));
  outbox.send({ to: person.email, ...words });
}

function downloadMail(task: TaskRow, isTheirs: boolean): Omit<Mail, "to" | "date"> {
  const { status } = task;
  const subject = "Your Kivora download";
  if (!isTheirs) return { subject, text: "You no longer have access to what you wanted to download." };
  // What goes on paper has another name.
  const { s3_url, download_url = s3_url } = JSON.parse(task.result ?? "{}") as DownloadResult & {
    s3_url?: string;
  };
  const link = download_url ?? undefined;
  const isReady = status === "SUCCEED" && link;
  return {
    subject: isReady ? `${subject} is ready` : subject,
    text: isReady
      ? "The download that you asked for is ready. Its link works for a day."
      : status === "SUCCEED"
        ? "There was nothing to download."
        : "Your download could not be made. Please try again.",
    link,
  };
}
