/*
 * Draws the two steps by which somebody replaces a forgotten password, and leaves the requests to
 * the controller. Whether the controller has a `link` decides the step: without one a form asks
 * for the email address, with one a form asks for the new password. Both forms write every change
 * into the controller's `formData`, and its methods read from there on submit, so they take no
 * arguments.
 */
import { observer } from "mobx-react-lite";
import { HELP_CENTER_URLS } from "../../console/constants/links";
import { CheckedForm, FormField } from "../../console/elements/checked_form";
import { SubmitButton } from "../../console/elements/submit_button";
import { defineScreen } from "../../console/screen";
import { validateEmail } from "../../core/shared/validate_email";
import { Link } from "../../design/core/link";
import { t } from "../../strings";
import { FormPage, formPageStyles as styles } from "../shared/form_page";
import { linkedPageFrame } from "../shared/linked_page";
import { PasswordLinkPage } from "./password_link_page";
import { ResetPasswordController } from "./reset_password_controller";

type Props = { controller: ResetPasswordController };

/**
 * `link` is set once, while the controller is built, so a controller stays with one step for its
 * whole life.
 */
export default defineScreen(
  ResetPasswordController,
  ({ controller }) =>
    controller.link ? <ChangePassword controller={controller} /> : <AskForMail controller={controller} />,
  { frame: () => ({ ...linkedPageFrame(), windowTitle: { i18nKey: "signIn:pageTitle.resetPassword" } }) },
);

const AskForMail = observer(function AskForMail({ controller }: Props) {
  const { formData } = controller;
  return (
    <FormPage title={t("signIn:passwordReset.title")}>
      <p>{t("signIn:passwordReset.submessage")}</p>
      <CheckedForm className={styles.form} onSubmit={controller.resetPassword}>
        <FormField
          name="email"
          type="email"
          autoComplete="username"
          required
          autoFocus
          label={t("signIn:signUpOptions.email.text")}
          placeholder={t("signIn:signInOptions.email.placeholder")}
          errorMessage={t("signIn:passwordReset.errorText")}
          isWrong={!validateEmail(formData.email.trim())}
          value={formData.email}
          onChange={(email) => (formData.email = email)}
        />
        <p className={styles.small}>
          {t("signIn:passwordReset.footerText.blurb1")}
          <Link href={HELP_CENTER_URLS.troubleSigningIn} target="_blank">
            {t("signIn:passwordReset.footerText.blurb2")}
          </Link>
          .
        </p>
        <SubmitButton>{t("signIn:passwordReset.btnText")}</SubmitButton>
      </CheckedForm>
    </FormPage>
  );
});

/**
 * `link!` holds because the screen draws this only for a controller that has a link.
 */
const ChangePassword = observer(function ChangePassword({ controller }: Props) {
  // `formData.password` is read while this component builds the children, so it is this `observer`
  // that draws the field again after a change, although the form appears inside
  // `PasswordLinkPage`.
  const { formData, link } = controller;
  return (
    <PasswordLinkPage
      link={link!}
      title="Change password"
      expiredTitle="Password link expired"
      newLinkText="Request new password"
      invitation={controller.invitation}
    >
      <CheckedForm className={styles.form} onSubmit={controller.changePassword}>
        <FormField
          name="password"
          type="password"
          autoComplete="new-password"
          required
          autoFocus
          label="New password"
          placeholder="Enter new password"
          errorMessage="Please enter a new password."
          value={formData.password}
          onChange={(password) => (formData.password = password)}
        />
        <SubmitButton>Change password</SubmitButton>
      </CheckedForm>
    </PasswordLinkPage>
  );
});
