/*
 * Draws a bordered icon button with a cross and a translated name for screen readers.
 */
import { useText } from "../../strings";
import { Close } from "../icons/close";
import { IconButton, type IconButtonProps } from "./icon_button";

interface CloseButtonProps extends Omit<IconButtonProps, "testId"> {
  buttonSize?: string;
  iconSize?: string;
}

export function CloseButton({ buttonSize = "40px", iconSize, ...props }: CloseButtonProps) {
  const t = useText();
  // The props are spread after the name and style, so a caller's `style` replaces all of this one,
  // `buttonSize` included; `testId` stays fixed.
  return (
    <IconButton
      aria-label={t("common:closeModal")}
      style={{
        width: buttonSize,
        height: buttonSize,
        borderWidth: 1,
        borderStyle: "solid",
        color: "var(--textPrimary)",
      }}
      {...props}
      testId="close-button-icon"
    >
      <Close size={iconSize} />
    </IconButton>
  );
}
