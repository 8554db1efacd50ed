/*
 * Shows a ConfirmationModal on demand and hands back a promise for its outcome. Each method of
 * `Dialogs` ends in `tell`, with one button and no value, or in `ask`, with two buttons and a
 * boolean. Both give `appendToDOMWithPromise` a function that draws the modal, and the callback it
 * receives is what the buttons and `onClose` call to settle the promise. Nothing is kept here
 * between calls.
 */
import type { CSSProperties, ReactNode } from "react";
import { StringTrans, t, type LocalizationKey } from "../../strings";
import { Button, type ButtonProps } from "../core/button";
import { appendToDOMWithPromise } from "../overlays/dom_overlay";
import { ConfirmationModal } from "./confirmation_modal";
import styles from "./confirmation_modal.module.css";

type Words = LocalizationKey | ReactNode;

export interface AlertDialogOptions {
  /**
   * An empty label counts as left out: the button then gets the translated default.
   */
  okLabel?: string;
  okTestID?: string;
  /** Dims the page behind. A press beside the dialog closes it in any case. */
  useBackdrop?: boolean;
}

export interface ConfirmDialogOptions {
  confirmLabel?: string;
  cancelLabel?: string;
  confirmTestID?: string;
  cancelTestID?: string;
  /** For the dialog's box. */
  additionalStyles?: CSSProperties;
  /**
   * Left out means no dimming, since `hideBackdrop` gets its negation.
   */
  useBackdrop?: boolean;
}

/** Dialogs that any code can open and wait for. They outlive the screen that opened them. */
export const Dialogs = {
  /** Resolves when it is closed. */
  ok(title: Words, message?: Words, options?: AlertDialogOptions): Promise<void> {
    return tell(title, <StringTrans localizationKey={message} />, options);
  },

  /** The code is for those who help: "errorCode: …" in small letters. */
  error(
    title: Words,
    message?: Words,
    options?: AlertDialogOptions,
    errorCode?: string | number,
  ): Promise<void> {
    // The code is compared with null instead of tested for truth, so that 0 still shows, as
    // "errorCode: 0".
    const body = (
      <>
        <StringTrans localizationKey={message} />
        {errorCode != null && errorCode !== "" && (
          <div className={styles.errorCode}>{`errorCode: ${errorCode}`}</div>
        )}
      </>
    );
    return tell(title, body, options);
  },

  /** True only when it is confirmed. */
  confirm(title: Words, message?: Words, options?: ConfirmDialogOptions): Promise<boolean> {
    return ask(title, message, "primary", options);
  },

  /** Like `confirm`, for what can't be undone. */
  danger(title: Words, message?: Words, options?: ConfirmDialogOptions): Promise<boolean> {
    return ask(title, message, "error", options);
  },
};

function tell(title: Words, body: ReactNode, options: AlertDialogOptions = {}): Promise<void> {
  const { okLabel, okTestID = ":ok-alert-ok-button", useBackdrop } = options;
  // `close` is wrapped in arrows so that a click event isn't passed on as its argument.
  return appendToDOMWithPromise((close) => (
    <ConfirmationModal
      isOpen
      title={title}
      onClose={() => close()}
      hideBackdrop={!useBackdrop}
      actions={
        <Button variant="contained" color="primary" testId={okTestID} onClick={() => close()} autoFocus>
          {okLabel || t("common:okButtonTitle")}
        </Button>
      }
    >
      {body}
    </ConfirmationModal>
  ));
}

/**
 * `color` paints the confirm button alone. The focus starts on cancel, so pressing Enter straight
 * away answers false, in `confirm` and `danger` alike.
 */
function ask(
  title: Words,
  message: Words,
  color: ButtonProps["color"],
  options: ConfirmDialogOptions = {},
): Promise<boolean> {
  const {
    confirmLabel,
    cancelLabel,
    confirmTestID = ":confirm-alert-confirm-button",
    cancelTestID = ":confirm-alert-cancel-button",
    additionalStyles,
    useBackdrop,
  } = options;
  // Closing the modal without a button answers false like cancel, so callers need no third case.
  // The buttons come as an array, which is why they carry keys.
  return appendToDOMWithPromise<boolean>((answer) => (
    <ConfirmationModal
      isOpen
      title={title}
      onClose={() => answer(false)}
      hideBackdrop={!useBackdrop}
      buttonAlignment="horizontal"
      style={additionalStyles}
      actions={[
        <Button
          key="confirm"
          variant="contained"
          color={color}
          testId={confirmTestID}
          onClick={() => answer(true)}
        >
          {confirmLabel || t("common:okButtonTitle")}
        </Button>,
        <Button key="cancel" variant="outlined" testId={cancelTestID} onClick={() => answer(false)} autoFocus>
          {cancelLabel || t("common:cancelButtonTitle")}
        </Button>,
      ]}
    >
      <StringTrans localizationKey={message} />
    </ConfirmationModal>
  ));
}
