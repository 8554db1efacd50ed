/*
 * Shows a large green check above a message in a Dialog. Whoever mounts it owns `open`: `onClose`
 * is only passed on, so closing needs the caller to change that prop.
 */
import type { ReactNode } from "react";
import { Dialog, DialogTitle } from "../core/dialog";
import { GreenCheckCircleFilled } from "../icons/green_check_circle_filled";
import styles from "./fixed_dialogs.module.css";

export interface SuccessModalProps {
  open: boolean;
  onClose?: () => void;
  message: ReactNode;
}

export function SuccessModal({ open, onClose, message }: SuccessModalProps) {
  return (
    <Dialog open={open} onClose={onClose} maxWidth={false} paperClassName={styles.success}>
      <GreenCheckCircleFilled size={77} />
      <DialogTitle className={styles.successMessage}>{message}</DialogTitle>
    </Dialog>
  );
}
