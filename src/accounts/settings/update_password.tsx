/*
 * Replaces the password of an account. Both fields write into one observable object, from which
 * the page derives whether the button is enabled and whether the second entry has gone astray. On
 * submit the controller asks for a password through the settings, posts it along with the new one,
 * and marks the step as finished if that succeeds.
 */
import { observable } from "mobx";
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { orTell } from "../../console/alerts/or_tell";
import { CheckedForm } from "../../console/elements/checked_form";
import { InputPassword } from "../../console/elements/input_password";
import { SubmitButton } from "../../console/elements/submit_button";
import { post } from "../../core/api/request";
import { MIN_PASSWORD_LENGTH } from "../../core/shared/password_lengths";
import { focusNextFieldOnEnter } from "../../core/utils/focus_next_field";
import { flash } from "../../design/dialogs/ask";
import { t } from "../../strings";
import type { AccountSettingsController } from "./account_settings_controller";
import styles from "./step.module.css";

class UpdatePasswordController {
  readonly inputData = observable({ newPassword: "", confirmPassword: "" });

  constructor(private readonly settings: AccountSettingsController) {}

  /**
   * Worked out anew on each read. The component reads it while rendering, so as an observer it
   * follows both fields. Two equal entries that are too short keep the button off, as do two long
   * ones that differ.
   */
  get isUpdateButtonDisabled(): boolean {
    const { newPassword, confirmPassword } = this.inputData;
    return newPassword.length < MIN_PASSWORD_LENGTH || newPassword !== confirmPassword;
  }

  update = async (): Promise<void> => {
    const password = await this.settings.askForPassword();
    // Undefined means that no answer was given, and nothing is sent.
    if (password === undefined) return;
    const params = { password, new_password: this.inputData.newPassword };
    // A refusal leaves the step open with both entries in place.
    if (!(await orTell(post("/api/person/update_password", params)))) return;
    void flash("Password Updated!", 2500);
    this.settings.finish("updatePassword");
  };
}

/** The new password twice, as nobody sees what they type. */
export default observer(function UpdatePassword({ settings }: { settings: AccountSettingsController }) {
  // Kept in state so that the entries survive the next render.
  const [controller] = useState(() => new UpdatePasswordController(settings));
  const { inputData, isUpdateButtonDisabled } = controller;
  // Complains only once the second entry can no longer become the first. With "maple7" above,
  // "map" is still fine and "mat" is not, and an empty entry never counts as wrong. The field's
  // `isWrong` is stricter and demands equality, so "map" is wrong there, though the text about a
  // mismatch isn't shown yet.
  const isTypedWrong = !inputData.newPassword.startsWith(inputData.confirmPassword);
  return (
    <div className={styles.step}>
      <CheckedForm className={styles.form} onSubmit={controller.update}>
        <InputPassword
          name="newPassword"
          autoFocus
          label="New Password"
          helperText={t("common:loginInvalidPasswordLength")}
          value={inputData.newPassword}
          onChange={(password) => (inputData.newPassword = password)}
          onKeyDown={focusNextFieldOnEnter}
        />
        <InputPassword
          name="confirmPassword"
          label="Confirm New Password"
          errorMessage="Confirm new password."
          // The button stays off meanwhile, and can't say why.
          helperText={isTypedWrong && t("common:signupPasswordsDoNotMatch")}
          isWrong={inputData.confirmPassword !== inputData.newPassword}
          value={inputData.confirmPassword}
          onChange={(password) => (inputData.confirmPassword = password)}
        />
        <SubmitButton disabled={isUpdateButtonDisabled}>Update Password</SubmitButton>
      </CheckedForm>
    </div>
  );
});
