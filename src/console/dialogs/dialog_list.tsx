/*
 * Adapts the design dialogs so that one that goes away without an answer rejects its `result` with
 * a reason, while a closed one resolves with its answer. Each way to end a dialog first notes how
 * it ended and then lets the base class act; the promise made in the constructor reads that note
 * once the base result resolves.
 */
import type { ReactNode } from "react";
import * as dialogs from "../../design/dialogs/open_dialog";

export type { DialogOptions } from "../../design/dialogs/open_dialog";

/** Why a dialog went away without an answer. */
export const MODAL_DISMISS_REASONS = {
  escape_key: "escape key press",
  page_left: "page left",
} as const;

/** For callers that still wait for a refusal with a reason; new dialogs come from `design/dialogs`. */
export class OpenDialog<Result = void> extends dialogs.OpenDialog<Result> {
  /**
   * The first ending wins: `??=` leaves it alone afterwards, so `dismiss("x")` followed by
   * `takeAway()` still rejects with "x".
   */
  #end?: { isDismissed: boolean; reason?: unknown };
  readonly #outcome: Promise<Result>;

  constructor(content: (dialog: OpenDialog<Result>) => ReactNode, options: dialogs.DialogOptions) {
    super((dialog) => content(dialog as OpenDialog<Result>), options);
    // The base result resolves for a dismissal too, so only the note tells the two apart:
    // `dismiss()` without a reason rejects with "escape key press".
    this.#outcome = super.result.then((answer) => {
      if (this.#end?.isDismissed) throw this.#end.reason;
      return answer as Result;
    });
    // Most callers only care for one of both ends.
    this.#outcome.catch(() => {});
  }

  override get result(): Promise<Result> {
    return this.#outcome;
  }

  override close(result: Result): void {
    this.#end ??= { isDismissed: false };
    super.close(result);
  }

  override dismiss(reason: unknown = MODAL_DISMISS_REASONS.escape_key): void {
    this.#end ??= { isDismissed: true, reason };
    super.dismiss();
  }

  override takeAway(): void {
    this.#end ??= { isDismissed: true, reason: MODAL_DISMISS_REASONS.page_left };
    super.takeAway();
  }
}

export const dialogList = {
  get open() {
    return dialogs.dialogStack.open;
  },
  dismissAll: () => dialogs.dialogStack.takeAllAway(),
  leave: () => dialogs.dialogStack.leave(),
};

export function openDialog<Result = void>(
  content: (dialog: OpenDialog<Result>) => ReactNode,
  options: dialogs.DialogOptions,
): OpenDialog<Result> {
  return new OpenDialog(content, options);
}
