import { useContext, useLayoutEffect, type ReactNode } from "react";
import { DialogTitle } from "../../design/core/dialog";
import { joinClasses } from "../../design/core/join_classes";
import { OverlayContainer } from "../../design/overlays/modal";
import styles from "./modal_header.module.css";

interface PageHeaderProps {
  title?: ReactNode;
  /** Stands before the title: an exit or back button, as a rule. */
  children?: ReactNode;
}

interface ModalHeaderProps extends PageHeaderProps {
  title: ReactNode;
  /** Stands after it: the button that goes on or saves. */
  endButton?: ReactNode;
}

export function ModalHeader({ title, children, endButton }: ModalHeaderProps) {
  const dialog = useContext(OverlayContainer);
  // The button that led to another page went with its own: now the dialog's new name is read out, and Tab begins here.
  useLayoutEffect(() => {
    if (document.activeElement === document.body) dialog?.focus();
  }, [dialog, title]);
  return (
    <header className={styles.header}>
      <div className={styles.start}>{children}</div>
      <DialogTitle className={styles.title}>{title}</DialogTitle>
      <div className={styles.end}>{endButton}</div>
    </header>
  );
}

/** The same for screens that take the whole page as a dialog would. */
export function PageHeader({ title, children }: PageHeaderProps) {
  return (
    <header className={styles.header}>
      <div className={styles.start}>{children}</div>
      {title && <h1 className={joinClasses(styles.title, styles.pageTitle)}>{title}</h1>}
      <div className={styles.end} />
    </header>
  );
}
