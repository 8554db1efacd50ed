/*
 * Draws the page on which an invited teacher signs up, with the invitation beside the form. All
 * state lives in the controller: the screen waits until `invite` is there, then lays the page out
 * by whether the invitation carries a `prompt`. What is typed goes to the controller through
 * `setField` and comes back as `form.values` at the next render. From there the account is made
 * either by submitting the form or by the Google button.
 */
import { observer } from "mobx-react-lite";
import { SubmitButton } from "../../console/elements/submit_button";
import { features } from "../../console/features";
import { defineScreen } from "../../console/screen";
import { MIN_PASSWORD_LENGTH } from "../../core/shared/password_lengths";
import { focusNextFieldOnEnter } from "../../core/utils/focus_next_field";
import { Avatar } from "../../design/core/avatar";
import { CircularProgress } from "../../design/core/circular_progress";
import { Form } from "../../design/core/form";
import { Link } from "../../design/core/link";
import { TextField, type TextFieldProps } from "../../design/core/text_field";
import { LatePart } from "../../design/dialogs/late_part";
import { IMAGE_PATHS } from "../../design/pictures/image_paths";
import { drawing } from "../../design/pictures/picture_address";
import { t } from "../../strings";
import { GoogleButton } from "../shared/provider_buttons";
import type { SignUpField } from "../shared/sign_up_form";
import { TermsLine } from "../shared/terms_line";
import { InvitedByTeacherAccountCreateController } from "./invited_teacher_controller";
import styles from "./invited_teacher_screen.module.css";

/**
 * Used by `SignUp`. The screen component gets the type of its controller from the class handed to
 * `defineScreen`.
 */
type Props = { controller: InvitedByTeacherAccountCreateController };

/**
 * `prompt` decides three places together: heading, tagline and right column. With a prompt the
 * heading speaks of the activity, the tagline goes and the activity is drawn. Without one, an
 * inviter named "Sam" gives "Sam invited you to try Kivora!", and an empty or absent name gives
 * the neutral heading.
 */
export default defineScreen(
  InvitedByTeacherAccountCreateController,
  observer(function InvitedTeacherScreen({ controller }) {
    const { invite } = controller;
    // What follows reads fields of `invite` without further checks, so this return has to stay
    // ahead of it.
    if (!invite) {
      return (
        <output className={styles.waiting}>
          <CircularProgress size={56} aria-hidden />
          Loading...
        </output>
      );
    }
    const { inviter_first_name: inviter, prompt } = invite;
    return (
      <div className={styles.page}>
        <header className={styles.header}>
          <img src={IMAGE_PATHS.kivora_linear} alt={t("common:kivoraLogoAriaLabel")} height={56} />
          <h1>
            {prompt
              ? "Sign up to use this activity in your class today!"
              : inviter
                ? `${inviter} invited you to try Kivora!`
                : "You've been invited to try Kivora!"}
          </h1>
          {!prompt && <p>Inspire your students to do their best work and save yourself time with Kivora.</p>}
        </header>
        <div className={styles.columns}>
          <SignUp controller={controller} />
          {prompt ? (
            <div className={styles.shared}>
              {invite.inviter_name && (
                <p className={styles.inviter}>
                  <Avatar src={invite.inviter_profile_url} size={48} />
                  <span>
                    <strong>{invite.inviter_name}</strong> shared this activity with you!
                  </span>
                </p>
              )}
              <LatePart name="sharedActivity" isNeeded isSilent>
                <features.SharedActivity activity={prompt} />
              </LatePart>
            </div>
          ) : (
            <img src={drawing("journal")} alt="" className={styles.drawing} />
          )}
        </div>
        <TermsLine />
      </div>
    );
  }),
  { frame: { fillsWindow: true } },
);

/**
 * An observer of its own: the form's values are read here and not in the screen around it, so a
 * keystroke need not draw the invitation again.
 */
const SignUp = observer(function SignUp({ controller }: Props) {
  // The checks themselves are the controller's; here the flags merely choose texts.
  // `hasPasswordError` does double duty: it shows the length message and also locks the
  // confirmation field.
  const { form, hasEmailError, hasPasswordConfirmError, hasPasswordError } = controller;
  // While a sign-up runs, this also disables the Google button, so that the second way cannot be
  // started beside the first.
  const { isBusy } = controller.signingUp;
  // Builds what the text fields share. `error` takes the result of `flag && "text"`: false leaves
  // the field unmarked and without a message, a text marks it and stands below it. Props written
  // after the spread win, which is how the confirmation field drops the Enter handler with
  // `onKeyDown={undefined}`: no field follows it, so Enter is left to the form.
  const field = (name: SignUpField, label: string, error?: string | false): TextFieldProps => ({
    name,
    label,
    fullWidth: true,
    value: form.values[name],
    error: Boolean(error),
    helperText: error,
    onChange: ({ target }) => controller.setField(name, target.value),
    onKeyDown: focusNextFieldOnEnter,
  });
  // `signUp` and `takeGoogleToken` are passed on without their controller, so they must be bound
  // there if they use `this`.
  return (
    <Form className={styles.form} onSubmit={controller.signUp}>
      <TextField {...field("first_name", "First name")} autoComplete="given-name" />
      <TextField {...field("last_name", "Last name")} autoComplete="family-name" />
      <TextField
        {...field("email", "Email", hasEmailError && "Please enter a valid email address.")}
        type="email"
        autoComplete="email"
      />
      <TextField
        {...field(
          "password",
          "Choose Password",
          hasPasswordError && `Your password needs to be at least ${MIN_PASSWORD_LENGTH} characters.`,
        )}
        type="password"
        autoComplete="new-password"
      />
      <TextField
        {...field(
          "password_confirmation",
          "Confirm Password",
          hasPasswordConfirmError && "The passwords you entered don't match. ",
        )}
        type="password"
        autoComplete="new-password"
        disabled={hasPasswordError}
        onKeyDown={undefined}
      />
      <SubmitButton isBusy={isBusy} disabled={!controller.canSignUp}>
        Sign Up
      </SubmitButton>
      <GoogleButton
        mode="signUp"
        disabled={isBusy}
        onClick={() => void controller.signUpWithGoogle()}
        onToken={controller.takeGoogleToken}
      >
        Sign up with Google
      </GoogleButton>
      <p className={styles.signIn}>
        Already have an account? <Link href={controller.signInAddress}>Sign In</Link>
      </p>
    </Form>
  );
});
