import type { ReactNode } from "react";
import { Close } from "../icons/close";
import { ButtonBase, type ButtonBaseProps } from "./button_base";
import styles from "./chip.module.css";
import { joinClasses } from "./join_classes";

export interface ChipProps extends Omit<ButtonBaseProps, "children"> {
  label: ReactNode;
  icon?: ReactNode;
  /** Adds a cross that takes the chip away. Name it with `deleteLabel`. */
  onDelete?: () => void;
  deleteLabel?: string;
  /** What it tells: a draft, something that waits, something done. */
  tone?: "plain" | "draft" | "waiting" | "done" | "info";
  size?: "small" | "medium";
}

/** A word or two about something, or one of several things that were chosen. */
export function Chip({
  label,
  icon,
  onDelete,
  deleteLabel,
  tone = "plain",
  size = "medium",
  className,
  ...props
}: ChipProps) {
  const classes = joinClasses(styles.chip, styles[tone], styles[size], className);
  const content = (
    <>
      {icon}
      <span className={styles.label}>{label}</span>
    </>
  );
  if (props.onClick && !onDelete) {
    return (
      <ButtonBase {...props} className={classes}>
        {content}
      </ButtonBase>
    );
  }
  return (
    <span className={classes} style={props.style} data-testid={props.testId}>
      {content}
      {onDelete && (
        <ButtonBase
          aria-label={deleteLabel}
          onClick={onDelete}
          disabled={props.disabled}
          className={styles.delete}
        >
          <Close size={16} />
        </ButtonBase>
      )}
    </span>
  );
}
