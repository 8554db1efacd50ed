/**
 * The small dialogs: what the page says and asks. Each is a promise that ends when the dialog has gone, however it went.
 *
 *     await tell({ title: "Invalid Email", message: "Please enter a valid email address." });
 *
 *     if (!(await ask({ message: "Delete this recording?", ok: "Delete", tone: "DANGER" }))) return;
 *
 *     const answer = await choose({ title: "Unsaved Note" }, {
 *       discard: { text: "Delete", tone: "DANGER" },
 *       edit: { text: "Edit", tone: "NEUTRAL" },
 *     });
 *     if (answer === "edit") …
 *
 *     await withSpinner("Pinning...", post("/api/item/pin", { item_id }));
 *
 * Somebody who goes elsewhere takes the dialogs of their screen away, and what follows runs then, too. So whatever moves
 * people waits for a reader: `if (await tell(…)) goHome()`. `ask` answers false then; where "no" does something, use
 * `choose`, which answers nothing.
 * Larger dialogs are made with `dialog` of `open_dialog.tsx`.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useState, type ReactNode } from "react";
import { stuck } from "../../core/api/stuck";
import { isLocalizationKey, localized, StringTrans } from "../../strings";
import { CircularProgress } from "../core/circular_progress";
import { DialogTitle } from "../core/dialog";
import { joinClasses } from "../core/join_classes";
import { LinearProgress } from "../core/linear_progress";
import { GreenCheckCircleFilled } from "../icons/green_check_circle_filled";
import { AlertBox, leadingOn, ToneButton, type AlertButton, type Tone, type Words } from "./alert_box";
import styles from "./ask.module.css";
import { openDialog, type DialogOptions, type OpenDialog } from "./open_dialog";

export type Choice = Omit<AlertButton, "onClick">;
/** By name, from left to right. What is undefined isn't offered. */
type Choices<Name extends string> = { [N in Name]?: Choice };

/** What every alert may have. Texts of the string tables are passed by their key. */
export interface AlertWords {
  title?: Words;
  message?: Words;
  /** For those who help: "errorCode: …" in small letters. */
  errorCode?: string | number;
  /** For a list or a longer text. */
  isWide?: boolean;
  /** The buttons stand one below the other. */
  isStacked?: boolean;
  /** A press beside it closes it, too. */
  closesOnBackdrop?: boolean;
  /**
   * Of recorders, uploads and the editor, whose work goes on without a screen: news of it stays when the screen goes. The
   * alert leaves the page behind it bright, and a press beside it closes it.
   */
  isOverWork?: boolean;
  /** In messages and office hours: the answers are counted, and a press beside it closes it. */
  isTracked?: boolean;
}

interface Question extends AlertWords {
  ok?: Words;
  cancel?: Words;
  /** What the answer does; "DANGER" for what can't be undone. */
  tone?: Exclude<Tone, "CANCEL">;
  testId?: string;
  cancelTestId?: string;
  /** Ends it when there is nothing left to ask. */
  signal?: AbortSignal;
}

const OK = { i18nKey: "common:okButtonTitle" } as const;
const CANCEL = { i18nKey: "common:cancelButtonTitle" } as const;

/**
 * True once somebody has closed it, however; false when the page took it away. Without any words there is nothing to
 * tell: the service refused, and the person is being moved away already.
 */
export async function tell({
  ok = OK,
  testId,
  ...words
}: AlertWords & Pick<Question, "ok" | "testId">): Promise<boolean> {
  if (!words.title && !words.message) return true;
  testId ??= words.isOverWork
    ? ":ok-alert-ok-button"
    : words.isTracked
      ? ":alert-dialog-action-btn"
      : ":alert-confirm-button";
  const alert = openAlert(words, { ok: { text: ok, tone: "NEUTRAL", testId, autoFocus: true } });
  await alert.closed;
  return !alert.isTakenAway;
}

/** True only when somebody agreed. */
export async function ask({
  ok = OK,
  cancel = CANCEL,
  tone,
  signal,
  ...question
}: Question): Promise<boolean> {
  const { testId, cancelTestId, ...words } = question;
  const [confirmId, cancelId] = words.isOverWork
    ? [":confirm-alert-confirm-button", ":confirm-alert-cancel-button"]
    : words.isTracked
      ? [":confirmation-alert-confirm-btn", ":confirmation-alert-cancel-btn"]
      : [tone ? ":warning-confirmation-btn" : ":alert-confirm-button", ":alert-cancel-button"];
  const choices = {
    cancel: { text: cancel, tone: "CANCEL", testId: cancelTestId ?? cancelId, autoFocus: true },
    confirm: { text: ok, tone: tone ?? "NEUTRAL", testId: testId ?? confirmId },
  } as const;
  // Whoever has left the work behind decides nothing about it any more.
  const alert = openAlert(words, choices, undefined, { outlivesScreen: false });
  signal?.addEventListener("abort", () => alert.dismiss());
  await alert.closed;
  return (await alert.result) === "confirm";
}

/** The name of the choice; nothing when the page took the question away. */
export async function choose<Name extends string>(
  /** Without a choice for Escape only the buttons close it. */
  { onEscape, ...words }: AlertWords & { onEscape?: NoInfer<Name> },
  choices: Choices<Name>,
): Promise<Name | undefined> {
  const title = leadingOn(words.title, words.message);
  const alert = openAlert({ ...words, title }, choices, onEscape ?? null);
  await alert.closed;
  return alert.result;
}

/** For those who must close it themselves. */
export function openAlert<Name extends string>(
  { title, message, errorCode, isWide, isStacked, closesOnBackdrop, isOverWork, isTracked }: AlertWords,
  choices: Choices<Name>,
  /** Null where only the buttons close it. */
  onEscape?: NoInfer<Name> | null,
  frame?: Partial<DialogOptions>,
): OpenDialog<Name> {
  const wordsId = `alert-${++count}`;
  const buttons = Object.entries(choices) as [Name, Choice | undefined][];
  const alert = openDialog<Name>(
    (dialog) => (
      <AlertBox
        title={title}
        wordsId={wordsId}
        isStacked={isStacked}
        buttons={buttons.flatMap(([name, choice]) =>
          choice
            ? {
                ...choice,
                ...(isTracked && trackingOf(name, choice.text)),
                onClick: () => dialog.close(name),
              }
            : [],
        )}
      >
        <StringTrans localizationKey={message} />
        {errorCode != null && errorCode !== "" && (
          <div className={styles.errorCode}>{`errorCode: ${errorCode}`}</div>
        )}
      </AlertBox>
    ),
    {
      name: "alert",
      role: isOverWork ? undefined : "alertdialog",
      // Every dialog needs a name: without a title its words are that.
      [title ? "aria-describedby" : "aria-labelledby"]: wordsId,
      maxWidth: false,
      paperClassName: joinClasses(styles.alert, isWide && styles.wide, isOverWork && styles.overWork),
      closesOnEscape: onEscape !== null,
      closesOnBackdrop: closesOnBackdrop ?? (isOverWork || isTracked),
      hideBackdrop: isOverWork,
      outlivesScreen: isOverWork,
      ...frame,
    },
  );
  if (onEscape) alert.onEscape = () => alert.close(onEscape);
  return alert;
}

let count = 0;

function trackingOf(id: string, text: Words) {
  const label = typeof text === "string" || isLocalizationKey(text) ? localized(text) : undefined;
  return { instrument: "clickAlertButton", eventProperties: { label, id } };
}

interface SpinnerOptions {
  /** How far what takes long is, from 0 to 1. Read within an observer. */
  progress?: () => number;
  /** Ends the work, for those to whom it takes too long. */
  onCancel?: () => void;
  testId?: string;
}

const PATIENCE_MS = 8000;

/** Covers the page until the work has ended, and hands on how it ended. */
export async function withSpinner<Result>(
  message: Words,
  work: Promise<Result>,
  { progress, onCancel, testId }: SpinnerOptions = {},
): Promise<Result> {
  const spinner = openNotice(
    "spinner",
    <>
      <CircularProgress aria-label={message ? undefined : "Loading"} />
      <StringTrans localizationKey={message} />
      {progress && <Progress read={progress} />}
      {onCancel ? <LateCancel onCancel={onCancel} /> : <LeaveWhenStuck leave={() => spinner.dismiss()} />}
    </>,
    testId,
  );
  try {
    return await work;
  } finally {
    spinner.dismiss();
    // What opens next gives the focus back to where it finds it.
    await spinner.closed;
  }
}

/** Only while something is under way: what comes before and after it takes nobody knows how long. */
const Progress = observer(function Progress({ read }: { read: () => number }) {
  const progress = read();
  if (progress <= 0 || progress >= 1) return null;
  return <LinearProgress value={100 * progress} aria-label="Progress" className={styles.progress} />;
});

function LateCancel({ onCancel }: Required<Pick<SpinnerOptions, "onCancel">>) {
  const [isLate, setLate] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setLate(true), PATIENCE_MS);
    return () => clearTimeout(timer);
  }, []);
  return isLate && <ToneButton text={CANCEL} tone="CANCEL" onClick={onCancel} />;
}

/** What was sent goes on, and people are told how it ended wherever they are by then. */
const LeaveWhenStuck = observer(function LeaveWhenStuck({ leave }: { leave: () => void }) {
  if (!stuck.count) return null;
  return (
    <>
      <p>
        <StringTrans localizationKey={{ i18nKey: "common:stuckGoesOn" }} />
      </p>
      <ToneButton text={{ i18nKey: "common:continueButtonTitle" }} tone="NEUTRAL" onClick={leave} />
    </>
  );
});

/** Good news that goes by itself, or as soon as somebody types on. False when the page took it away before. */
export async function flash(
  title: Words,
  milliseconds: number,
  /** In place of the green check: the address of a picture, which stands below the title. */
  picture?: string,
): Promise<boolean> {
  const notice = openNotice(
    "success",
    <>
      {!picture && <GreenCheckCircleFilled size={77} />}
      <DialogTitle>
        <StringTrans localizationKey={title} />
      </DialogTitle>
      {picture && <img src={picture} alt="" />}
    </>,
  );
  const end = () => notice.dismiss();
  const timer = setTimeout(end, milliseconds);
  window.addEventListener("keydown", end, true);
  await notice.closed;
  window.removeEventListener("keydown", end, true);
  clearTimeout(timer);
  return !notice.isTakenAway;
}

function openNotice(name: string, content: ReactNode, testId?: string): OpenDialog {
  const draw = () => (
    <div className={styles.notice} data-testid={testId}>
      {content}
    </div>
  );
  return openDialog(draw, {
    name,
    maxWidth: false,
    closesOnEscape: false,
    "aria-label": name === "spinner" ? "Loading" : undefined,
  });
}
