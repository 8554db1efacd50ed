import { observable, observableRef, runInAction } from "mobx";
import { ApiError, OutdatedError, type UiText } from "../api/api_error";
import { getAsUser, postAsUser } from "../api/request_as_user";
import type { TaskInfo } from "../records/tasks";

const STEP_MS = 1000;

/** What stands there while the service works. */
interface Bar {
  message: string;
  /** From 0 to 100. */
  progress: number;
  /** So far the bar goes by itself, a step each second. */
  cap: number;
}

/** How a kind of task moves its bar. */
interface Course {
  /** While it is asked for. */
  starts?: Partial<Bar>;
  /** Where the bar stands once the service has begun. */
  begun: number;
  waits?: Partial<Bar>;
  works: (task: TaskInfo, bar: Bar) => Partial<Bar>;
  /** How long the full bar shows before the result comes. */
  fullBarMs: number;
  /** What people read when the service could not do it, or has left it out. */
  failed?: string;
  skipped?: string;
}

export const IN_STEPS: Course = {
  begun: 0,
  waits: { progress: 10 },
  works: () => ({ progress: 60 }),
  fullBarMs: 500,
};

/** For what takes longer. The bar goes on by itself, up to what the state of the work allows. */
export const climbing = (begun: number, waiting: number): Course => ({
  starts: { cap: 10 },
  begun,
  waits: { cap: waiting },
  works: (_, { progress }) => ({ message: "Processing...", progress: Math.max(progress, 60), cap: 90 }),
  fullBarMs: 1300,
});

/** The service has tried, and could not do it. */
export class TaskFailed extends ApiError {}

/** Follows long work of the service, one task at a time. That goes on without anybody who looks. */
export class FollowedTask<Result = unknown> {
  @observable accessor taskId: string | undefined;
  @observableRef accessor bar: Bar = { message: "", progress: 0, cap: 0 };
  /** How it has ended, after `start`. */
  @observableRef accessor result: Result | undefined;
  @observableRef accessor error: ApiError | undefined;
  #run = new AbortController();

  constructor(private readonly course: Course) {}

  /** For dialogs that draw how it ends. */
  start(request: Promise<TaskInfo>): void {
    runInAction(() => {
      this.result = undefined;
      this.error = undefined;
    });
    this.follow(request).then(
      (task) => task && (this.result = task.result as Result),
      (error: unknown) => (this.error = error as ApiError),
    );
  }

  /** Resolves to the finished task, or to nothing once somebody has called `stop` or begun another one. */
  async follow(request: Promise<TaskInfo>): Promise<TaskInfo | undefined> {
    this.stop();
    const { signal } = (this.#run = new AbortController());
    const { starts, begun } = this.course;
    this.taskId = undefined;
    this.#show({ message: "Preparing...", progress: 0, cap: 0, ...starts });
    const growth = setInterval(() => this.#grow(), STEP_MS);
    signal.addEventListener("abort", () => clearInterval(growth));
    try {
      const { task_info_id, polling_interval } = await request;
      signal.throwIfAborted();
      this.taskId = task_info_id;
      this.#show({ progress: begun, cap: begun });
      const task = await this.#wait(task_info_id, intervalOf(polling_interval), signal);
      signal.throwIfAborted();
      return task;
    } catch (error) {
      if (signal.aborted || error instanceof OutdatedError) return undefined;
      throw error;
    } finally {
      clearInterval(growth);
    }
  }

  async #wait(taskId: string, interval: number, signal: AbortSignal): Promise<TaskInfo> {
    for (;;) {
      const task = await look(taskId);
      signal.throwIfAborted();
      const { status = "WAITING" } = task ?? {};
      if (status === "SUCCEED") {
        this.#show({ progress: 100, cap: 100 });
        await pause(this.course.fullBarMs);
        return task!;
      }
      if (status !== "WAITING" && status !== "PROCESSING") throw this.#failureOf(status);
      if (task) this.#show(status === "WAITING" ? this.course.waits : this.course.works(task, this.bar));
      await pause(interval);
      signal.throwIfAborted();
    }
  }

  #failureOf(status: string): TaskFailed {
    const { failed = "The service could not finish this. Please try again.", skipped = failed } = this.course;
    const uiMessage = status === "SKIPPED" ? skipped : failed;
    return Object.assign(new TaskFailed(`The task is ${status}`), { uiMessage });
  }

  stop(): void {
    this.#run.abort();
  }

  #grow(): void {
    if (this.bar.progress < this.bar.cap) this.#show({ progress: this.bar.progress + 1 });
  }

  #show(change?: Partial<Bar>): void {
    this.bar = { ...this.bar, ...change };
  }
}

const MODE = "/api/task_info/update_task_info_mode";

/** "EMAIL_RESULTS" for who doesn't wait, "RESULTS_VIEWED" for who has them. */
export async function changeTaskMode(
  task_info_id: string,
  task_mode: "EMAIL_RESULTS" | "RESULTS_VIEWED",
): Promise<TaskInfo> {
  return (await postAsUser<{ task_info: TaskInfo }>(MODE, { task_info_id, task_mode })).task_info;
}

/** For whoever closes the tab. The reply reaches nobody, so what has just ended is mailed, too. */
export function mailResultOf(task_info_id: string): void {
  const params = { task_info_id, task_mode: "EMAIL_RESULTS", is_gone: true };
  postAsUser(MODE, params, { keepalive: true, onlyNow: true }).catch(() => {});
}

/** Nothing when the answer got lost: the next one tells as much. */
async function look(task_info_id: string): Promise<TaskInfo | undefined> {
  try {
    return await getAsUser<TaskInfo>("/api/task_info/poll", { task_info_id });
  } catch (error) {
    if ((error as ApiError).suggestedAction === "retry") return undefined;
    throw error;
  }
}

/** Some tasks name it in seconds, others in milliseconds. */
function intervalOf(interval = 1): number {
  return Math.max(1000, interval < 100 ? 1000 * interval : interval);
}

const pause = (ms: number) => new Promise((done) => setTimeout(done, ms));

/** What the service or we say about a failure. Some refusals are only a title. */
export function wordsOf({ uiMessage, uiTitle }: ApiError): UiText {
  return uiMessage || uiTitle || "Something went wrong. Please try again.";
}
