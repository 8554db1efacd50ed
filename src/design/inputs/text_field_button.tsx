/*
 * Pairs a disabled text field, which supplies the looks, with a button that takes the focus and
 * the presses.
 */
import { ButtonBase } from "../core/button_base";
import { joinClasses } from "../core/join_classes";
import { TextField, type TextFieldProps } from "../core/text_field";
import styles from "./text_field_button.module.css";

interface TextFieldButtonProps extends Omit<TextFieldProps, "label" | "onClick"> {
  /**
   * A plain string, because it also becomes the button's accessible name.
   */
  label: string;
  onClick: () => void;
  instrument?: string;
  /** Further attributes of the input. */
  inputProps?: Partial<TextFieldProps>;
}

/** Looks like a field, and opens something that fills it. */
export function TextFieldButton({
  label,
  onClick,
  instrument,
  inputProps,
  testId,
  className,
  ...field
}: TextFieldButtonProps) {
  // `inputProps` win over the other field props, but not over `label` and `disabled`, which come
  // after them. The value is repeated as the button's description, since focus lands on the button
  // and not on the input.
  return (
    <div className={joinClasses(styles.field, field.fullWidth && styles.fullWidth, className)}>
      <TextField
        {...field}
        {...inputProps}
        label={label}
        disabled
        inputClassName={joinClasses(styles.input, inputProps?.inputClassName)}
      />
      <ButtonBase
        aria-label={label}
        aria-description={field.value === undefined ? undefined : String(field.value)}
        testId={testId}
        instrument={instrument}
        onClick={onClick}
        className={styles.surface}
      />
    </div>
  );
}
