/*
 * Shows an alert with one text field and hands the typed text to whoever opened the dialog. Typing
 * updates `text`, from which `isReady` follows on each render; submitting the form closes the
 * dialog with the text, while the optional Cancel button dismisses it with "cancel". The text
 * isn't checked here beyond `requiredText`, so a password goes back as typed.
 */
import { useId, useState, type ReactNode } from "react";
import type { OpenDialog } from "../dialogs/dialog_list";
import { AlertBox } from "./alert_box";
import styles from "./alerts.module.css";

interface TextConfirmationProps {
  dialog: OpenDialog<string>;
  title: ReactNode;
  message?: ReactNode;
  hasCancelButton?: boolean;
  /** Nothing else will do. */
  requiredText?: string;
  isPassword?: boolean;
}

/** Asks for a word before something that can't be undone, or for a password. */
export function TextConfirmation(props: TextConfirmationProps) {
  const { dialog, title, message, hasCancelButton, requiredText, isPassword } = props;
  const [text, setText] = useState("");
  // The Enter button is drawn outside the form and submits it through this id.
  const formId = useId();
  // The match is exact: for "DELETE", neither "delete" nor "DELETE " will do. Without a required
  // text even an empty answer passes.
  const isReady = !requiredText || text === requiredText;
  return (
    <AlertBox
      title={title}
      buttons={[
        ...(hasCancelButton
          ? [{ status: "CANCEL", id: "cancel", children: "Cancel", onClick: () => dialog.dismiss("cancel") }]
          : []),
        {
          status: "NEUTRAL",
          id: "enter",
          children: "Enter",
          type: "submit",
          form: formId,
          disabled: !isReady,
        },
      ]}
    >
      {message && <p>{message}</p>}
      <form
        id={formId}
        onSubmit={(event) => {
          // Otherwise the browser would submit the form itself and load a page.
          event.preventDefault();
          if (isReady) dialog.close(text);
        }}
      >
        <input
          className={styles.field}
          type={isPassword ? "password" : "text"}
          placeholder={isPassword ? "Your Password" : undefined}
          aria-label={isPassword ? "Your Password" : (requiredText ?? "Your answer")}
          autoComplete={isPassword ? "current-password" : "off"}
          autoFocus
          value={text}
          onChange={(event) => setText(event.target.value)}
        />
      </form>
    </AlertBox>
  );
}
