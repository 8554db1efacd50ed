import { observable, runInAction } from "mobx";
import { errorWords } from "../../console/alerts/or_tell";
import { get, post } from "../../core/api/request";
import type { ErrorDict } from "../../core/records/errors";
import type { TaskInfo } from "../../core/records/tasks";

/** The service has more posts than it prints at once. */
const TOO_LARGE = 720;
const SECOND = 1000;
/** So long the full bar is to be seen. */
const FULL_BAR_MS = 1300;

/** Which posts are printed. */
export type ExportParameters = Record<string, string | undefined>;

/** Has the posts of a journal printed, and follows the work until the file is there. */
export class ExportItemsModalController {
  @observable accessor status: "waiting" | "error" | "succeed" = "waiting";
  @observable accessor message = "Preparing...";
  /** In percent. It creeps on, up to what the state of the work allows. */
  @observable accessor progress = 0;
  @observable accessor errorMessage = "";
  @observable accessor showExportMostRecentItemsButton = false;
  @observable accessor pdfUrl: string | undefined;
  #maxProgress = 0;
  #isCancelled = false;
  #pollingTimer?: ReturnType<typeof setTimeout>;

  constructor(private readonly taskParameters: ExportParameters) {}

  /** Answers what ends it. */
  start(): () => void {
    const progressTimer = setInterval(() => this.#advance(this.progress + 1), SECOND);
    void this.#export();
    return () => {
      this.#isCancelled = true;
      clearInterval(progressTimer);
      clearTimeout(this.#pollingTimer);
    };
  }

  readonly didClickExportRecentItems = (): void => {
    runInAction(() => (this.showExportMostRecentItemsButton = true));
    void this.#export();
  };

  #advance(progress: number, maxProgress = this.#maxProgress): void {
    this.#maxProgress = maxProgress;
    runInAction(() => (this.progress = Math.min(progress, maxProgress)));
  }

  async #export(): Promise<void> {
    this.#advance(0, 10);
    runInAction(() => {
      this.message = "Preparing...";
      this.status = "waiting";
    });
    try {
      const task = await post<TaskInfo>("/api/export/items", {
        ...this.taskParameters,
        most_recent_only: this.showExportMostRecentItemsButton,
      });
      this.#advance(40, 40);
      await this.#poll(task);
    } catch (error) {
      const reason = errorWords(error);
      this.#fail(reason, Number(reason.error_code) === TOO_LARGE);
    }
  }

  async #poll({ task_info_id, polling_interval = 1 }: TaskInfo): Promise<void> {
    if (this.#isCancelled) return;
    let task: TaskInfo;
    try {
      task = await get<TaskInfo>("/api/task_info/poll", { task_info_id });
    } catch (error) {
      this.#fail(errorWords(error), this.showExportMostRecentItemsButton);
      return;
    }
    if (this.#isCancelled) return;
    if (task.status === "SUCCEED") {
      this.#advance(100, 100);
      this.#pollingTimer = setTimeout(() => this.#finish(task), FULL_BAR_MS);
      return;
    }
    if (task.status === "ERROR" || task.status === "ABORTED") {
      this.#fail({}, this.showExportMostRecentItemsButton);
      return;
    }
    if (task.status === "PROCESSING") {
      runInAction(() => (this.message = "Processing..."));
      this.#advance(Math.max(this.progress, 60), 90);
    } else {
      this.#advance(this.progress, 60);
    }
    const next = () => void this.#poll({ task_info_id, polling_interval });
    this.#pollingTimer = setTimeout(next, polling_interval * SECOND);
  }

  #finish({ result }: TaskInfo): void {
    runInAction(() => {
      this.pdfUrl = (result as { s3_url?: string } | undefined)?.s3_url;
      this.status = "succeed";
    });
  }

  /** Some refusals are only a title. */
  #fail({ error_message, error_title }: Partial<ErrorDict>, canPrintRecent: boolean): void {
    if (this.#isCancelled) return;
    runInAction(() => {
      this.status = "error";
      this.errorMessage = error_message || error_title || "The PDF could not be made. Please try again.";
      this.showExportMostRecentItemsButton = canPrintRecent;
    });
  }
}
