/*
 * Holds the pieces that the creation forms are put together from: a text box, the rows for admins,
 * the buttons at the end and the summary of what was made. They keep no state; values come in as
 * props and changes go out through callbacks, except that AdminFields writes straight into the
 * rows it is given. Checking what was typed is left to whoever owns the form.
 */
import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { SubmitButton } from "../../console/elements/submit_button";
import { buildSettings } from "../../core/build_settings";
import { Button } from "../../design/core/button";
import { Link } from "../../design/core/link";
import { TextField, type TextFieldProps } from "../../design/core/text_field";
import type { AdminRows } from "./admin_rows";
import styles from "./creation.module.css";

/**
 * The text field's own onChange is left out because Box hands on the text, not the event.
 */
interface BoxProps extends Omit<TextFieldProps, "onChange"> {
  label: string;
  required?: boolean;
  onChange: (value: string) => void;
}

/**
 * Being required is shown with an asterisk and told to screen readers, but the browser does not
 * enforce it, so the form's owner must check before saving. The other props come after the
 * defaults and can replace them, autoComplete for instance.
 */
export function Box({ label, required, onChange, ...props }: BoxProps) {
  return (
    <TextField
      fullWidth
      autoComplete="off"
      aria-required={required}
      label={required ? <Required>{label}</Required> : label}
      {...props}
      onChange={({ target }) => onChange(target.value)}
    />
  );
}

function Required({ children }: { children: ReactNode }) {
  return (
    <>
      {children}
      <sup>*</sup>
    </>
  );
}

/**
 * The footnote about required fields is drawn in either case, with or without a clear button.
 */
interface FormEndProps {
  /** What the button does. */
  children: string;
  isSaving: boolean;
  onSave: () => Promise<void>;
  /** Only a new form can be cleared. */
  onClear?: () => void;
}

/**
 * The button is of type "button", so it saves through onSave and not by submitting a form around
 * it. Nothing waits for the promise here, so onSave has to deal with its own failures. Clearing is
 * disabled while a save runs, which keeps the fields from being emptied under it.
 */
export function FormEnd({ children, isSaving, onSave, onClear }: FormEndProps) {
  return (
    <>
      <div className={styles.buttons}>
        <SubmitButton
          type="button"
          color="secondary"
          fullWidth={false}
          isBusy={isSaving}
          onClick={() => void onSave()}
        >
          {children}
        </SubmitButton>
        {onClear && (
          <Button size="large" disabled={isSaving} onClick={onClear}>
            Clear Form
          </Button>
        )}
      </div>
      <p className={styles.footnote}>
        <sup>*</sup>= required field
      </p>
    </>
  );
}

interface AdminFieldsProps {
  admins: AdminRows;
  onAdd: () => void;
  onEmailClick?: () => void;
}

/**
 * The key comes from the row and the number from its place. If the second of three rows is
 * dropped, the third is then called "Admin 2" but keeps its key, and with it its boxes and the
 * focus.
 */
export const AdminFields = observer(function AdminFields({ admins, onAdd, onEmailClick }: AdminFieldsProps) {
  return (
    <section className={styles.group}>
      <h2>Admins</h2>
      {admins.rows.map((row, index) => (
        <fieldset key={row.key} className={styles.admin}>
          <legend>Admin {index + 1}</legend>
          <Box
            label="Email"
            placeholder="School Admin Email"
            type="email"
            value={row.admin_email}
            onClick={onEmailClick}
            onChange={(email) => (row.admin_email = email)}
          />
          <Box
            label="First"
            placeholder="School Admin First Name"
            value={row.admin_first_name}
            onChange={(name) => (row.admin_first_name = name)}
          />
          <Box
            label="Last"
            placeholder="School Admin Last Name"
            value={row.admin_last_name}
            onChange={(name) => (row.admin_last_name = name)}
          />
        </fieldset>
      ))}
      <Link onClick={onAdd}>Add Another Admin</Link>
    </section>
  );
});

/** What was made, and where its people find it. */
export function Created({ name, id, path }: { name: string; id: string; path: string }) {
  // The path must come without a leading slash, since one is put in here: "#/district/7" gives the
  // public address followed by "/#/district/7".
  const address = `${buildSettings.publicUrl}/${path}`;
  return (
    <>
      <p>
        Name: <span dir="auto">{name}</span>
      </p>
      <p>ID: {id}</p>
      <p>
        URL: <Link href={address}>{address}</Link>
      </p>
    </>
  );
}
