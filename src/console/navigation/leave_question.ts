import { autorun } from "mobx";
import { askToLeave } from "../../design/dialogs/ask_to_leave";
import { dialogStack } from "../../design/dialogs/open_dialog";
import type { NextPlace } from "../router/console_location";
import { router } from "../router/console_router";
import { watchPlace } from "../router/watch_place";
import { OneAtATime } from "../../core/utils/one_at_a_time";

/** The browser's Back, and all that leads elsewhere, asks first where a dialog holds something that isn't saved. */
export function askForDialogs(): () => void {
  return askWhile(
    () => dialogStack.holdingWork !== undefined,
    new LeaveQuestion(() => dialogStack.holdingWork?.takeAway(), true),
  );
}

/** The same for what stands in the screen itself. Answers what ends that. */
export function askWhile(holdsWork: () => boolean, leaving = new LeaveQuestion()): () => void {
  const stop = autorun(() => (holdsWork() ? leaving.begin() : leaving.end()));
  return () => {
    stop();
    leaving.end();
  };
}

/** Asks before somebody leaves what they have typed. */
export class LeaveQuestion {
  #removeGuard: (() => void) | undefined;
  readonly #asking = new OneAtATime();
  #open = new AbortController();

  /** `onLeave` drops it, where the screen itself stays. Back takes no more away than what lies over the page. */
  constructor(
    private readonly onLeave: () => void = () => {},
    private readonly isOverPage = false,
  ) {}

  /** From the first letter on. */
  begin = (): void => {
    this.#removeGuard ??= router.location.addLeaveGuard((next) => {
      // Whoever has to sign in again isn't held back.
      if (/^\/(logout|login)(\/|$)/.test(next.path)) return true;
      if (!next.isClosing) void this.#ask(next);
      return false;
    });
  };

  /** All is saved, or isn't wanted any more. */
  end = (): void => {
    this.#open.abort();
    this.#removeGuard?.();
    this.#removeGuard = undefined;
  };

  async #ask({ isBack, goOn }: NextPlace): Promise<void> {
    const isHere = watchPlace();
    const isSure = await this.#asking.run(() => {
      this.#open = new AbortController();
      return askToLeave(this.#open.signal);
    });
    // What was on its way has arrived meanwhile: nothing holds them back any more.
    if (!isSure && !(this.#open.signal.aborted && isHere())) return;
    this.end();
    this.onLeave();
    if (isBack && this.isOverPage) return;
    // Those that hold nothing go as they do without a question.
    dialogStack.leave();
    goOn();
  }
}
