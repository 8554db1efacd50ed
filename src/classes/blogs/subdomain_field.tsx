/*
 * Draws the text field for the last part of a blog's address. The parent owns the text through
 * `value` and `onChange`, while the `check` passed in holds the verdict on it. A keystroke goes to
 * both, and the observable fields of `check` then redraw the error, the spinner or the tick.
 */
import { observer } from "mobx-react-lite";
import { CircularProgress } from "../../design/core/circular_progress";
import { LONGEST_SUBDOMAIN } from "../../core/records/creation_limits";
import { TextField } from "../../design/core/text_field";
import { Check } from "../../design/icons/check";
import type { SubdomainCheck } from "./subdomain_check";
import styles from "./blogs.module.css";

interface SubdomainFieldProps {
  label: string;
  check: SubdomainCheck;
  value: string;
  /** The one that the blog has now. */
  saved?: string;
  onChange: (subdomain: string) => void;
}

/** The last part of a blog's address, with the whole address below it. */
export const SubdomainField = observer(function SubdomainField({
  label,
  check,
  value,
  saved,
  onChange,
}: SubdomainFieldProps) {
  const { isChecking, isFree, fault, prefix } = check;
  return (
    <TextField
      fullWidth
      label={label}
      placeholder="Blog URL"
      autoCapitalize="none"
      spellCheck={false}
      maxLength={LONGEST_SUBDOMAIN}
      error={fault !== undefined}
      helperText={
        <span className={styles.address}>
          {prefix}
          {value}
          {fault && <span>{fault}</span>}
        </span>
      }
      endAdornment={
        <>
          {isChecking && <CircularProgress size={20} aria-label="Loading" />}
          {isFree && <Check size={20} className={styles.free} aria-label="Available" />}
        </>
      }
      value={value}
      onChange={({ target }) => {
        onChange(target.value);
        // The parent gets " news " with its spaces, while the check asks about "news". Text equal
        // to `saved` starts no check, so neither spinner nor tick appears.
        check.follow(target.value.trim(), saved);
      }}
    />
  );
});
