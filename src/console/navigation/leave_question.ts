import { ask } from "../../design/dialogs/ask";
import type { NextPlace } from "../router/console_location";
import { router } from "../router/console_router";

/** Asks before somebody leaves what they have typed. */
export class LeaveQuestion {
  #removeGuard: (() => void) | undefined;

  /** `onLeave` drops it, where the screen itself stays. */
  constructor(private readonly onLeave: () => void = () => {}) {}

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
    this.#removeGuard?.();
    this.#removeGuard = undefined;
  };

  async #ask({ path, search }: NextPlace): Promise<void> {
    const isSure = await ask({
      title: "Leave without saving?",
      message: "What you have typed is not saved yet.",
      ok: "Leave",
      tone: "DANGER",
    });
    if (!isSure) return;
    this.end();
    this.onLeave();
    router.location.setPath(path).setSearch({ ...search });
  }
}
