import { action, observable, observableRef } from "mobx";
import { Loaded } from "../../core/store/loaded";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import { askToLeave } from "../../design/dialogs/ask_to_leave";
import type { OpenDialog } from "../../design/dialogs/open_dialog";

/** What a dialog with several pages knows: which of them is on show, and what they read and write together. */
export abstract class PagedModel<Page extends string, Result = unknown> {
  @observable accessor page: Page;
  /** The page that one has just come back from. The row that leads there takes the focus again. */
  @observable accessor cameFrom: Page | undefined = undefined;
  /** What the page on show waits for. */
  @observableRef accessor awaited: Loaded<void> | undefined;
  readonly #work = new OneAtATime<string>();

  constructor(
    readonly dialog: OpenDialog<Result>,
    firstPage: Page,
  ) {
    this.page = firstPage;
  }

  /** Called once the dialog stands: the place for first requests. Answers what ends them. */
  start(): (() => void) | void {}

  /** Something in it isn't saved: whoever goes elsewhere is asked first. */
  get holdsWork(): boolean {
    return false;
  }

  /** Something was chosen that stays from page to page, and beneath another dialog: only whoever leaves this one loses it. */
  get holdsChoices(): boolean {
    return false;
  }

  /** What the cross does, and Escape and Back where there is no way back. */
  leave(): void {
    void this.#leave();
  }

  async #leave(): Promise<void> {
    if (!this.holdsChoices || this.isBusy || (await askToLeave())) await this.dialog.leave();
  }

  /** The way back from a form that the arrow would drop. */
  async returnAfterQuestion(page: Page): Promise<void> {
    if (await this.mayDropPage()) this.returnTo(page);
  }

  /** What is on its way can't be dropped any more, so the arrow waits for it. */
  protected async mayDropPage(): Promise<boolean> {
    return !this.holdsWork || (!this.isBusy && (await askToLeave()));
  }

  /** Shows that something goes on. A second press or Enter meanwhile does nothing. */
  once<Outcome>(work: () => Promise<Outcome>, task?: string): Promise<Outcome | undefined> {
    return this.#work.run(work, task);
  }

  get isBusy(): boolean {
    return this.#work.isBusy;
  }

  get busyWith(): string | undefined {
    return this.#work.busyWith;
  }

  /** Escape does what the button at the start of the header does, so that it saves what the arrow saves. */
  leaveByEscape(leave: () => void): void {
    this.dialog.onEscape = leave;
  }

  /**
   * Shows a page whose body is `WaitingPage`, and then the one that `findNext` answers. Where that fails, the page says so and
   * offers another try.
   */
  async openAfter(waiting: Page, findNext: () => Promise<Page | undefined>): Promise<void> {
    const awaited = new Loaded(
      async () => {
        const next = await findNext();
        if (next && this.page === waiting) this.open(next);
      },
      { whenNeeded: true },
    );
    this.open(waiting);
    this.awaited = awaited;
    await awaited.load();
  }

  @action open(page: Page): void {
    this.cameFrom = undefined;
    this.page = page;
  }

  @action returnTo(page: Page): void {
    this.cameFrom = this.page;
    this.page = page;
  }
}
