import { Children, type CSSProperties, type ReactNode } from "react";
import { Dialog, DialogContent, DialogTitle } from "../core/dialog";
import { joinClasses } from "../core/palette";
import { StringTrans, type LocalizationKey } from "../../strings";
import styles from "./confirmation_modal.module.css";

export interface ConfirmationModalProps {
  isOpen: boolean;
  title: LocalizationKey | ReactNode;
  children?: ReactNode;
  /** The first stands at the end of a row, or on top of a column. */
  actions: ReactNode;
  /** Asked by Escape and by a press beside the dialog. Without it only its buttons close it. */
  onClose?: () => void;
  hideBackdrop?: boolean;
  buttonAlignment?: "vertical" | "horizontal";
  /** For the box that one sees. */
  style?: CSSProperties;
}

export function ConfirmationModal({
  isOpen,
  title,
  children,
  actions,
  onClose,
  hideBackdrop,
  buttonAlignment = "vertical",
  style,
}: ConfirmationModalProps) {
  const buttons = Children.toArray(actions);
  return (
    <Dialog
      open={isOpen}
      onClose={onClose}
      hideBackdrop={hideBackdrop}
      maxWidth={false}
      aria-labelledby="confirm-dialog-title"
      aria-describedby="confirm-dialog-description"
    >
      <div className={styles.box} style={style}>
        <DialogTitle className={styles.title}>
          <StringTrans localizationKey={title} />
        </DialogTitle>
        <DialogContent id="confirm-dialog-description" className={styles.body}>
          {children}
        </DialogContent>
        <div className={joinClasses(styles.actions, styles[buttonAlignment])}>
          {/* Turned round here and not by its look, so that the Tab key follows the eye. */}
          {buttonAlignment === "horizontal" ? buttons.reverse() : buttons}
        </div>
      </div>
    </Dialog>
  );
}

/** For dialogs that a screen composes itself, to look like this one; `subtext` is a smaller line under the message. */
export function useConfirmationModalStyles(): typeof styles {
  return styles;
}
