import { observable } from "mobx";
import { accountStore } from "../../core/account/account_store";
import type { ApiError } from "../../core/api/api_error";
import { getAsUser, type UserParams } from "../../core/api/request_as_user";
import type { DownloadResult } from "../../core/records/tasks";
import {
  changeTaskMode,
  FollowedTask,
  IN_STEPS,
  mailResultOf,
  TaskFailed,
} from "../../core/tasks/followed_task";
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

/** An export of the service: it starts, is waited for or sent by e-mail, and hands over its file. */
export class DownloadFile {
  /** People can see how far it is. */
  @observable accessor isShown = true;
  readonly #task = new FollowedTask(IN_STEPS);
  #isOver = false;

  constructor(public options: DownloadFileOptions) {}

  get progress(): number {
    return this.#task.bar.progress;
  }

  /** Nobody can leave before there is a task to be mailed about, nor when the file is already there. */
  get canClose(): boolean {
    return this.#task.taskId !== undefined && this.progress !== 100;
  }

  /** Whoever closes the tab now gets neither the file nor a mail. */
  get needsPage(): boolean {
    return this.isShown && !(this.#task.taskId && accountStore.getEmail());
  }

  /** The window ends with its page, and not by a press. */
  leave = (): void => {
    if (this.isShown && this.#task.taskId) mailResultOf(this.#task.taskId);
  };

  /** Answers the function that gives up. */
  start(): () => void {
    this.#isOver = false;
    void this.#download();
    return () => {
      this.#isOver = true;
      this.#task.stop();
    };
  }

  async #download(): Promise<void> {
    const { downloadUrl, downloadUrlParams } = this.options;
    try {
      const task = await this.#task.follow(getAsUser(downloadUrl, downloadUrlParams));
      if (!task) return;
      this.#hide();
      this.#handOver(task.result as DownloadResult | undefined);
      this.options.onExit(false);
    } catch (error) {
      await this.#fail(error as ApiError);
    }
  }

  #handOver({ download_url }: DownloadResult = {}): void {
    this.options.onFileReady(download_url);
  }

  /** The service goes on and sends an e-mail, unless the file is ready by now. */
  async closeWindow(): Promise<void> {
    if (!this.canClose) return;
    this.#task.stop();
    this.#hide();
    try {
      const task = await withSpinner(null, changeTaskMode(this.#task.taskId!, "EMAIL_RESULTS"));
      if (this.#isOver) return;
      let message: AlertWords = { message: t("downloadFile:emailConfirmation") };
      if (task.status === "SUCCEED") {
        this.#handOver(JSON.parse(task.result as string) as DownloadResult);
        message = { title: t("downloadFile:readyTitle"), message: t("downloadFile:readyMessage") };
      }
      await this.#tell(message, true);
    } catch (error) {
      if (!this.#isOver) await this.#fail(error as ApiError);
    }
  }

  #hide(): void {
    this.isShown = false;
  }

  async #tell(words: AlertWords, isGoodNews: boolean): Promise<void> {
    await tell({ ...words, ok: "Ok", closesOnBackdrop: true });
    if (!this.#isOver) this.options.onExit(isGoodNews);
  }

  async #fail(error: ApiError): Promise<void> {
    this.#hide();
    const words = (text: unknown, otherwise: string) => (typeof text === "string" && text ? text : otherwise);
    const title = words(error.uiTitle, t("downloadFile:errorTitle"));
    const message =
      error instanceof TaskFailed
        ? t("downloadFile:taskErrorMessage")
        : words(error.uiMessage, t("downloadFile:errorMessage"));
    await this.#tell({ title, message }, false);
  }
}
