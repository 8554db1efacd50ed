/*
 * Draws square buttons that hold one icon and no words. The named buttons fix an icon, a label for
 * screen readers and a test id, and hand the rest to `SquareButton`, which turns the size name
 * into pixels and passes the remaining props to `ButtonBase`. They spread the caller's props after
 * the label and the test id, so a caller may replace these, but before the icon, which stays.
 */
import { ButtonBase, type ButtonBaseProps } from "../../design/core/button_base";
import { joinClasses } from "../../design/core/join_classes";
import { BackArrow } from "../../design/icons/back_arrow";
import { Check } from "../../design/icons/check";
import { Close } from "../../design/icons/close";
import type { Icon } from "../../design/icons/create_icon";
import { Right } from "../../design/icons/right";
import styles from "./square_buttons.module.css";

/** Width and height in pixels. */
const SIDES = { small: 30, medium: 40, large: 60, "x-large": 80 };
const CHECK_SIDES = { ...SIDES, large: 70 };
/**
 * At 20 pixels the icon would come to 12, so the lower bound of 16 in `SquareButton` applies; a
 * side of 30 gives 18 and doesn't need it.
 */
const DISMISS_SIDES = { ...SIDES, small: 20 };

export interface SquareButtonProps extends Omit<ButtonBaseProps, "children" | "size"> {
  size?: keyof typeof SIDES;
}

interface FrameProps extends SquareButtonProps {
  icon: Icon;
  sides?: typeof SIDES;
}

/** What all icon buttons in the headers of screens and dialogs share. */
export function SquareButton({
  icon: ButtonIcon,
  sides = SIDES,
  size = "medium",
  className,
  style,
  ...props
}: FrameProps) {
  // A caller's `style` is spread after width and height and so may override them, while the icon
  // still follows `side`: 40 gives an icon of 24.
  const side = sides[size];
  return (
    <ButtonBase
      {...props}
      className={joinClasses(styles.button, className)}
      style={{ width: side, height: side, ...style }}
    >
      <ButtonIcon size={Math.max(side * 0.6, 16)} />
    </ButtonBase>
  );
}

/**
 * Without `disabled`, as the flag below only adds a class and leaves the press handler in place.
 */
interface FadingProps extends Omit<SquareButtonProps, "disabled"> {
  /** Faded, though a press still counts. */
  looksDisabledButPressable?: boolean;
}

export function BackButton({ looksDisabledButPressable, className, ...props }: FadingProps) {
  return (
    <SquareButton
      aria-label="Back"
      data-qa="kv-back-button"
      {...props}
      icon={BackArrow}
      className={joinClasses(looksDisabledButPressable && styles.faded, className)}
    />
  );
}

/** Saves what one has chosen. */
export function CheckButton({ className, ...props }: SquareButtonProps) {
  return (
    <SquareButton
      aria-label="Save"
      data-qa="kv-check-button"
      {...props}
      icon={Check}
      sides={CHECK_SIDES}
      className={joinClasses(styles.check, className)}
    />
  );
}

export function NextButton(props: SquareButtonProps) {
  return <SquareButton aria-label="Next" data-qa="kv-next-button" {...props} icon={Right} />;
}

/** Puts something away that came by itself, such as a hint. */
export function DismissButton({
  looksDisabledButPressable,
  color,
  className,
  ...props
}: FadingProps & { color?: "white" }) {
  return (
    <SquareButton
      aria-label="Dismiss"
      data-qa="kv-dismiss-button"
      {...props}
      icon={Close}
      sides={DISMISS_SIDES}
      className={joinClasses(
        color === "white" && styles.white,
        looksDisabledButPressable && styles.faded,
        className,
      )}
    />
  );
}
