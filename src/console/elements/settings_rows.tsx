/*
 * Draws the rows of a settings page, grouped in sections with a heading. No row keeps a value: it
 * comes in as a prop, and a change goes out through a callback, so the parent must pass the new
 * value back for it to show. Rows with a field make an id with useId and tie their label to it,
 * which lets a press on the label reach the field and gives the field its name for screen readers.
 */
import { useId, type ReactNode } from "react";
import { ButtonBase, type ButtonBaseProps } from "../../design/core/button_base";
import { joinClasses } from "../../design/core/join_classes";
import { Select, type SelectOption } from "../../design/core/select";
import { Switch } from "../../design/core/switch";
import { TextField, type TextFieldProps } from "../../design/core/text_field";
import { Right } from "../../design/icons/right";
import { Count } from "./count";
import styles from "./settings_rows.module.css";

/** Rows of settings under a heading. */
export function SettingsSection({
  title,
  id,
  children,
}: {
  title: string;
  id?: string;
  children?: ReactNode;
}) {
  return (
    <section id={id} className={styles.section}>
      <h3>{title}</h3>
      {children}
    </section>
  );
}

interface RowProps {
  label: string;
  children?: ReactNode;
}

/** Only tells something. */
export function ValueRow({ label, children }: RowProps) {
  // With dir="auto" the value takes its direction from its own first letters, so an Arabic name
  // reads from right to left beside a label that doesn't.
  return (
    <div className={styles.row}>
      <span>{label}:</span>
      <span dir="auto" className={styles.value}>
        {children}
      </span>
    </div>
  );
}

interface LinkRowProps
  extends RowProps, Pick<ButtonBaseProps, "testId" | "instrument" | "disabled" | "autoFocus" | "onClick"> {
  /** How much waits there. */
  count?: number;
}

/** Leads to a page of its own. */
export function LinkRow({ label, count, children, ...props }: LinkRowProps) {
  // className comes after the spread props, so the look of a row can't be replaced by accident.
  return (
    <ButtonBase {...props} className={joinClasses(styles.row, styles.link)}>
      <span>{label}</span>
      <span dir="auto" className={styles.value}>
        {children}
      </span>
      <Count displayNumber={count} />
      <Right size={20} className={styles.end} />
    </ButtonBase>
  );
}

interface ActionRowProps {
  /** What is listed, with smaller words below it in `<small>`. */
  children: ReactNode;
  /** Buttons: what one can do with it. */
  actions: ReactNode;
}

/**
 * It draws an li, so whoever uses it has to put it into a ul or ol.
 */
export function ActionRow({ children, actions }: ActionRowProps) {
  return (
    <li className={joinClasses(styles.row, styles.action)}>
      <span className={styles.listed}>{children}</span>
      {actions}
    </li>
  );
}

/**
 * The label is needed as plain text because a colon is put after it, and onChange gets the text
 * instead of the event.
 */
interface TextRowProps extends Omit<TextFieldProps, "label" | "onChange" | "multiline"> {
  label: string;
  onChange: (text: string) => void;
}

/**
 * The id is set after the spread props: one from the caller would otherwise part the field from
 * its label.
 */
export function TextRow({ label, onChange, ...props }: TextRowProps) {
  const id = useId();
  return (
    <div className={styles.row}>
      <label htmlFor={id}>{label}:</label>
      <TextField
        {...props}
        id={id}
        fullWidth
        className={styles.field}
        onChange={({ target }) => onChange(target.value)}
      />
    </div>
  );
}

interface SwitchRowProps {
  label: string;
  /** What it does, in a smaller line below. */
  hint?: string;
  /**
   * Missing counts as off, so Switch gets a boolean in either case.
   */
  checked?: boolean;
  onChange: (isOn: boolean) => void;
}

/**
 * The hint's id is made from the switch's own, and both the paragraph and aria-describedby depend
 * on the hint, so the switch never points to a paragraph that isn't drawn.
 */
export function SwitchRow({ label, hint, checked = false, onChange }: SwitchRowProps) {
  const id = useId();
  return (
    <div className={styles.row}>
      <div>
        <label htmlFor={id}>{label}</label>
        {hint && (
          <p id={`${id}-hint`} className={styles.hint}>
            {hint}
          </p>
        )}
      </div>
      <Switch
        id={id}
        checked={checked}
        aria-describedby={hint && `${id}-hint`}
        onChange={(_, isOn) => onChange(isOn)}
      />
    </div>
  );
}

interface ChoiceRowProps<Value extends string> {
  label: string;
  /**
   * An empty string fits here beside the values of the options, for when none is chosen yet.
   */
  value: Value | "";
  options: readonly SelectOption<Value>[];
  placeholder?: string;
  onChange: (value: Value) => void;
}

/**
 * Value is taken from the caller's options, so onChange gets one of their exact strings and not
 * just any text.
 */
export function ChoiceRow<Value extends string>({ label, ...props }: ChoiceRowProps<Value>) {
  const id = useId();
  return (
    <div className={styles.row}>
      <label htmlFor={id}>{label}</label>
      <Select {...props} id={id} fullWidth className={styles.field} />
    </div>
  );
}
