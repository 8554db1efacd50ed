/*
 * Opens a dialog with one text field and turns its end into a promise. The typed text lives in the
 * form component, and only a submit hands it to the dialog as the result; Cancel dismisses the
 * dialog without one. The promise settles after the dialog has closed.
 */
import { useId, useState } from "react";
import { Form } from "../core/form";
import { StringTrans } from "../../strings";
import { AlertBox, leadingOn, type Words } from "./alert_box";
import styles from "./ask.module.css";
import { openDialog, type OpenDialog } from "./open_dialog";

interface TextQuestion {
  title?: Words;
  message?: Words;
  /** Nothing else will do. */
  requiredText?: string;
  isPassword?: boolean;
}

/**
 * Asks for a word before something that can't be undone, or for a password. Answers nothing when somebody went back:
 *
 *     const text = await askForText({ title: "Delete Class", message: "Type DELETE.", requiredText: "DELETE" });
 */
export async function askForText(question: TextQuestion): Promise<string | undefined> {
  // Escape is switched off, so a half-typed answer isn't lost to a stray key.
  const dialog = openDialog<string>((opened) => <TextForm {...question} dialog={opened} />, {
    name: "textConfirmation",
    maxWidth: false,
    paperClassName: styles.alert,
    closesOnEscape: false,
  });
  await dialog.closed;
  return dialog.result;
}

function TextForm(props: TextQuestion & { dialog: OpenDialog<string> }) {
  const { dialog, title, message, requiredText, isPassword } = props;
  const [text, setText] = useState("");
  // The "Enter" button is drawn among the alert's actions, outside the form, and submits it
  // through this id.
  const formId = useId();
  // The match is exact: for "DELETE", neither "delete" nor "DELETE " will do. Without a required
  // text even an empty field may be submitted, so callers must tell "" from undefined.
  const isReady = !requiredText || text === requiredText;
  return (
    <AlertBox
      title={leadingOn(title, message)}
      buttons={[
        { tone: "CANCEL", text: { i18nKey: "common:cancelButtonTitle" }, onClick: () => dialog.dismiss() },
        { tone: "NEUTRAL", text: "Enter", type: "submit", form: formId, disabled: !isReady },
      ]}
    >
      {message && (
        <p>
          <StringTrans localizationKey={message} />
        </p>
      )}
      <Form
        id={formId}
        onSubmit={() => {
          if (isReady) dialog.close(text);
        }}
      >
        <input
          dir="auto"
          className={styles.field}
          type={isPassword ? "password" : "text"}
          placeholder={isPassword ? "Your Password" : undefined}
          aria-label={isPassword ? "Your Password" : (requiredText ?? "Your answer")}
          autoComplete={isPassword ? "current-password" : "off"}
          autoFocus
          value={text}
          onChange={(event) => setText(event.target.value)}
        />
      </Form>
    </AlertBox>
  );
}
