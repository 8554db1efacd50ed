import { observableRef, runInAction } from "mobx";
import { Suspense, useLayoutEffect, type ReactNode } from "react";
import { CircularProgress } from "../../design/core/circular_progress";
import { Dialog, type DialogProps } from "../../design/core/dialog";
import { appendToDOM } from "../../design/overlays/dom_overlay";
import { Modal } from "../../design/overlays/modal";
import { tellFailure } from "../alerts/failure_alert";
import { ErrorBoundary } from "../error_boundary";
import { Deferred } from "../utils/deferred";
import styles from "./dialog_list.module.css";

/** Why a dialog went away without an answer. */
export const MODAL_DISMISS_REASONS = {
  escape_key: "escape key press",
  backdrop_click: "backdrop click",
  /** The screen, the account or the whole console ended, or the dialog never came: nobody has decided anything. */
  page_left: "page left",
} as const;

export interface DialogOptions extends Omit<DialogProps, "open" | "onClose" | "children"> {
  /** Names the dialog in reports. */
  name: string;
  /** A press beside it closes it. */
  closesOnBackdrop?: boolean;
  /** Escape and the phone's back button close it, unless this is false. */
  closesOnEscape?: boolean;
  /** Without paper: the content places and paints itself. */
  isBare?: boolean;
}

/** A dialog over the page. It closes with a result, or is dismissed with a reason. */
export class OpenDialog<Result = void> {
  /** Where Escape and the phone's back button do more than close it. Set by the content. */
  onEscape?: () => void;
  /** Nothing is lost with it. */
  readonly closesOnEscape: boolean;
  readonly #answer = new Deferred<Result>();
  readonly #opened = new Deferred();
  readonly #closed = new Deferred();
  readonly #remove: () => void;
  #isEnding = false;

  constructor(content: (dialog: OpenDialog<Result>) => ReactNode, options: DialogOptions) {
    this.closesOnEscape = options.closesOnEscape ?? true;
    // Most callers only care for one of both ends.
    this.result.catch(() => {});
    this.#remove = appendToDOM(<DialogFrame dialog={this} content={content} options={options} />);
    runInAction(() => (dialogList.open = [...dialogList.open, this]));
  }

  /** Rejects with the reason when the dialog is dismissed. */
  get result(): Promise<Result> {
    return this.#answer.promise;
  }

  get opened(): Promise<void> {
    return this.#opened.promise;
  }

  /** It is gone from the page, and the focus is back where it was. */
  get closed(): Promise<void> {
    return this.#closed.promise;
  }

  close(result: Result): void {
    this.#answer.resolve(result);
    this.#end();
  }

  dismiss(reason?: unknown): void {
    this.#answer.reject(reason);
    this.#end();
  }

  /** Told by the page. */
  appeared(): () => void {
    this.#opened.resolve();
    return () => this.#isEnding && this.#closed.resolve();
  }

  #end(): void {
    this.#isEnding = true;
    runInAction(() => (dialogList.open = dialogList.open.filter((other) => other !== this)));
    void this.opened.then(this.#remove);
  }
}

interface Dismissible {
  readonly closesOnEscape: boolean;
  dismiss(reason?: unknown): void;
}

class DialogList {
  /** The newest last. */
  @observableRef accessor open: readonly Dismissible[] = [];

  dismissAll(reason: string = MODAL_DISMISS_REASONS.page_left): void {
    for (const dialog of this.open) dialog.dismiss(reason);
  }

  /** Somebody has gone elsewhere. What they couldn't leave by a key stays. */
  leave(): void {
    for (const dialog of this.open)
      if (dialog.closesOnEscape) dialog.dismiss(MODAL_DISMISS_REASONS.page_left);
  }
}

export const dialogList = new DialogList();

/**
 * Shows what `content` draws until that calls `close` or `dismiss`:
 *
 *     const dialog = openDialog<string>((dialog) => <ColorPicker onPick={(color) => dialog.close(color)} />, {
 *       name: "colorPicker",
 *     });
 *     const color = await dialog.result;
 */
export function openDialog<Result = void>(
  content: (dialog: OpenDialog<Result>) => ReactNode,
  options: DialogOptions,
): OpenDialog<Result> {
  return new OpenDialog(content, options);
}

interface FrameProps<Result> {
  dialog: OpenDialog<Result>;
  content: (dialog: OpenDialog<Result>) => ReactNode;
  options: DialogOptions;
}

function DialogFrame<Result>({ dialog, content, options }: FrameProps<Result>) {
  const { name, closesOnBackdrop = false, closesOnEscape: _, isBare, ...look } = options;
  useLayoutEffect(() => dialog.appeared(), [dialog]);
  const end: DialogProps["onClose"] = (reason) => {
    if (reason === "escapeKeyDown" && dialog.onEscape) dialog.onEscape();
    else if (reason === "escapeKeyDown" && dialog.closesOnEscape) {
      dialog.dismiss(MODAL_DISMISS_REASONS.escape_key);
    }
    if (reason === "backdropClick" && closesOnBackdrop) dialog.dismiss(MODAL_DISMISS_REASONS.backdrop_click);
  };
  const giveUp = () => {
    dialog.dismiss(MODAL_DISMISS_REASONS.page_left);
    tellFailure();
  };
  const inside = (
    <ErrorBoundary name={name} onError={giveUp}>
      <Suspense fallback={<CircularProgress className={styles.waiting} />}>{content(dialog)}</Suspense>
    </ErrorBoundary>
  );
  if (isBare) {
    return (
      <Modal {...look} onClose={end}>
        {inside}
      </Modal>
    );
  }
  return (
    <Dialog {...look} open onClose={end}>
      {inside}
    </Dialog>
  );
}
