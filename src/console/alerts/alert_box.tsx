import type { ReactNode } from "react";
import { Button, type ButtonProps } from "../../design/core/button";
import { DialogActions, DialogContent, DialogTitle } from "../../design/core/dialog";
import { openDialog, type DialogOptions, type OpenDialog } from "../dialogs/dialog_list";
import styles from "./alerts.module.css";

/** A button that ends a dialog. */
export interface AlertButton {
  text: ReactNode;
  /** Its colour: grey, blue, green or red. */
  status: "CANCEL" | "NEUTRAL" | "SUCCESS" | "DANGER";
  /** Tells the buttons of one dialog apart. */
  id: string;
  callback?: () => void;
}

const COLORS: Partial<Record<string, ButtonProps["color"]>> = {
  NEUTRAL: "primary",
  SUCCESS: "secondary",
  DANGER: "error",
  danger: "error",
  action: "secondary",
};

interface BoxButton extends Omit<ButtonProps, "variant" | "color" | "onClick"> {
  /** Of an `AlertButton`, or "primary", "danger" or "action". */
  status: string;
  onClick?: () => void;
}

interface AlertBoxProps {
  title?: ReactNode;
  children?: ReactNode;
  /** Gives the words an id, for screen readers. */
  wordsId?: string;
  buttons: BoxButton[];
  areButtonsStacked?: boolean;
}

/** The words of an alert, and below them its buttons in their order. */
export function AlertBox({ title, children, wordsId, buttons, areButtonsStacked }: AlertBoxProps) {
  const arrangement = areButtonsStacked ? styles.stack : buttons.length > 1 ? styles.sides : styles.one;
  return (
    <>
      {title && <DialogTitle className={styles.title}>{title}</DialogTitle>}
      <DialogContent id={wordsId} className={styles.words}>
        {children}
      </DialogContent>
      <DialogActions className={arrangement}>
        {buttons.map(({ status, ...button }) => (
          <Button
            key={button.testId ?? button.id}
            {...button}
            variant={status === "CANCEL" ? "outlined" : "contained"}
            color={status === "CANCEL" ? "default" : (COLORS[status] ?? "primary")}
          />
        ))}
      </DialogActions>
    </>
  );
}

let count = 0;

/** Opens an alert, which screen readers read out whole. */
export function openAlertBox(
  draw: (dialog: OpenDialog) => AlertBoxProps,
  frame: Partial<DialogOptions> = {},
): OpenDialog {
  const wordsId = `alert-${++count}`;
  return openDialog((dialog) => <AlertBox wordsId={wordsId} {...draw(dialog)} />, {
    name: "alert",
    role: "alertdialog",
    maxWidth: false,
    paperClassName: styles.alert,
    "aria-describedby": wordsId,
    ...frame,
  });
}
