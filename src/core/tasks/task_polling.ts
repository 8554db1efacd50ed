/*
 * Asks for the state of one task at a fixed interval and holds the latest answer or error for
 * observers. Starting begins with a full stop, so one instance follows a single task at a time.
 * Each tick sends at most one request, and an answer is stored only while its poll still counts as
 * the latest.
 */
import { computed, observable, observableRef, runInAction } from "mobx";
import type { ApiError } from "../api/api_error";
import { showErrorOnHost } from "../api/host_error_alert";
import { getAsUser } from "../api/request_as_user";
import type { TaskInfo } from "../records/tasks";
import { LatestOnly } from "../utils/latest_only";

type TaskStatus = NonNullable<TaskInfo["status"]>;

/** How far a progress bar stands. */
export const TaskProgressPercent: Partial<Record<TaskStatus, number>> = {
  WAITING: 10,
  PROCESSING: 60,
  SUCCEED: 100,
};

/** Some tasks name their interval in seconds; the service must not be asked every few milliseconds then. */
const SHORTEST_INTERVAL_MS = 1000;

/** Asks the service about a long task, again and again until somebody stops it. */
export class TaskPolling {
  @observable accessor taskInfoId: string | undefined;
  @observableRef accessor error: ApiError | undefined;
  @observableRef private accessor reply: TaskInfo | undefined;

  #timer?: ReturnType<typeof setInterval>;
  readonly #polls = new LatestOnly();
  #isWaiting = false;

  /** Nothing while no task is polled. */
  @computed get status(): TaskStatus | undefined {
    return this.taskInfoId === undefined ? undefined : (this.response?.status ?? "WAITING");
  }

  /**
   * An answer counts only if it names the task now polled; until then `status` falls back to
   * "WAITING".
   */
  @computed get response(): TaskInfo | undefined {
    return this.reply?.task_info_id === this.taskInfoId ? this.reply : undefined;
  }

  startPolling(taskInfoId: string, interval: number): void {
    this.stopPolling();
    runInAction(() => (this.taskInfoId = taskInfoId));
    // The first request goes out after one whole interval, not at once. An interval of 5 becomes
    // 1000, one of 3000 stays.
    this.#timer = setInterval(() => void this.#poll(), Math.max(interval, SHORTEST_INTERVAL_MS));
  }

  stopPolling(): void {
    clearInterval(this.#timer);
    this.#polls.cancel();
    this.#isWaiting = false;
    runInAction(() => {
      this.taskInfoId = undefined;
      this.reply = undefined;
      this.error = undefined;
    });
  }

  async #poll(): Promise<void> {
    if (this.#isWaiting) return;
    this.#isWaiting = true;
    const isLatest = this.#polls.start();
    // A failed request leaves the previous answer in place beside the new error.
    let reply = this.reply;
    let error: ApiError | undefined;
    try {
      reply = await getAsUser("/api/task_info/poll", { task_info_id: this.taskInfoId });
    } catch (failure) {
      error = failure as ApiError;
    }
    // An outdated poll must not touch `#isWaiting` either: `stopPolling` has already reset it, and
    // a newer request may have set it again.
    if (!isLatest()) return;
    this.#isWaiting = false;
    runInAction(() => Object.assign(this, { error, reply }));
    if (error && (await showErrorOnHost(error, "userAction")) === "retry" && isLatest()) await this.#poll();
  }
}
