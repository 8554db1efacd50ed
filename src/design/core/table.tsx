import type { ComponentProps } from "react";
import { joinClasses } from "./palette";
import styles from "./table.module.css";

/** Scrolls sideways where it is too wide. */
export function Table({ className, ...props }: ComponentProps<"table">) {
  return (
    <div className={styles.scroll}>
      <table {...props} className={joinClasses(styles.table, className)} />
    </div>
  );
}

export function TableHead(props: ComponentProps<"thead">) {
  return <thead {...props} />;
}

export function TableBody(props: ComponentProps<"tbody">) {
  return <tbody {...props} />;
}

export function TableRow({ className, selected, ...props }: ComponentProps<"tr"> & { selected?: boolean }) {
  return (
    <tr {...props} aria-selected={selected} className={joinClasses(selected && styles.selected, className)} />
  );
}

export interface TableCellProps extends Omit<ComponentProps<"td">, "align"> {
  /** Names its column or row. */
  component?: "td" | "th";
  align?: "left" | "center" | "right";
}

export function TableCell({ component: Cell = "td", align = "left", className, ...props }: TableCellProps) {
  return <Cell {...props} className={joinClasses(styles.cell, styles[align], className)} />;
}
