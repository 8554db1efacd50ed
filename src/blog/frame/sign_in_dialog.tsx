/*
 * Signs a visitor in by two steps: the login service checks the email and password, then its reply
 * is handed to the shared visitor. The dialog closes when both have succeeded. Otherwise it stays
 * open with what was typed, ready for another attempt.
 */
import { useState } from "react";
import { loginService } from "../../accounts";
import { orTell } from "../../console/alerts/or_tell";
import { CheckedForm, FormField } from "../../console/elements/checked_form";
import { ModalHeader } from "../../console/elements/modal_header";
import { SubmitButton } from "../../console/elements/submit_button";
import { DialogContent } from "../../design/core/dialog";
import { Link } from "../../design/core/link";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { visitor } from "../visitor";
import styles from "./sign_in_dialog.module.css";

/** Lets a visitor comment under the name of their account. */
export default function SignInDialog({ dialog }: { dialog: OpenDialog }) {
  const [email, setEmail] = useState("");
  const [password, setPassword] = useState("");
  const signIn = async () => {
    // Spaces around the email, as pasting may leave them, are cut off. The password goes out
    // exactly as typed, since a space may belong to it.
    const reply = await orTell(loginService.loginUser({ email: email.trim(), password }));
    // Without a reply the visitor isn't touched. Closing waits for the second step, so once the
    // dialog is gone the sign-in is complete.
    if (reply && (await visitor.signIn(reply))) dialog.close();
  };
  return (
    <>
      <ModalHeader title="Sign In" />
      <DialogContent>
        <CheckedForm name="loginForm" className={styles.form} onSubmit={signIn}>
          <FormField
            type="email"
            autoComplete="username"
            required
            autoFocus
            label="Email"
            placeholder="Enter email"
            errorMessage="An email address is required to sign in."
            value={email}
            onChange={setEmail}
          />
          <FormField
            type="password"
            autoComplete="current-password"
            required
            label="Password"
            placeholder="Enter password"
            errorMessage="A password is required to sign in."
            value={password}
            onChange={setPassword}
          />
          <SubmitButton>Sign in</SubmitButton>
          <Link className={styles.forgot} href={`${window.location.origin}/#/reset_password`} target="_blank">
            Forgot password
          </Link>
        </CheckedForm>
      </DialogContent>
    </>
  );
}
