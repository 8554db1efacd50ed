/*
 * Changes the email address of an account, one's own or that of a teacher whom an administrator
 * edits. The form writes into a controller, which asks for a password, checks the address, sends
 * it and merges the stored person back into the settings. Where the address may not be edited, the
 * page only offers a mail for setting a password. The update and that mail run through the same
 * `work`, whose busy state both buttons show.
 */
import { observable, runInAction } from "mobx";
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { sendPasswordResetEmail } from "../../console/account/sign_in";
import { orTell } from "../../console/alerts/or_tell";
import { HELP_CENTER_URLS } from "../../console/constants/links";
import { SubmitButton } from "../../console/elements/submit_button";
import { post } from "../../core/api/request";
import type { AccountInfo } from "../../core/records/account_settings";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import { validateEmail } from "../../core/shared/validate_email";
import { Button } from "../../design/core/button";
import { Form } from "../../design/core/form";
import { Link } from "../../design/core/link";
import { TextField } from "../../design/core/text_field";
import { flash, tell } from "../../design/dialogs/ask";
import type { AccountSettingsController } from "./account_settings_controller";
import styles from "./step.module.css";

class UpdateEmailController {
  /**
   * The address as it is stored, apart from the one being typed. The reset mail goes to this one,
   * even while the field holds something half finished.
   */
  @observable accessor currentEmail: string;
  @observable accessor newEmail: string;
  readonly work = new OneAtATime();

  constructor(private readonly settings: AccountSettingsController) {
    this.currentEmail = this.newEmail = settings.userInfo.email ?? "";
  }

  setNewEmail = (email: string): void => {
    this.newEmail = email;
  };

  /**
   * The password comes first and the check of the address after it, so a mistyped address is only
   * reported once the password prompt is done.
   */
  updateEmail = async (): Promise<void> => {
    const password = await this.settings.askForPassword();
    // Only undefined ends the attempt. A null goes on to the request as an answer without a
    // password.
    if (password === undefined) return;
    // Spaces around a pasted address are dropped before the check and the request, while the field
    // keeps them until the update succeeds.
    const email = this.newEmail.trim();
    if (!validateEmail(email)) {
      void tell({ title: "Invalid Email", message: "Please enter a valid email address." });
      return;
    }
    await this.work.run(async () => {
      const person = await orTell(this.#send(email, password));
      // After a failure the typed address stays in the field, ready to be sent again.
      if (!person) return;
      this.settings.merge(person);
      // Both take the address from the reply, not the typed one, so field and reset mail agree
      // with what is stored. The action is needed as this runs after an `await`.
      runInAction(() => (this.currentEmail = this.newEmail = person.email ?? ""));
      void flash("Email Updated!", 2500);
    });
  };

  /**
   * Brings two replies into one shape: the person's own endpoint wraps the account in `person`,
   * the one for teachers returns it bare.
   */
  async #send(email: string, password: string | null): Promise<AccountInfo> {
    const { accountSettingsData, orgId, userInfo } = this.settings;
    if (accountSettingsData.menuType !== "adminEditingTeacherSettings") {
      const params = { password, new_email: email };
      return (await post<{ person: AccountInfo }>("/api/person/update_email", params)).person;
    }
    const params = { org_id: orgId, teacher_id: userInfo.person_id, email };
    // Here the password is sent as the administrator's, not the teacher's. A null or empty one
    // becomes undefined.
    return post<AccountInfo>("/api/org/update_teacher_settings", {
      ...params,
      admin_password: password || undefined,
    });
  }

  sendPasswordResetEmail = (): void => {
    void this.work.run(() => sendPasswordResetEmail(this.currentEmail));
  };
}

type Props = { settings: AccountSettingsController };

/** Whoever signs in without a password gets one first: the new address alone would open the account. */
export default observer(function UpdateEmail({ settings }: Props) {
  // The initializer runs once per mount. A new controller on each render would lose the typed
  // address.
  const [controller] = useState(() => new UpdateEmailController(settings));
  const { isBusy } = controller.work;
  // Also decides the look of the reset button: it is outlined beside the form, and filled where it
  // is the only thing to do.
  const isEditable = settings.permission("email") === "editable";
  const resetButton = (
    <Button
      variant={isEditable ? "outlined" : "contained"}
      disabled={isBusy}
      onClick={controller.sendPasswordResetEmail}
    >
      Send Password Reset Email
    </Button>
  );
  if (!isEditable) {
    return (
      <div className={styles.step}>
        <p>
          {settings.isOwn
            ? "To edit your email address, first set a password on this account."
            : "To edit this email address, first have the account owner set a password on this account."}{" "}
          <Link href={HELP_CENTER_URLS.troubleSigningIn} target="_blank">
            Learn more.
          </Link>
        </p>
        {resetButton}
      </div>
    );
  }
  return (
    <div className={styles.step}>
      <Form className={styles.form} onSubmit={controller.updateEmail}>
        <TextField
          name="email"
          type="email"
          required
          autoFocus
          fullWidth
          label="Email:"
          placeholder="Enter New Email"
          value={controller.newEmail}
          onChange={({ target }) => controller.setNewEmail(target.value)}
        />
        <SubmitButton isBusy={isBusy}>Update Email</SubmitButton>
      </Form>
      {settings.hasNeverComeIn && resetButton}
    </div>
  );
});
