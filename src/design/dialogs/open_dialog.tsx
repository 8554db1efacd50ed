import { action, observable, observableRef, runInAction, when } from "mobx";
import { observer } from "mobx-react-lite";
import { Suspense, useLayoutEffect, type ComponentType, type ReactNode } from "react";
import { watchVisit } from "../../core/api/exchange";
import { Deferred } from "../../core/utils/deferred";
import { lazyComponent } from "../../core/utils/load_on_demand";
import { whenNobodyTypes } from "../../core/utils/when_nobody_types";
import { CircularProgress } from "../core/circular_progress";
import { Dialog, type DialogProps } from "../core/dialog";
import { ErrorBoundary } from "../core/error_boundary";
import { appendToDOM, appendToDOMWithPromise } from "../overlays/dom_overlay";
import { Modal } from "../overlays/modal";
import { DialogAround } from "./dialog_around";
import styles from "./open_dialog.module.css";

export interface DialogOptions extends Omit<DialogProps, "open" | "onClose" | "children"> {
  /** Names the dialog in reports. */
  name: string;
  /** A press beside it closes it. */
  closesOnBackdrop?: boolean;
  /** Escape closes it, unless this is false. Back does all the same where it is more than a notice or a question. */
  closesOnEscape?: boolean;
  /** It belongs to work that goes on when its screen has gone. */
  outlivesScreen?: boolean;
  /** Without paper: the content places and paints itself. */
  isBare?: boolean;
}

/** Until the page has told how something went, and gone on. */
const aMoment = () => new Promise((done) => setTimeout(done, 300));

/** A dialog over the page, from the moment at which it is opened. Its content ends it. */
export class OpenDialog<Result = void> {
  /** Where Escape, Back and a press beside it do more than leave it. Set by the content. */
  onEscape?: () => void;
  /** The screen, the account or the whole page ended, or the dialog never came: nobody has decided anything. */
  isTakenAway = false;
  /** While something else needs the page, such as the window of another service. All that stands in it stays. */
  @observable accessor isHidden = false;
  /** Somebody has gone on while its work was on its way. */
  isAside = false;
  @observableRef accessor #findWork = (): boolean => false;
  @observable accessor #busyParts = 0;
  readonly #answer = new Deferred<Result | undefined>();
  readonly #appeared = new Deferred();
  readonly #disappeared = new Deferred();
  readonly #isSameVisit = watchVisit();
  #isEnding = false;
  readonly #remove: () => void;

  constructor(
    content: (dialog: OpenDialog<Result>) => ReactNode,
    readonly options: DialogOptions,
  ) {
    this.#remove = appendToDOM(<DialogFrame dialog={this} content={content} />);
    dialogStack.add(this);
  }

  /** What somebody chose or made; nothing when they waved the dialog away, or when it was taken away. */
  get result(): Promise<Result | undefined> {
    return this.#answer.promise;
  }

  /** It has left the page, and the focus is back where it was. */
  get closed(): Promise<void> {
    return this.#disappeared.promise;
  }

  /** Nothing is lost with it. */
  get closesOnEscape(): boolean {
    return this.options.closesOnEscape ?? true;
  }

  /**
   * Said by the content: as long as this answers true, whoever leaves is asked first, by whatever way they go.
   *
   *     useEffect(() => dialog.askWhile(() => name !== stored), [dialog, name, stored]);
   */
  askWhile(findWork: () => boolean): () => void {
    const hold = action((next: () => boolean) => (this.#findWork = next));
    hold(findWork);
    return () => void hold(() => false);
  }

  /** Something in it isn't saved, nor on its way. */
  get holdsWork(): boolean {
    return !this.isBusy && this.#findWork();
  }

  /** Something was pressed in it, and goes on without anybody who waits for that. */
  get isBusy(): boolean {
    return this.#busyParts > 0;
  }

  /** Something that was begun in it goes on. Answers what ends that. */
  readonly beginWork = (): (() => void) => {
    const count = (change: number) => (this.#busyParts += change);
    count(1);
    return () => count(-1);
  };

  /** What the cross does, and Escape. */
  async leave(): Promise<void> {
    if (this.isBusy) {
      void this.putAside();
      return;
    }
    if (this.holdsWork) {
      // The question is a dialog, too, whose file needs this one.
      const { askToLeave } = await import("./ask_to_leave");
      if (!(await askToLeave())) return;
    }
    this.dismiss();
  }

  /**
   * Somebody goes on while it is busy. Where the answer is a refusal or a question, it comes back with all that was typed,
   * once nothing else lies over the page.
   */
  async putAside(): Promise<void> {
    this.isAside = true;
    dialogStack.putAside(this);
    await when(() => !this.isBusy);
    // A refusal is told in a moment, and must not lie beneath; good news may end the dialog only when it has been read.
    await aMoment();
    await when(() => !dialogStack.open.length);
    await aMoment();
    await whenNobodyTypes();
    if (this.#isEnding) return;
    // What was typed is nothing for whoever has come since.
    if (!this.#isSameVisit()) {
      this.takeAway();
      return;
    }
    if (!this.holdsWork) {
      this.dismiss();
      return;
    }
    this.isAside = false;
    dialogStack.bringBack(this);
  }

  close(result: Result): void {
    this.#end(result);
  }

  /** Without an answer. */
  dismiss(): void {
    this.#end();
  }

  takeAway(): void {
    this.isTakenAway ||= !this.#isEnding;
    this.#end();
  }

  /** Told by the page, which is told in turn what to do when the dialog has gone. */
  appeared(): () => void {
    this.#appeared.resolve();
    return () => this.#isEnding && this.#disappeared.resolve();
  }

  #end(result?: Result): void {
    this.#isEnding = true;
    this.#answer.resolve(result);
    dialogStack.remove(this);
    void this.#appeared.promise.then(this.#remove);
  }
}

type AnyDialog = Pick<OpenDialog, "options" | "isHidden" | "closesOnEscape" | "takeAway"> &
  Partial<Pick<OpenDialog, "holdsWork" | "isBusy" | "putAside">>;

/** What `ask.tsx` opens without a question. */
const NOTICES = ["spinner", "success"];
const isNotice = ({ options }: Pick<OpenDialog, "options">) => NOTICES.includes(options.name);

/** Somebody may be writing in it. */
const isForm = (dialog: Pick<OpenDialog, "options">) => dialog.options.name !== "alert" && !isNotice(dialog);

/** What lies over the page. */
class DialogStack {
  /** The newest last. */
  @observableRef accessor open: readonly AnyDialog[] = [];
  readonly #aside = new Set<AnyDialog>();

  add(dialog: AnyDialog): void {
    this.open = [...this.open, dialog];
  }

  remove(dialog: AnyDialog): void {
    this.#aside.delete(dialog);
    this.open = this.open.filter((other) => other !== dialog);
  }

  /** Out of sight, until it ends or is wanted again. */
  putAside(dialog: AnyDialog): void {
    this.remove(dialog);
    this.#aside.add(dialog);
    dialog.isHidden = true;
  }

  bringBack(dialog: AnyDialog): void {
    this.#aside.delete(dialog);
    this.add(dialog);
    dialog.isHidden = false;
  }

  /** One in which somebody may be writing is open: more than a notice or a question. */
  get hasForm(): boolean {
    return this.open.some(isForm);
  }

  /** What was pressed in one of them is on its way. */
  get isBusy(): boolean {
    return this.open.some((dialog) => dialog.isBusy);
  }

  /** The newest in which something isn't saved. Those below are asked about after it. */
  get holdingWork(): AnyDialog | undefined {
    return this.open.findLast((dialog) => dialog.holdsWork);
  }

  /** Something that stands in the page itself needs an answer. Tells how they come back. */
  makeWay(): () => void {
    const hidden = this.open.filter((dialog) => !dialog.isHidden);
    const hide = (isHidden: boolean) =>
      runInAction(() => {
        for (const dialog of hidden) dialog.isHidden = isHidden;
      });
    hide(true);
    return () => hide(false);
  }

  /** The screens are gone, or belong to somebody else. */
  takeAllAway(): void {
    for (const dialog of [...this.open, ...this.#aside]) {
      if (!dialog.options.outlivesScreen) dialog.takeAway();
    }
  }

  /** Somebody has gone elsewhere. What covers the page until its work has ended stays, and what needs an answer. */
  leave(): void {
    for (const dialog of this.open) {
      const stays = dialog.options.outlivesScreen || !(dialog.closesOnEscape || isForm(dialog));
      if (stays) continue;
      if (dialog.isBusy) void dialog.putAside!();
      else dialog.takeAway();
    }
  }
}

export const dialogStack = new DialogStack();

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

/**
 * For content that places itself over the page. Shows what `render` makes until that closes it, or its screen is left:
 * then there is no answer.
 */
export function openLayer<Answer = void>(
  render: (close: (answer?: Answer) => void) => ReactNode,
): Promise<Answer | undefined> {
  let layer: AnyDialog | undefined;
  return appendToDOMWithPromise<Answer | undefined>((answer) => {
    const close = (value?: Answer) => answer(value);
    layer = {
      options: { name: "alert" },
      isHidden: false,
      closesOnEscape: true,
      takeAway: close,
    };
    dialogStack.add(layer);
    return render(close);
  }).finally(() => layer && dialogStack.remove(layer));
}

type ResultOf<Props> = Props extends { dialog: OpenDialog<infer Result> } ? Result : void;
type Inputs<Props> = Omit<Props, "dialog">;

/**
 * Makes the function that opens a larger dialog, whose script comes when it is first needed. Its module exports the
 * content as default: a component that is handed the inputs, and the `dialog` to end. It is as wide as it may become,
 * unless `fullWidth` is false.
 *
 *     export const openSkill = dialog(() => import("./skill_form"), { name: "skill" });
 *     const skill = await openSkill({ classId }).result;
 */
export function dialog<Props extends object>(
  load: () => Promise<{ default: ComponentType<Props> }>,
  /** A function where they depend on the moment at which it opens. */
  options: DialogOptions | (() => DialogOptions),
  /** Who is likely to open it: see `scriptOnDemand`. */
  isLikely?: () => boolean,
) {
  const Content = lazyComponent(load, isLikely);
  return (
    ...[inputs]: object extends Inputs<Props> ? [inputs?: Inputs<Props>] : [inputs: Inputs<Props>]
  ): OpenDialog<ResultOf<Props>> =>
    openDialog((opened) => <Content {...({ ...inputs, dialog: opened } as unknown as Props)} />, {
      fullWidth: true,
      ...(typeof options === "function" ? options() : options),
    });
}

interface FrameProps<Result> {
  dialog: OpenDialog<Result>;
  content: (dialog: OpenDialog<Result>) => ReactNode;
}

const DialogFrame = observer(function DialogFrame({ dialog, content }: FrameProps<any>) {
  const { name, closesOnBackdrop, closesOnEscape: _, outlivesScreen: __, isBare, ...look } = dialog.options;
  useLayoutEffect(() => dialog.appeared(), [dialog]);
  const end: DialogProps["onClose"] = (reason) => {
    const isAllowed =
      reason === "backdropClick"
        ? closesOnBackdrop
        : (dialog.onEscape ?? (dialog.closesOnEscape || (reason === "back" && isForm(dialog))));
    if (!isAllowed) return;
    if (dialog.onEscape) dialog.onEscape();
    else void dialog.leave();
  };
  const giveUp = () => {
    dialog.takeAway();
    // That is told in a dialog, too, whose file needs this one.
    void import("./tell_failure").then(({ tellFailure }) => tellFailure());
  };
  const inside = (
    <ErrorBoundary name={name} onError={giveUp}>
      <Suspense fallback={<CircularProgress className={styles.waiting} />}>
        <DialogAround value={dialog}>{content(dialog)}</DialogAround>
      </Suspense>
    </ErrorBoundary>
  );
  if (isBare) {
    return (
      <Modal {...look} isHidden={dialog.isHidden} isForm={isForm(dialog)} onClose={end}>
        {inside}
      </Modal>
    );
  }
  return (
    <Dialog
      {...look}
      open
      isHidden={dialog.isHidden}
      isForm={isForm(dialog)}
      isNotice={isNotice(dialog)}
      onClose={end}
    >
      {inside}
    </Dialog>
  );
});
