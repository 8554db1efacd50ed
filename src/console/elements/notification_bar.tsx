import type { ReactNode } from "react";
import { Alert } from "../../design/core/alert";
import { ButtonBase } from "../../design/core/button_base";
import { TextButton } from "./text_button";
import surface from "./whole_surface.module.css";

const SEVERITIES = { danger: "error", action: "success", primary: "info" } as const;

interface NotificationBarProps {
  color: keyof typeof SEVERITIES;
  /** What is to be done about it. Without it the words are the button. */
  buttonText?: string;
  icon?: ReactNode;
  disabled?: boolean;
  testId?: string;
  onClick: () => void;
  children: ReactNode;
}

/** Asks for something on top of a list, such as posts to approve. A press anywhere on it counts. */
export function NotificationBar({ color, buttonText, icon, children, ...press }: NotificationBarProps) {
  const action = buttonText && (
    <TextButton
      testId=":review-unapproved-post-button"
      {...press}
      size="small"
      color={color}
      startIcon={icon}
      className={surface.button}
    >
      {buttonText}
    </TextButton>
  );
  return (
    <Alert severity={SEVERITIES[color]} icon={false} action={action} className={surface.surface}>
      {action ? (
        children
      ) : (
        <ButtonBase {...press} className={surface.button}>
          {children}
        </ButtonBase>
      )}
    </Alert>
  );
}
