import type { ReactNode } from "react";
import { Drawer } from "../core/drawer";
import { joinClasses } from "../core/join_classes";
import styles from "./bottom_sheet.module.css";

interface BottomSheetProps {
  /** Asked by a press above the sheet and by Escape: unmount it then. */
  onOutsideClick: () => void;
  width?: number;
  "aria-label"?: string;
  children: ReactNode;
}

/** Rises from below and leaves the page above in view. */
export function BottomSheet({ onOutsideClick, width, children, ...props }: BottomSheetProps) {
  return (
    <Drawer
      {...props}
      open
      anchor="bottom"
      hideBackdrop
      onClose={onOutsideClick}
      paperClassName={joinClasses(styles.sheet, width !== undefined && styles.narrow)}
    >
      <div style={{ width }}>{children}</div>
    </Drawer>
  );
}
