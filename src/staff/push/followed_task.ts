import { observable, observableRef, reaction, runInAction } from "mobx";
import type { ApiError, UiText } from "../../core/api/api_error";
import type { TaskInfo } from "../../core/records/tasks";
import { TaskPolling } from "../../core/tasks/task_polling";

const STARTED = 20;
const STEP_MS = 1000;
/** How long the full bar shows before the result comes. */
const FULL_BAR_MS = 1300;

/** What stands there while the service works. */
export interface Bar {
  message: string;
  /** From 0 to 100. */
  progress: number;
  /** So far the bar goes by itself, a step each second. */
  cap: number;
}

/** How a kind of task moves its bar. */
export interface Course {
  starts: Partial<Bar>;
  waits: Partial<Bar>;
  works: (task: TaskInfo, bar: Bar) => Partial<Bar>;
  /** Why the service hasn't done it, as far as one can say. */
  skipped?: string;
}

/** Follows one task of the service at a time, until somebody leaves. The task goes on without them. */
export class FollowedTask<Result> {
  @observableRef accessor bar: Bar = { message: "", progress: 0, cap: 0 };
  @observableRef accessor error: UiText | undefined;
  @observableRef accessor result: Result | undefined;
  @observable accessor taskId = "";

  readonly #polling = new TaskPolling();
  #end = (): void => {};

  constructor(private readonly course: Course) {}

  /** What comes after `stop` changes nothing any more. */
  start(request: Promise<TaskInfo>): void {
    this.stop();
    const run = new AbortController();
    runInAction(() => {
      this.error = undefined;
      this.result = undefined;
      this.taskId = "";
      this.bar = { message: "Preparing...", progress: 0, cap: 0, ...this.course.starts };
    });
    const growth = setInterval(() => {
      if (this.bar.progress < this.bar.cap) this.#show({ progress: this.bar.progress + 1 });
    }, STEP_MS);
    let fullBar: ReturnType<typeof setTimeout>;
    const stopFollowing = reaction(
      () => [this.#polling.response, this.#polling.error] as const,
      ([task, error]) => {
        if (error) this.#fail(wordsOf(error));
        else if (task?.status === "SUCCEED") {
          this.#polling.stopPolling();
          this.#show({ progress: 100, cap: 100 });
          fullBar = setTimeout(() => runInAction(() => (this.result = task.result as Result)), FULL_BAR_MS);
        } else if (task) this.#follow(task);
      },
    );
    this.#end = () => {
      run.abort();
      clearInterval(growth);
      clearTimeout(fullBar);
      stopFollowing();
      this.#polling.stopPolling();
    };
    request.then(
      ({ task_info_id, polling_interval = 1 }) => {
        if (run.signal.aborted) return;
        runInAction(() => (this.taskId = task_info_id));
        this.#show({ progress: STARTED, cap: STARTED });
        this.#polling.startPolling(task_info_id, polling_interval * 1000);
      },
      (error: unknown) => run.signal.aborted || this.#fail(wordsOf(error as ApiError)),
    );
  }

  stop(): void {
    this.#end();
    this.#end = () => {};
  }

  #follow(task: TaskInfo): void {
    if (task.status === "WAITING") this.#show(this.course.waits);
    else if (task.status === "PROCESSING") this.#show(this.course.works(task, this.bar));
    else if (task.status === "SKIPPED" && this.course.skipped) this.#fail(this.course.skipped);
    else this.#fail("The service could not finish this. Please try again.");
  }

  #show(change: Partial<Bar>): void {
    runInAction(() => (this.bar = { ...this.bar, ...change }));
  }

  #fail(words: UiText): void {
    this.stop();
    runInAction(() => (this.error = words));
  }
}

function wordsOf({ uiMessage, uiTitle }: ApiError): UiText {
  return uiMessage || uiTitle || "Something went wrong. Please try again.";
}
