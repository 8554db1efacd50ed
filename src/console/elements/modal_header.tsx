import type { ReactNode } from "react";
import { DialogTitle } from "../../design/core/dialog";
import { joinClasses } from "../../design/core/join_classes";
import { ExitButton } from "./exit_button";
import { useNewPageFocus } from "./new_page_focus";
import styles from "./modal_header.module.css";

interface PageHeaderProps {
  title?: ReactNode;
  /** Stands before the title, as a rule a button that leads out or back. In a dialog it is an exit button by itself. */
  children?: ReactNode;
}

interface ModalHeaderProps extends PageHeaderProps {
  title: ReactNode;
  /** Stands after it: the button that goes on or saves. */
  endButton?: ReactNode;
}

export function ModalHeader({ title, children = <ExitButton />, endButton }: ModalHeaderProps) {
  const heading = useNewPageFocus(title);
  return (
    <header className={styles.header}>
      <div className={styles.start}>{children}</div>
      <DialogTitle {...heading} dir="auto" className={styles.title}>
        {title}
      </DialogTitle>
      <div className={styles.end}>{endButton}</div>
    </header>
  );
}

/** The same for screens that take the whole page as a dialog would. */
export function PageHeader({ title, children }: PageHeaderProps) {
  const heading = useNewPageFocus(title);
  return (
    <header className={styles.header}>
      <div className={styles.start}>{children}</div>
      {title && (
        <h1 {...heading} dir="auto" className={joinClasses(styles.title, styles.pageTitle)}>
          {title}
        </h1>
      )}
      <div className={styles.end} />
    </header>
  );
}
