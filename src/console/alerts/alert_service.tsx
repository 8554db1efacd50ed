/*
 * Turns the promises of the design's dialogs into callbacks. The OK and Cancel alerts go through
 * `#answer`, which waits until the dialog has closed and then runs the callback filed under the
 * chosen button's name; the multi-option ones look theirs up by the button's id. Methods that open
 * a dialog don't wait for the answer, so whatever depends on it belongs in a callback.
 */
import type { ReactNode } from "react";
import type { Tone, Words } from "../../design/dialogs/alert_box";
import { choose, flash, openAlert, openSpinner, type AlertWords } from "../../design/dialogs/ask";
import { canRecordOrTell } from "../device/can_record";

type Callback = (() => void) | null;

interface AlertButton {
  text: ReactNode;
  status: Tone;
  id: string;
  callback?: () => void;
}

/** The small dialogs for callers that still hand over callbacks. New ones come from `design/dialogs/ask.tsx`. */
class AlertService {
  openAlertModal(
    title?: Words,
    message?: Words,
    cancelButton = false,
    onOk?: Callback,
    onCancel?: Callback,
    ok: Words = "OK",
    cancel: Words = "Cancel",
  ): void {
    if (!title && !message) {
      onOk?.();
      return;
    }
    const okButton = { text: ok, tone: "NEUTRAL", testId: ":alert-confirm-button" } as const;
    const cancelButtonProps = { text: cancel, tone: "CANCEL", testId: ":alert-cancel-button" } as const;
    // Enter should do no harm by accident: with two buttons the focus starts on Cancel, and OK
    // gets it only when it stands alone.
    void this.#answer(
      { title, message },
      cancelButton
        ? { cancel: { ...cancelButtonProps, autoFocus: true }, ok: okButton }
        : { ok: { ...okButton, autoFocus: true } },
      { ok: onOk, cancel: onCancel },
    );
  }

  openColorMessageModal(
    title: Words,
    message: Words,
    ok: Words,
    tone: string,
    onOk?: Callback,
    onCancel?: Callback,
    isStacked = false,
    testId = ":warning-confirmation-btn",
  ): void {
    void this.#answer(
      { title, message, isStacked },
      {
        cancel: { text: "Cancel", tone: "CANCEL", testId: ":alert-cancel-button", autoFocus: true },
        ok: { text: ok, tone: tone as Tone, testId },
      },
      { ok: onOk, cancel: onCancel },
    );
  }

  openMultiOptionModal(title: Words, message: Words, buttons: AlertButton[], isStacked = true): void {
    // The id is both the key of the choice and the way back to its callback, so ids must differ
    // within one dialog: of two alike, the last would give the text and the first the callback. An
    // answer that matches no id runs nothing.
    const choices = Object.fromEntries(buttons.map(({ id, text, status }) => [id, { text, tone: status }]));
    void choose({ title, message, isStacked }, choices).then((name) =>
      buttons.find(({ id }) => id === name)?.callback?.(),
    );
  }

  openMultiOptionAdjacentModal(title: Words, message: Words, buttons: AlertButton[]): void {
    this.openMultiOptionModal(title, message, buttons, false);
  }

  flashSuccess(message: Words, milliseconds: number, onClosed?: Callback): void {
    void flash(message, milliseconds).then(onClosed);
  }

  openSpinnerModal = openSpinner;

  isDeviceCompatibleElseAlert = canRecordOrTell;

  async #answer(
    words: AlertWords,
    choices: Parameters<typeof openAlert>[1],
    callbacks: Record<string, Callback | undefined>,
  ): Promise<void> {
    const alert = openAlert(words, choices);
    await alert.closed;
    // Closing without a choice counts as "cancel", so `onCancel` can run even for an alert that
    // shows only OK.
    const answer = (await alert.result) ?? "cancel";
    // Nobody has decided anything when the page takes its dialogs away.
    if (!alert.isTakenAway) callbacks[answer]?.();
  }
}

export const alertService = new AlertService();
