import { observable, observableRef, reaction, runInAction } from "mobx";
import type { ApiError } from "../../core/api/api_error";
import { getAsUser, postAsUser, type UserParams } from "../../core/api/request_as_user";
import type { DownloadResult, TaskInfo } from "../../core/records/tasks";
import { TaskPolling, TaskProgressPercent } from "../../core/tasks/task_polling";
import { t } from "../../strings";

export interface DownloadFileOptions {
  /** Starts the export. */
  downloadUrl: string;
  downloadUrlParams?: UserParams;
  /** Gets the file's address, or nothing when there was nothing to export. */
  onFileReady(downloadUrl?: string | null): void;
  /** True when somebody has closed a last message. */
  onExit(hasClosedMessage: boolean): void;
}

/** How long the full bar shows before the file comes. */
const FULL_BAR_MS = 500;

/** An export of the service: it starts, is waited for or sent by e-mail, and hands over its file. */
export class DownloadFile {
  @observable accessor screen:
    | "DOWNLOAD"
    | "LOADING"
    | "DOWNLOAD_EMAIL_CONFIRMATION"
    | "DOWNLOAD_READY"
    | undefined = "DOWNLOAD";
  /** Absent while the service says nothing that a bar could show. */
  @observable accessor progress: number | undefined = 0;
  /** Shows in place of every screen. */
  @observableRef accessor error: { title: string; message: string } | undefined;

  readonly #polling = new TaskPolling();
  #isOver = false;

  constructor(public options: DownloadFileOptions) {}

  /** Nobody can leave before there is a task to be mailed about, nor when the file is already there. */
  get canClose(): boolean {
    return this.#polling.taskInfoId !== undefined && this.progress !== 100;
  }

  /** Answers the function that gives up. */
  start(): () => void {
    this.#isOver = false;
    const stopFollowing = reaction(
      () => [this.#polling.status, this.#polling.response, this.#polling.error],
      () => this.#follow(),
    );
    void this.#requestTask();
    return () => {
      this.#isOver = true;
      stopFollowing();
      this.#polling.stopPolling();
    };
  }

  async #requestTask(): Promise<void> {
    const { downloadUrl, downloadUrlParams } = this.options;
    try {
      const task = await getAsUser<TaskInfo>(downloadUrl, downloadUrlParams);
      if (!this.#isOver) this.#polling.startPolling(task.task_info_id, task.polling_interval ?? 0);
    } catch (error) {
      if (!this.#isOver) this.#fail(error as ApiError);
    }
  }

  #follow(): void {
    const { status, response, error } = this.#polling;
    if (error) return this.#fail(error);
    if (status === "ERROR") return this.#fail();
    if (!status || !response) return;
    runInAction(() => (this.progress = TaskProgressPercent[status]));
    if (status !== "SUCCEED") return;
    this.#polling.stopPolling();
    setTimeout(() => {
      if (this.#isOver) return;
      this.#show(undefined);
      this.options.onFileReady((response.result as DownloadResult | undefined)?.download_url);
      this.options.onExit(false);
    }, FULL_BAR_MS);
  }

  /** The service goes on and sends an e-mail, unless the file is ready by now. */
  async closeWindow(): Promise<void> {
    const { taskInfoId } = this.#polling;
    if (!this.canClose) return;
    this.#polling.stopPolling();
    this.#show("LOADING");
    try {
      const params = { task_info_id: taskInfoId, task_mode: "EMAIL_RESULTS" };
      const url = "/api/task_info/update_task_info_mode";
      const { task_info } = await postAsUser<{ task_info: TaskInfo }>(url, params);
      if (this.#isOver) return;
      if (task_info.status !== "SUCCEED") return this.#show("DOWNLOAD_EMAIL_CONFIRMATION");
      const { download_url } = JSON.parse(task_info.result as string) as DownloadResult;
      this.#show("DOWNLOAD_READY");
      this.options.onFileReady(download_url);
    } catch (error) {
      if (!this.#isOver) this.#fail(error as ApiError);
    }
  }

  closeMessage(): void {
    this.#show(undefined);
    this.options.onExit(true);
  }

  closeError(): void {
    this.options.onExit(false);
    runInAction(() => (this.error = undefined));
  }

  #show(screen: DownloadFile["screen"]): void {
    runInAction(() => {
      this.screen = screen;
      this.progress = undefined;
    });
  }

  /** Without an error it was the task that failed. */
  #fail(error?: ApiError): void {
    this.#polling.stopPolling();
    this.#show(undefined);
    const words = (text: unknown, otherwise: string) => (typeof text === "string" && text ? text : otherwise);
    runInAction(() => {
      this.error = {
        title: words(error?.uiTitle, t("downloadFile:errorTitle")),
        message: words(
          error?.uiMessage,
          t(error ? "downloadFile:errorMessage" : "downloadFile:taskErrorMessage"),
        ),
      };
    });
  }
}
