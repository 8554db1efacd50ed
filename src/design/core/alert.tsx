/*
 * Draws a message bar whose icon and colours follow from one severity, with an action or a closing
 * cross at its end. It keeps no state: the cross only calls `onClose`, and the bar stays until the
 * caller stops rendering it.
 */
import type { ReactNode } from "react";
import { CheckCircle } from "../icons/check_circle";
import { Close } from "../icons/close";
import { ErrorFilled } from "../icons/error_filled";
import { Info } from "../icons/info";
import { Warning } from "../icons/warning";
import styles from "./alert.module.css";
import { IconButton } from "./icon_button";
import { joinClasses } from "./join_classes";
import { paletteClass } from "./palette";

/**
 * Its keys are also the permitted severities, and each goes to `paletteClass` too, so a new one
 * must be a colour known there.
 */
const ICONS = { info: Info, success: CheckCircle, warning: Warning, error: ErrorFilled };

interface AlertProps {
  severity?: keyof typeof ICONS;
  variant?: "standard" | "filled" | "outlined";
  /** False draws none. */
  icon?: ReactNode;
  /** A button at the end; with `onClose` there is a cross. */
  action?: ReactNode;
  /**
   * With an `action` given as well, no cross is drawn and nothing here calls this.
   */
  onClose?: () => void;
  closeText?: string;
  className?: string;
  testId?: string;
  children: ReactNode;
}

/** A bar in the page that tells something or asks for something. */
export function Alert({
  severity = "success",
  variant = "standard",
  icon,
  action,
  onClose,
  closeText,
  className,
  testId,
  children,
}: AlertProps) {
  const SeverityIcon = ICONS[severity];
  return (
    <div
      role="alert"
      data-testid={testId}
      className={joinClasses(
        styles.alert,
        paletteClass(severity),
        styles[variant],
        severity === "warning" && styles.warning,
        className,
      )}
    >
      {icon ?? <SeverityIcon size={20} />}
      <div className={styles.words}>{children}</div>
      {action}
      {!action && onClose && (
        <IconButton size="small" aria-label={closeText} onClick={onClose}>
          <Close size={18} />
        </IconButton>
      )}
    </div>
  );
}
