import { useState, type ComponentProps } from "react";
import { joinClasses } from "./join_classes";
import styles from "./table.module.css";

interface TableProps extends ComponentProps<"table"> {
  /** They stay below the bar of the page while one scrolls. */
  keepsHeadings?: boolean;
}

/** Scrolls sideways where it is too wide. */
export function Table({ className, keepsHeadings, ...props }: TableProps) {
  const [fits, setFits] = useState(false);
  const [watchWidth] = useState(() => widthWatcher(setFits));
  return (
    <div className={joinClasses(styles.scroll, keepsHeadings && (fits ? styles.fits : styles.tooWide))}>
      <table
        {...props}
        {...(keepsHeadings && { ref: watchWidth })}
        className={joinClasses(styles.table, className)}
      />
    </div>
  );
}

/** A box that scrolls sideways keeps the headings to itself. There they move by as much as the page is scrolled. */
function widthWatcher(setFits: (fits: boolean) => void) {
  return (table: HTMLTableElement) => {
    const box = table.parentElement!;
    const observer = new ResizeObserver(() => {
      setFits(table.offsetWidth <= box.clientWidth);
      box.style.setProperty("--tableHeight", `${box.clientHeight}px`);
    });
    observer.observe(table);
    observer.observe(box);
    return () => observer.disconnect();
  };
}

export interface TableCellProps extends Omit<ComponentProps<"td">, "align"> {
  /** Names its column or row. */
  component?: "td" | "th";
  align?: "left" | "center" | "right";
}

export function TableCell({ component: Cell = "td", align = "left", className, ...props }: TableCellProps) {
  return <Cell {...props} className={joinClasses(styles.cell, styles[align], className)} />;
}
