import type { ReactNode } from "react";
import { ButtonBase } from "../../design/core/button_base";
import { joinClasses } from "../../design/core/palette";
import styles from "./notification_bar.module.css";
import { TextButton } from "./text_button";
import surface from "./whole_surface.module.css";

interface NotificationBarProps {
  color: "danger" | "action" | "primary";
  /** What is to be done about it. Without it the whole bar is the button. */
  buttonText?: string;
  icon?: ReactNode;
  disabled?: boolean;
  onClick: () => void;
  children: ReactNode;
}

/** Asks for something on top of a list, such as posts to approve. A press anywhere on it counts. */
export function NotificationBar({
  color,
  buttonText,
  icon,
  disabled,
  onClick,
  children,
}: NotificationBarProps) {
  const look = joinClasses(styles.bar, styles[color], disabled && styles.disabled);
  if (!buttonText) {
    return (
      <ButtonBase className={look} disabled={disabled} onClick={onClick}>
        {children}
      </ButtonBase>
    );
  }
  return (
    <div className={joinClasses(look, surface.surface)}>
      <div className={styles.words}>{children}</div>
      <TextButton
        size="small"
        color={color}
        startIcon={icon}
        disabled={disabled}
        testId=":review-unapproved-post-button"
        className={surface.button}
        onClick={onClick}
      >
        {buttonText}
      </TextButton>
    </div>
  );
}
