/*
 * Builds a form from a table of fields, with the caller's own content between the fields and the
 * button. What is typed goes straight into the caller's `form` object, and submitting calls
 * `onSubmit` without checking anything.
 */
import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { Button } from "../../design/core/button";
import { Form } from "../../design/core/form";
import { TextField, type TextFieldProps } from "../../design/core/text_field";
import styles from "./people.module.css";

interface NewPersonFormProps<Field extends string> {
  /**
   * The order here is the order on the screen, and the first field takes the focus.
   */
  fields: readonly (readonly [name: Field, label: string, placeholder: string, testId: string])[];
  /** Where a field is no plain text. */
  kinds?: Partial<Record<Field, Pick<TextFieldProps, "type" | "autoComplete">>>;
  /**
   * Changed in place, so it has to be a MobX observable; with a plain object the fields would not
   * follow the typing.
   */
  form: Record<Field, string>;
  button: { text: string; testId: string };
  onSubmit: () => void;
  /** Below the fields. */
  children?: ReactNode;
}

/** What an administrator writes about somebody who comes to the school. */
export const NewPersonForm = observer(function NewPersonForm<Field extends string>(
  props: NewPersonFormProps<Field>,
) {
  // `kinds` is spread after the defaults, so a field can replace autoComplete="off" with a value
  // of its own.
  const { fields, kinds, form, button, onSubmit, children } = props;
  return (
    <Form className={styles.form} onSubmit={onSubmit}>
      {fields.map(([field, label, placeholder, testId], place) => (
        <TextField
          key={field}
          fullWidth
          autoFocus={!place}
          autoComplete="off"
          {...kinds?.[field]}
          label={label}
          placeholder={placeholder}
          testId={testId}
          value={form[field]}
          onChange={({ target }) => (form[field] = target.value)}
        />
      ))}
      {children}
      <Button type="submit" variant="contained" color="secondary" testId={button.testId}>
        {button.text}
      </Button>
    </Form>
  );
}) as <Field extends string>(props: NewPersonFormProps<Field>) => ReactNode;
