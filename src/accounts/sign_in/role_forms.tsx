/*
 * Lays out the page of one role around two objects: a RoleSignIn, which does the work, and a
 * SignUp, which is given that same RoleSignIn. Once the page is mounted, start runs, and from then
 * on the buttons call methods of these objects while observed state redraws the page. Whether it
 * signs in or signs up is read from the controller, so no switch is kept here.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { HELP_CENTER_URLS } from "../../console/constants/links";
import { Divider } from "../../console/elements/divider";
import { trackingService } from "../../console/tracking/tracking_service";
import { flagStore } from "../../core/flags/flag_store";
import { Button } from "../../design/core/button";
import { Link } from "../../design/core/link";
import { t } from "../../strings";
import { FormPage } from "../shared/form_page";
import { ClassLinkButton, CleverLink, GoogleButton } from "../shared/provider_buttons";
import { TermsLine } from "../shared/terms_line";
import { Explanation } from "./explanation";
import type { LoginController } from "./login_controller";
import styles from "./role_forms.module.css";
import { RoleSignIn } from "./role_sign_in";
import { SignInForm } from "./sign_in_form";
import { SignUp } from "./sign_up";
import { SignUpState } from "./sign_up_state";

/** The page once a role is chosen: to sign in, or to get an account. */
export default observer(function RoleForms({ page }: { page: LoginController }) {
  // State keeps one instance for as long as the component is mounted, so typed text and running
  // work outlive a redraw. Another page prop would not reach an instance already made.
  const [forms] = useState(() => new RoleSignIn(page));
  // Needs the forms from the line above, so the order of the two matters.
  const [signUp] = useState(() => new SignUp(forms));
  // Runs in an effect because start sends events and may open Google's sign-in, neither of which
  // belongs in rendering. It returns nothing, so there is no cleanup.
  useEffect(() => forms.start(), [forms]);
  const { isSignUp, role } = page;
  // Administrators, LTI sessions and people who sign in again stay with the form they were given.
  const canSwitch = role !== "org_admin" && !page.isLtiSession && !page.reLogin;
  return (
    <FormPage>
      <div className={styles.page}>
        <Explanation page={page} />
        {!isSignUp && forms.reason && (
          <p>
            <b>{forms.reason.target}</b> {forms.reason.details}
          </p>
        )}
        {isSignUp ? <SignUpState signUp={signUp} /> : <SignInForm forms={forms} />}
        {!(isSignUp && role === "parent") && <Providers forms={forms} />}
        {!isSignUp && <Help forms={forms} />}
        {canSwitch && (
          <>
            <Divider displayText={t("common:or")} color="secondary" />
            {isSignUp ? <ToSignIn signUp={signUp} /> : <ToSignUp forms={forms} />}
          </>
        )}
        {isSignUp && <TermsLine />}
      </div>
    </FormPage>
  );
});

interface FormsProps {
  forms: RoleSignIn;
}

/**
 * Serves both forms, except that families who sign up don't get it. The work is shared with the
 * password form, so a running password sign-in disables Google's button too, while isBusy marks it
 * only for its own task.
 */
const Providers = observer(function Providers({ forms }: FormsProps) {
  const { page, role, work } = forms;
  const { isSignUp } = page;
  const words = (vendor: string) =>
    t(isSignUp ? "signIn:roleSignUpWithVendor" : "signIn:roleSignInWithVendor", {
      currentRoleDisplayName: forms.name,
      vendor,
    });
  // The school portals are for signing in as a teacher or an administrator, and ClassLink needs
  // its flag besides. A teacher who signs up sees Google alone.
  const hasPortals = role !== "parent" && !isSignUp;
  return (
    <div className={styles.providers}>
      <GoogleButton
        mode={isSignUp ? "signUp" : "signIn"}
        testId=":sign-in-with-google"
        instrument="clickSignInWithGoogle"
        eventProperties={forms.trackingProperties}
        isBusy={work.task === "google"}
        disabled={work.isBusy}
        onClick={() => void forms.clickedGoogleLogin()}
        onToken={forms.takeGoogleToken}
      >
        {words("Google")}
      </GoogleButton>
      {hasPortals && flagStore.isOn("enable-classlink-sso-button") && (
        <ClassLinkButton testId=":sign-in-with-classlink" work={work}>
          {words("ClassLink")}
        </ClassLinkButton>
      )}
      {hasPortals && <CleverLink work={work} />}
    </div>
  );
});

/**
 * Needs no observer, as the tracking properties rest on a role that stays the same for the life of
 * the forms.
 */
function Help({ forms }: FormsProps) {
  return (
    <p className={styles.help}>
      {t("signIn:troubleSigningIn")}{" "}
      <Link
        href={HELP_CENTER_URLS.troubleSigningIn}
        target="_blank"
        instrument="clickLoginFAQ"
        eventProperties={forms.trackingProperties}
        onClick={() => trackingService.trackOutboundLink("login_page", "click_to_sign_in_faq")}
      >
        {t("signIn:faq")}
      </Link>
    </p>
  );
}

function ToSignIn({ signUp }: { signUp: SignUp }) {
  return (
    <p className={styles.help}>
      {t("signIn:existingAccount")}{" "}
      <Link
        testId=":switch-signup-tabs"
        instrument="clickSwitchToLoginTab"
        eventProperties={signUp.forms.trackingProperties}
        onClick={signUp.backToSignIn}
      >
        {t("signIn:signIn")}
      </Link>
    </p>
  );
}

/**
 * Families see this even where the browser can't sign them up: goToSignUp then explains itself
 * instead of changing the address. Administrators never get the switch, so two labels are enough.
 */
function ToSignUp({ forms }: FormsProps) {
  return (
    <Button
      variant="outlined"
      color="primary"
      fullWidth
      testId=":switch-signup-tabs"
      instrument="clickSwitchToSignupTab"
      eventProperties={forms.trackingProperties}
      onClick={forms.goToSignUp}
    >
      {t(forms.role === "parent" ? "signIn:createAccount.parent" : "signIn:createAccount.teacher")}
    </Button>
  );
}
