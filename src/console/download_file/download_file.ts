import { observable, reaction, runInAction } from "mobx";
import type { ApiError } from "../../core/api/api_error";
import { getAsUser, postAsUser, type UserParams } from "../../core/api/request_as_user";
import type { DownloadResult, TaskInfo } from "../../core/records/tasks";
import { TaskPolling, TaskProgressPercent } from "../../core/tasks/task_polling";
import { type AlertWords, tell, withSpinner } from "../../design/dialogs/ask";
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
  /** People can see how far it is. */
  @observable accessor isShown = true;
  /** Absent while the service says nothing that a bar could show. */
  @observable accessor progress: number | undefined = 0;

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
      if (!this.#isOver) await this.#fail(error as ApiError);
    }
  }

  #follow(): void {
    const { status, response, error } = this.#polling;
    if (error || status === "ERROR") return void this.#fail(error);
    if (!status || !response) return;
    runInAction(() => (this.progress = TaskProgressPercent[status]));
    if (status !== "SUCCEED") return;
    this.#polling.stopPolling();
    setTimeout(() => {
      if (this.#isOver) return;
      this.#hide();
      this.options.onFileReady((response.result as DownloadResult | undefined)?.download_url);
      this.options.onExit(false);
    }, FULL_BAR_MS);
  }

  /** The service goes on and sends an e-mail, unless the file is ready by now. */
  async closeWindow(): Promise<void> {
    const { taskInfoId } = this.#polling;
    if (!this.canClose) return;
    this.#polling.stopPolling();
    this.#hide();
    try {
      const params = { task_info_id: taskInfoId, task_mode: "EMAIL_RESULTS" };
      const url = "/api/task_info/update_task_info_mode";
      const { task_info } = await withSpinner(null, postAsUser<{ task_info: TaskInfo }>(url, params));
      if (this.#isOver) return;
      let message: AlertWords = { message: t("downloadFile:emailConfirmation") };
      if (task_info.status === "SUCCEED") {
        this.options.onFileReady((JSON.parse(task_info.result as string) as DownloadResult).download_url);
        message = { title: t("downloadFile:readyTitle"), message: t("downloadFile:readyMessage") };
      }
      await this.#tell(message, true);
    } catch (error) {
      if (!this.#isOver) await this.#fail(error as ApiError);
    }
  }

  #hide(): void {
    runInAction(() => {
      this.isShown = false;
      this.progress = undefined;
    });
  }

  async #tell(words: AlertWords, isGoodNews: boolean): Promise<void> {
    await tell({ ...words, ok: "Ok", closesOnBackdrop: true });
    if (!this.#isOver) this.options.onExit(isGoodNews);
  }

  /** Without an error it was the task that failed. */
  async #fail(error?: ApiError): Promise<void> {
    this.#polling.stopPolling();
    this.#hide();
    const words = (text: unknown, otherwise: string) => (typeof text === "string" && text ? text : otherwise);
    const otherwise = t(error ? "downloadFile:errorMessage" : "downloadFile:taskErrorMessage");
    const title = words(error?.uiTitle, t("downloadFile:errorTitle"));
    await this.#tell({ title, message: words(error?.uiMessage, otherwise) }, false);
  }
}
