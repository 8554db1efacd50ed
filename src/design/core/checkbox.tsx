import type { ChangeEvent, ComponentProps, ReactNode } from "react";
import { isSecondPress } from "../gestures/second_press";
import styles from "./checkbox.module.css";
import { joinClasses } from "./join_classes";
import { paletteClass, type PaletteColor } from "./palette";

export interface ChoiceProps extends Omit<ComponentProps<"input">, "color" | "onChange" | "type"> {
  onChange?: (event: ChangeEvent<HTMLInputElement>, checked: boolean) => void;
  color?: PaletteColor;
  /** Words beside it, which one may press as well. Without them it needs an `aria-label`. */
  label?: ReactNode;
  testId?: string;
}

interface ChoiceInputProps extends ChoiceProps {
  type: "checkbox" | "radio";
  look: string;
}

/** What check boxes, radio buttons and switches share. */
export function ChoiceInput({
  look,
  color = "primary",
  label,
  testId,
  onChange,
  className,
  ...props
}: ChoiceInputProps) {
  const input = (
    <input
      {...props}
      data-testid={testId}
      // Whoever taps twice, as children do who mean once, has it chosen all the same.
      onChange={(event) => isSecondPress() || onChange?.(event, event.target.checked)}
      className={joinClasses(styles.input, look, paletteClass(color), !label && className)}
    />
  );
  if (!label) return input;
  return (
    <label className={joinClasses(styles.label, className)}>
      {input}
      {label}
    </label>
  );
}

/** `indeterminate`: some of what it stands for is chosen. */
export function Checkbox({ indeterminate = false, ...props }: ChoiceProps & { indeterminate?: boolean }) {
  // HTML has no attribute for it, and a press takes it away.
  const show = (input: HTMLInputElement | null) => {
    if (input) input.indeterminate = indeterminate;
  };
  return <ChoiceInput ref={show} {...props} type="checkbox" look={styles.checkbox} />;
}
