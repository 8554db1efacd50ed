/*
 * Draws one alert as a dialog, with a title, optional content and message, and its buttons. A
 * button runs its own onClick and then reports its id through onDismiss; a close beside the
 * buttons reports none. The dialog doesn't close itself: it is open as long as its parent renders
 * it.
 */
import { useId } from "react";
import { isLocalizationKey, StringTrans, useText } from "../../strings";
import { Button } from "../core/button";
import { Dialog, DialogActions, DialogContent, DialogTitle } from "../core/dialog";
import type { AlertActionButton, AlertOptions } from "./alert";
import styles from "./alert_dialog.module.css";

interface AlertDialogProps extends AlertOptions {
  onDismiss: (buttonId?: string) => void;
}

export function AlertDialog(props: AlertDialogProps) {
  const t = useText();
  // Links the dialog to its message for screen readers. It is passed on just when there is a
  // message, as the element with this id is missing otherwise.
  const messageId = useId();
  const ok: AlertActionButton = {
    id: "ok",
    label: t("common:okButtonTitle"),
    color: "primary",
    testId: ":alert-dialog-action-btn",
    autoFocus: true,
  };
  // The default applies to undefined alone, so an empty list stays empty.
  const { title, content, message, subMessage, actionButtons = [ok], onDismiss } = props;
  return (
    <Dialog
      open
      role="alertdialog"
      aria-describedby={message ? messageId : undefined}
      fullWidth
      maxWidth={props.maxWidth ?? "xs"}
      paperClassName={styles.alert}
      onClose={() => !props.keepOpenOnBackdropClick && onDismiss()}
    >
      <DialogTitle>
        <StringTrans localizationKey={title} />
      </DialogTitle>
      {content}
      {message && (
        <DialogContent id={messageId}>
          <StringTrans localizationKey={message} />
          {subMessage && (
            <div className={styles.subMessage}>
              <StringTrans localizationKey={subMessage} />
            </div>
          )}
        </DialogContent>
      )}
      <DialogActions
        className={actionButtons.length > 1 ? styles.choices : styles.answer}
        style={props.actionButtonsStyles}
      >
        {actionButtons.map(({ id, label, onClick, ...button }) => (
          <Button
            key={id}
            size="large"
            {...button}
            variant={button.color && button.color !== "default" ? "contained" : "outlined"}
            instrument="clickAlertButton"
            eventProperties={{ label: nameOf(label) ?? id, id }}
            onClick={(event) => {
              onClick?.(event);
              // Comes after onClick, so an alert presented there is already set when the old one
              // is dismissed.
              onDismiss(id);
            }}
          >
            <StringTrans localizationKey={label} />
          </Button>
        ))}
      </DialogActions>
    </Dialog>
  );
}

/**
 * Names a button for the analytics: a localized label by its key, a plain string by itself. An
 * element gives undefined, and the button's id is used.
 */
function nameOf(label: AlertActionButton["label"]): string | undefined {
  if (isLocalizationKey(label)) return label.i18nKey;
  return typeof label === "string" ? label : undefined;
}
