import { useId, type ComponentProps, type ReactNode } from "react";
import { Check } from "../icons/check";
import { ErrorFilled } from "../icons/error_filled";
import { GrowingField } from "./growing_field";
import { joinClasses } from "./join_classes";
import styles from "./text_field.module.css";

/** What all fields have around the place where one types or chooses. */
export interface FieldProps {
  label?: ReactNode;
  /** A hint below the field, or what is wrong or right with it. */
  helperText?: ReactNode;
  error?: boolean;
  success?: boolean;
  fullWidth?: boolean;
  startAdornment?: ReactNode;
  endAdornment?: ReactNode;
  /** For the field with its label; style the input through `inputClassName`. */
  className?: string;
  inputClassName?: string;
  testId?: string;
}

interface FrameProps extends FieldProps {
  id: string;
  disabled?: boolean;
  children: ReactNode;
}

/** Label above, hint below. Errors stand under the field that they mean. */
export function FieldFrame({ id, disabled, children, ...props }: FrameProps) {
  const { label, helperText, error, success, fullWidth, startAdornment, endAdornment, className } = props;
  const state = (error && styles.error) || (success && styles.success);
  return (
    <div className={joinClasses(styles.field, fullWidth && styles.fullWidth, state, className)}>
      {label && (
        <label htmlFor={id} className={styles.label}>
          {label}
        </label>
      )}
      <div className={joinClasses(styles.frame, disabled && styles.disabled)}>
        {startAdornment}
        {children}
        {endAdornment}
      </div>
      <div id={`${id}-hint`} className={styles.hint} aria-live="polite">
        {helperText && error && <ErrorFilled size={16} />}
        {helperText && success && <Check size={16} />}
        {helperText}
      </div>
    </div>
  );
}

export interface TextFieldProps extends FieldProps, Omit<ComponentProps<"input">, "className"> {
  multiline?: false;
}

interface TextAreaProps extends FieldProps, Omit<ComponentProps<"textarea">, "className"> {
  /** Grows with its text, from `rows` up to `maxRows`. */
  multiline: true;
  maxRows?: number;
}

/** `onChange` gets the event, as of any input. */
export function TextField(props: TextFieldProps | TextAreaProps) {
  const ownId = useId();
  const { id = ownId, label, helperText, error, success, fullWidth, ...others } = props;
  const { startAdornment, endAdornment, className, inputClassName, testId, ...input } = others;
  const frame = { id, label, helperText, error, success, fullWidth, startAdornment, endAdornment, className };
  const shared = {
    id,
    // As the words run that somebody writes, whatever the page's language is.
    dir: "auto",
    "aria-invalid": error || undefined,
    "aria-describedby": helperText ? `${id}-hint` : undefined,
    "data-testid": testId,
  };
  if (input.multiline) {
    const { multiline: _, rows = 2, maxRows, style, ...textarea } = input;
    // The last line shows whole, with the room above and below the text.
    const height = { minHeight: `${rows * 1.5 + 0.7}em`, maxHeight: maxRows && `calc(${maxRows}lh + 20px)` };
    return (
      <FieldFrame {...frame} disabled={textarea.disabled}>
        <GrowingField
          {...shared}
          {...textarea}
          rows={rows}
          className={joinClasses(styles.input, styles.textarea, inputClassName)}
          style={{ ...height, ...style }}
        />
      </FieldFrame>
    );
  }
  const { multiline: _, ...text } = input;
  return (
    <FieldFrame {...frame} disabled={text.disabled}>
      <input {...shared} {...text} className={joinClasses(styles.input, inputClassName)} />
    </FieldFrame>
  );
}
