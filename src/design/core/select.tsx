/*
 * Draws a native `select` inside the `FieldFrame` that text fields have too. The props part ways:
 * label, hint, state and start adornment go to the frame, the rest to the element. The parent
 * holds the value and gets each choice through `onChange`.
 */
import { useId, type ComponentProps, type ReactNode } from "react";
import { DownArrow } from "../icons/down_arrow";
import { joinClasses } from "./join_classes";
import styles from "./select.module.css";
import { FieldFrame, type FieldProps } from "./text_field";
import fieldStyles from "./text_field.module.css";

export interface SelectOption<Value extends string> {
  value: Value;
  label: string;
  disabled?: boolean;
  testId?: string;
}

interface SelectProps<Value extends string>
  extends
    Omit<FieldProps, "endAdornment">,
    Omit<ComponentProps<"select">, "className" | "value" | "onChange" | "children"> {
  value: Value | "";
  /**
   * Gets the value itself, not the event as in `TextField`. The cast holds because only entries of
   * `options` can be picked: the placeholder is disabled.
   */
  onChange: (value: Value) => void;
  /**
   * Each `value` may occur only once, as it is the React key too.
   */
  options: readonly SelectOption<Value>[];
  /** Shown while nothing is chosen. */
  placeholder?: string;
}

/** The browser's own list: phones and tablets show it in their own way, at a size for fingers. */
export function Select<Value extends string>(props: SelectProps<Value>): ReactNode {
  // Made even when the caller brings an `id`, since hooks must run on every render. The id ties
  // the label to the `select`, and with "-hint" behind it the `select` to its hint.
  const ownId = useId();
  const {
    id = ownId,
    label,
    helperText,
    error,
    success,
    fullWidth,
    startAdornment,
    className,
    ...others
  } = props;
  // What is named here must not reach the element through the spread. `disabled` stays in
  // `select`, for the frame reads it there as well.
  const { inputClassName, testId, value, onChange, options, placeholder, ...select } = others;
  const frame = { id, label, helperText, error, success, fullWidth, startAdornment, className };
  return (
    <FieldFrame
      {...frame}
      disabled={select.disabled}
      endAdornment={<DownArrow size={16} className={styles.arrow} />}
    >
      <select
        id={id}
        aria-invalid={error || undefined}
        aria-describedby={helperText ? `${id}-hint` : undefined}
        data-testid={testId}
        {...select}
        value={value}
        onChange={(event) => onChange(event.target.value as Value)}
        className={joinClasses(fieldStyles.input, styles.select, !value && styles.empty, inputClassName)}
      >
        {placeholder !== undefined && (
          <option value="" disabled>
            {placeholder}
          </option>
        )}
        {options.map((option) => (
          <option
            key={option.value}
            value={option.value}
            disabled={option.disabled}
            data-testid={option.testId}
          >
            {option.label}
          </option>
        ))}
      </select>
    </FieldFrame>
  );
}
