/*
 * Leads through three steps: look up an audience by its typed id, show its numbers, then send and
 * follow the task. `lookUp` remembers the id it asked about, and `send` posts that one instead of
 * the text in the box, so what goes out is what was confirmed. Going back ends both a running
 * look-up and the following of a task.
 */
import { observable, observableRef } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import { get, post } from "../../core/api/request";
import type { PushOutcome, PushStats } from "../../core/records/staff_push";
import type { TaskInfo } from "../../core/records/tasks";
import { FollowedTask } from "../../core/tasks/followed_task";
import { LatestOnly } from "../../core/utils/latest_only";
import { TaskDialog } from "./task_dialog";

const ADDRESS = "/api/admin/tool/send_user_push";

export type SendingPage = "source" | "confirm" | "sending";

/** Sends the pushes of an audience that was written down before. */
export class Sending extends TaskDialog<SendingPage, PushOutcome> {
  protected readonly lastPage = "sending";
  protected override readonly exitTone = "DANGER";
  @observable accessor typed = "";
  /** Of the audience that is looked at: only beside these can one send. */
  @observableRef accessor stats: PushStats | undefined;
  #audienceId = "";
  readonly #lookUps = new LatestOnly();

  readonly task = new FollowedTask<PushOutcome>({
    begun: 20,
    works: ({ progress = 0 }) => {
      // Maps the share that is done onto 20 to 90. As `cap` equals `progress`, the bar doesn't
      // creep ahead of the service between answers.
      const bar = 20 + 70 * progress;
      return { message: `Sending Pushes (${Math.floor(100 * progress)}%)...`, progress: bar, cap: bar };
    },
    fullBarMs: 1300,
    skipped:
      "Sorry, the task has been skipped due to an internal error. It should not happen. Please talk to Anselm about this.",
  });

  lookUp = async (): Promise<void> => {
    const isLatest = this.#lookUps.start();
    const task_id = this.typed.trim();
    // Cleared before the page opens, or the numbers of an earlier audience would show and enable
    // the send button.
    this.stats = undefined;
    this.open("confirm");
    const stats = await orTell(get<PushStats>(`${ADDRESS}/get_task_stats`, { task_id }));
    // An answer overtaken by a newer look-up or by `back` may change neither the id nor the page.
    if (!isLatest()) return;
    this.#audienceId = task_id;
    // Without them there is nothing to wait for.
    if (stats) this.stats = stats;
    else this.returnTo("source");
  };

  send = () => {
    this.task.start(post<TaskInfo>(`${ADDRESS}/send_push`, { task_id: this.#audienceId }));
    this.open("sending");
  };

  /**
   * Serves the confirming and the sending page alike. It tells the service nothing, so pushes
   * already asked for aren't called back.
   */
  back = () => {
    this.task.stop();
    this.#lookUps.cancel();
    this.typed = "";
    this.returnTo("source");
  };
}
