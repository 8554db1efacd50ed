import type { ReactNode } from "react";
import { DialogTitle } from "../../design/core/dialog";
import styles from "./modal_header.module.css";

interface ModalHeaderProps {
  title: ReactNode;
  /** Stands before the title: an exit or back button, as a rule. */
  children?: ReactNode;
  /** Stands after it: the button that goes on or saves. */
  endButton?: ReactNode;
}

export function ModalHeader({ title, children, endButton }: ModalHeaderProps) {
  return (
    <header className={styles.header}>
      <div className={styles.start}>{children}</div>
      <DialogTitle className={styles.title}>{title}</DialogTitle>
      <div className={styles.end}>{endButton}</div>
    </header>
  );
}
