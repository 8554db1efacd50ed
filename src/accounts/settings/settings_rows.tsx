/*
 * Draws the labelled rows that settings pages are made of: plain values, links, text fields,
 * switches and selects. The rows keep no values themselves: the current one comes in by props, and
 * a change goes out through `onChange` as a bare value instead of an event. Rows with a field tie
 * their label to it with an id from `useId`, so several rows on a page don't clash.
 */
import { useId, type ReactNode } from "react";
import { ButtonBase, type ButtonBaseProps } from "../../design/core/button_base";
import { joinClasses } from "../../design/core/palette";
import { Select, type SelectOption } from "../../design/core/select";
import { Switch } from "../../design/core/switch";
import { TextField, type TextFieldProps } from "../../design/core/text_field";
import { Right } from "../../design/icons/right";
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
  return (
    <div className={styles.row}>
      <span>{label}:</span>
      <span className={styles.value}>{children}</span>
    </div>
  );
}

interface LinkRowProps extends RowProps, Pick<ButtonBaseProps, "testId" | "instrument" | "onClick"> {}

/** Leads to a step of its own. */
export function LinkRow({ label, children, ...props }: LinkRowProps) {
  // The row's own class stands after the spread props and so can't be replaced by them. The colon
  // appears only when a value follows: "Language: English", but plain "Language" without one.
  return (
    <ButtonBase {...props} className={joinClasses(styles.row, styles.link)}>
      <span>{children ? `${label}:` : label}</span>
      <span className={styles.value}>{children}</span>
      <Right size={20} className={styles.end} />
    </ButtonBase>
  );
}

/**
 * The label must be plain text here, `onChange` receives the text itself, and a field of several
 * lines is ruled out.
 */
interface TextRowProps extends Omit<TextFieldProps, "label" | "onChange" | "multiline"> {
  label: string;
  onChange: (text: string) => void;
}

/**
 * The id and the handler come after the spread props, since an id from the caller would cut the
 * label off from its field.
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
  checked?: boolean;
  onChange: (isOn: boolean) => void;
}

/**
 * A setting that isn't known yet shows as off.
 */
export function SwitchRow({ label, checked = false, onChange }: SwitchRowProps) {
  const id = useId();
  return (
    <div className={styles.row}>
      <label htmlFor={id}>{label}</label>
      <Switch id={id} checked={checked} onChange={(_, isOn) => onChange(isOn)} />
    </div>
  );
}

interface ChoiceRowProps<Value extends string> {
  label: string;
  /**
   * "" means that nothing is chosen yet. It can be shown but never comes back, as `onChange` takes
   * only a real option.
   */
  value: Value | "";
  options: readonly SelectOption<Value>[];
  placeholder?: string;
  onChange: (value: Value) => void;
}

export function ChoiceRow<Value extends string>({ label, ...props }: ChoiceRowProps<Value>) {
  const id = useId();
  return (
    <div className={styles.row}>
      <label htmlFor={id}>{label}:</label>
      <Select {...props} id={id} fullWidth className={styles.field} />
    </div>
  );
}
