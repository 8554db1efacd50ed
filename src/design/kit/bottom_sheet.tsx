import type { ReactNode } from "react";
import { Modal } from "../overlays/modal";
import styles from "./bottom_sheet.module.css";

export interface BottomSheetProps {
  /** Asked by a press above the sheet and by Escape: unmount it then. */
  onOutsideClick: () => void;
  width?: number;
  "aria-label"?: string;
  children: ReactNode;
}

/** Rises from below and leaves the page above in view. */
export function BottomSheet({ onOutsideClick, width, children, ...props }: BottomSheetProps) {
  return (
    <Modal {...props} hideBackdrop onClose={onOutsideClick} className={styles.window}>
      <div className={styles.sheet} style={{ width: width ?? "100%" }}>
        {children}
      </div>
    </Modal>
  );
}
