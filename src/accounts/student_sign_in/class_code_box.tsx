/*
 * Draws a form with one large field for a class code and a button to send it. It keeps no state of
 * its own: the caller holds the code, takes in each change and does the work on submit.
 */
import { Button } from "../../design/core/button";
import { CircularProgress } from "../../design/core/circular_progress";
import { Form } from "../../design/core/form";
import { TextField } from "../../design/core/text_field";
import { t } from "../../strings";
import styles from "./class_code_box.module.css";

interface ClassCodeBoxProps {
  id: string;
  /**
   * The button is locked while this is empty. Blanks alone get through, so the caller has to check
   * for them.
   */
  code: string;
  onChange: (code: string) => void;
  onSubmit: () => void;
  isBusy: boolean;
  disabled?: boolean;
  autoFocus?: boolean;
  testId?: string;
}

/** The youngest type here: everything is large, and capitals come by themselves. */
export function ClassCodeBox(props: ClassCodeBoxProps) {
  // Without a `disabled` of its own the button is locked while busy. A caller that passes one has
  // to include the busy state: `isBusy` true with `disabled` false shows the spinner on a button
  // that can still be pressed.
  const { id, code, onChange, onSubmit, isBusy, disabled = isBusy, autoFocus, testId } = props;
  return (
    <Form className={styles.box} onSubmit={onSubmit}>
      <TextField
        id={id}
        fullWidth
        autoFocus={autoFocus}
        autoComplete="off"
        autoCapitalize="characters"
        spellCheck={false}
        inputClassName={styles.code}
        placeholder={t("common:classTextLoginPlaceholderText")}
        aria-label={t("common:classTextLoginPlaceholderText")}
        value={code}
        onChange={({ target }) => onChange(target.value)}
      />
      <Button
        type="submit"
        variant="contained"
        color="secondary"
        className={styles.go}
        testId={testId}
        disabled={!code || disabled}
      >
        {isBusy ? <CircularProgress size={24} color="inherit" /> : t("common:classTextLoginButtonTitle")}
      </Button>
    </Form>
  );
}
