import type { ReactNode } from "react";
import { useWorkInDialog } from "../dialogs/dialog_around";
import styles from "./button.module.css";
import { ButtonBase, type ButtonBaseProps } from "./button_base";
import { CircularProgress } from "./circular_progress";
import { joinClasses } from "./join_classes";
import { paletteClass, type PaletteColor } from "./palette";

export interface ButtonProps extends ButtonBaseProps {
  /** One contained button in a group, the others outlined. */
  variant?: "contained" | "outlined" | "text";
  /** A contained one is "primary" unless it says otherwise. */
  color?: PaletteColor | "default" | "inherit";
  size?: "small" | "medium" | "large";
  fullWidth?: boolean;
  startIcon?: ReactNode;
  endIcon?: ReactNode;
  /** What it has begun goes on: it says so, and takes no press. */
  isBusy?: boolean;
}

export function Button({
  variant = "text",
  color = variant === "contained" ? "primary" : "default",
  size = "medium",
  fullWidth,
  startIcon,
  endIcon,
  isBusy = false,
  disabled,
  className,
  children,
  ...props
}: ButtonProps) {
  useWorkInDialog(isBusy);
  const colorClass = color === "default" || color === "inherit" ? styles[color] : paletteClass(color);
  return (
    <ButtonBase
      {...props}
      disabled={disabled || isBusy}
      aria-busy={isBusy || undefined}
      className={joinClasses(
        styles.button,
        styles[variant],
        styles[size],
        colorClass,
        fullWidth && styles.fullWidth,
        className,
      )}
    >
      {isBusy ? <CircularProgress size={18} color="inherit" aria-hidden /> : startIcon}
      {children}
      {endIcon}
    </ButtonBase>
  );
}
