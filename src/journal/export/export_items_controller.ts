import { observable } from "mobx";
import { post } from "../../core/api/request";
import type { TaskInfo } from "../../core/records/tasks";
import { climbing, FollowedTask } from "../../core/tasks/followed_task";

/** The service has more posts than it prints at once. */
const TOO_LARGE = 720;

/** Which posts are printed. */
export type ExportParameters = Record<string, string | undefined>;

/** Has the posts of a journal printed, and follows the work until the file is there. */
export class ExportItemsModalController {
  @observable private accessor onlyRecent = false;

  readonly task = new FollowedTask<{ s3_url?: string }>({
    ...climbing(40, 60),
    failed: "The PDF could not be made. Please try again.",
  });

  constructor(private readonly taskParameters: ExportParameters) {}

  /** Answers what ends it. */
  start(): () => void {
    this.#export();
    return () => this.task.stop();
  }

  /** Beside an error: there were too many posts, or the most recent ones that were begun then could not be printed. */
  get showExportMostRecentItemsButton(): boolean {
    const { error, taskId } = this.task;
    return taskId === undefined ? Number(error?.code) === TOO_LARGE : this.onlyRecent;
  }

  readonly didClickExportRecentItems = (): void => {
    this.onlyRecent = true;
    this.#export();
  };

  #export(): void {
    const params = { ...this.taskParameters, most_recent_only: this.onlyRecent };
    this.task.start(post<TaskInfo>("/api/export/items", params));
  }
}
