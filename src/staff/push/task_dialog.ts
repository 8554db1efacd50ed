import { PagedModel } from "../../console/paged_dialog/paged_model";
import type { FollowedTask } from "../../core/tasks/followed_task";
import { ask } from "../../design/dialogs/ask";
import { dropSecondPress } from "../../design/gestures/second_press";

/** A dialog whose last page follows a task of the service. */
export abstract class TaskDialog<Page extends string, Result> extends PagedModel<Page, void> {
  abstract readonly task: FollowedTask<Result>;
  protected abstract readonly lastPage: Page;
  /** Of the button that leaves early. */
  protected readonly exitTone: "DANGER" | "NEUTRAL" = "NEUTRAL";

  override start() {
    return () => this.task.stop();
  }

  /** The next page has its button in the same place, and that one may send something to thousands. */
  override open(page: Page): void {
    super.open(page);
    dropSecondPress();
  }

  get isDone(): boolean {
    return this.page === this.lastPage && this.task.result !== undefined;
  }

  override get holdsWork(): boolean {
    return !this.isDone;
  }

  override leave = async (): Promise<void> => {
    const question = { title: "Exit?", message: "Are you sure you want to exit?", ok: "Exit" };
    if (this.isDone || (await ask({ ...question, tone: this.exitTone }))) this.dialog.dismiss();
  };
}
