import { Modal, type ModalProps } from "../overlays/modal";
import styles from "./drawer.module.css";
import { joinClasses } from "./join_classes";

interface DrawerProps extends ModalProps {
  open: boolean;
  /** The edge that it comes from; left and right change places in languages read from right to left. */
  anchor?: "left" | "right" | "top" | "bottom";
  paperClassName?: string;
}

/** Slides in from an edge, above the page. */
export function Drawer({ open, anchor = "left", paperClassName, children, ...props }: DrawerProps) {
  if (!open) return null;
  return (
    <Modal {...props}>
      <div className={joinClasses(styles.paper, styles[anchor], paperClassName)}>{children}</div>
    </Modal>
  );
}
