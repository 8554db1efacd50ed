/*
 * Draws a one-line form whose text is kept by the parent: each change goes out through `onChange`
 * and comes back as `value`. Submitting selects the text and then calls `onSubmit` without an
 * argument, so the parent uses the value it already holds.
 */
import type { ClipboardEventHandler, FormEvent } from "react";
import { Button } from "../../design/core/button";
import { TextField } from "../../design/core/text_field";
import styles from "./one_field.module.css";

interface OneFieldProps {
  placeholder: string;
  button: string;
  value: string;
  isBusy: boolean;
  testIds?: { input: string; button: string };
  onChange: (text: string) => void;
  /**
   * Runs before the text goes in, so a handler such as the one from `listPasted` can prevent that.
   */
  onPaste?: ClipboardEventHandler;
  onSubmit: () => void;
}

/** One field with its button, to add something or somebody. */
export function OneField(props: OneFieldProps) {
  const { placeholder, button, value, isBusy, testIds, onChange, onPaste, onSubmit } = props;
  const submit = (event: FormEvent<HTMLFormElement>) => {
    // Otherwise the browser would send the form itself and load the page anew.
    event.preventDefault();
    // What is typed next takes its place.
    event.currentTarget.querySelector("input")!.select();
    onSubmit();
  };
  return (
    <form className={styles.field} onSubmit={submit}>
      <TextField
        fullWidth
        autoComplete="off"
        testId={testIds?.input}
        aria-label={placeholder}
        placeholder={placeholder}
        value={value}
        onChange={({ target }) => onChange(target.value)}
        onPaste={onPaste}
      />
      <Button type="submit" variant="contained" color="secondary" testId={testIds?.button} isBusy={isBusy}>
        {button}
      </Button>
    </form>
  );
}
