import { use, useEffect, useRef } from "react";
import { joinClasses } from "../../design/core/join_classes";
import { DialogAround } from "../../design/dialogs/dialog_around";
import { attachPullDown } from "../../design/gestures/attach_pull_down";
import { Close } from "../../design/icons/close";
import { SquareButton, type SquareButtonProps } from "./square_buttons";
import styles from "./square_buttons.module.css";

/** How far a dialog is pulled down to close it, in pixels. */
const CLOSING_PULL = 150;
const RETURN_SECONDS = 0.3;

interface ExitButtonProps extends Omit<SquareButtonProps, "disabled" | "ref"> {
  /** For dialogs in which one drags things. */
  disableCloseModalGesture?: boolean;
}

/** Leaves the dialog, after a question where that holds work. On touch screens one may pull the dialog down instead. */
export function ExitButton({ disableCloseModalGesture = false, className, ...props }: ExitButtonProps) {
  const button = useRef<HTMLButtonElement>(null);
  const dialog = use(DialogAround);
  useEffect(() => {
    const paper = button.current!.closest("dialog")?.firstElementChild;
    if (disableCloseModalGesture || !(paper instanceof HTMLElement)) return undefined;
    const press = () => button.current?.click();
    return attachPullDown(paper, press, {
      resetTimeInSec: RETURN_SECONDS,
      threshold: CLOSING_PULL,
      capture: true,
    });
  }, [disableCloseModalGesture]);
  return (
    <SquareButton
      aria-label="Exit"
      data-qa="kv-exit-button"
      onClick={() => void dialog?.leave()}
      {...props}
      ref={button}
      icon={Close}
      className={joinClasses(styles.exit, className)}
    />
  );
}
