/*
 * Two plain surfaces that get their looks from classes alone, and pass on or add nothing that
 * behaves.
 */
import type { ComponentProps } from "react";
import { joinClasses } from "./join_classes";
import styles from "./paper.module.css";

export interface PaperProps extends ComponentProps<"div"> {
  /** With a line around it instead of a shadow. */
  variant?: "elevation" | "outlined";
}

export function Paper({ variant = "elevation", className, ...props }: PaperProps) {
  return <div {...props} className={joinClasses(styles.paper, styles[variant], className)} />;
}

/** A line between neighbours. */
export function Divider({ vertical, className }: { vertical?: boolean; className?: string }) {
  // An `hr` counts as horizontal unless told otherwise, so only the vertical one needs the
  // attribute.
  return (
    <hr
      aria-orientation={vertical ? "vertical" : undefined}
      className={joinClasses(vertical ? styles.vertical : styles.divider, className)}
    />
  );
}
