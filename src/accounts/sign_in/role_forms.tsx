import { observer } from "mobx-react-lite";
import { HELP_CENTER_URLS } from "../../console/constants/links";
import { Divider } from "../../console/elements/divider";
import { services } from "../../console/services";
import { buildSettings } from "../../core/build_settings";
import { FEATURE_FLAGS } from "../../core/flags/feature_flags";
import { Button } from "../../design/core/button";
import { Link } from "../../design/core/link";
import { t } from "../../strings";
import { ClassLinkButton, GoogleButton } from "../shared/provider_buttons";
import { TermsLine } from "../shared/terms_line";
import { Explanation } from "./explanation";
import type { LoginController } from "./login_controller";
import styles from "./role_forms.module.css";
import { SignInForm } from "./sign_in_form";
import { SignUpState } from "./sign_up_state";

/** The page once a role is chosen: to sign in, or to get an account. */
export const RoleForms = observer(function RoleForms({ page }: { page: LoginController }) {
  const { isSignUp, role } = page;
  const canSwitch = role !== "org_admin" && !page.isLtiSession && !page.reLogin;
  return (
    <div className={styles.page}>
      <Explanation page={page} />
      {isSignUp ? <SignUpState page={page} /> : <SignInForm page={page} />}
      {!(isSignUp && role === "parent") && <Providers page={page} />}
      {!isSignUp && <Help page={page} />}
      {canSwitch && (
        <>
          <Divider displayText={t("common:or")} color="secondary" />
          {isSignUp ? <ToSignIn page={page} /> : <ToSignUp page={page} />}
        </>
      )}
      {isSignUp && <TermsLine />}
    </div>
  );
});

/** What the events of this page tell about whoever pressed. */
const track = (instrument: string, { role }: LoginController) => ({
  instrument,
  eventProperties: { screen: "LoginScreen", role },
});

const Providers = observer(function Providers({ page }: { page: LoginController }) {
  const { isBusy, isSignUp, role, roleName } = page;
  const words = (vendor: string) =>
    t(isSignUp ? "signIn:roleSignUpWithVendor" : "signIn:roleSignInWithVendor", {
      currentRoleDisplayName: roleName,
      vendor,
    });
  const hasPortals = role !== "parent" && !isSignUp;
  return (
    <div className={styles.providers}>
      {!page.isKindleFire && (
        <GoogleButton
          mode={isSignUp ? "signUp" : "signIn"}
          testId=":sign-in-with-google"
          {...track("clickSignInWithGoogle", page)}
          isBusy={page.busyWith === "google"}
          disabled={isBusy}
          onClick={() => void page.clickedGoogleLogin()}
          onToken={page.takeGoogleToken}
        >
          {words("Google")}
        </GoogleButton>
      )}
      {hasPortals && page.isOn(FEATURE_FLAGS.ENABLE_CLASSLINK_SSO_BUTTON) && (
        <ClassLinkButton testId=":sign-in-with-classlink" disabled={isBusy} onClick={page.goToClassLink}>
          {words("ClassLink")}
        </ClassLinkButton>
      )}
      {hasPortals && buildSettings.clever.authorizeUrl && (
        <Link
          className={styles.link}
          testId=":sign-in-with-clever"
          disabled={isBusy}
          onClick={() => void page.goToClever()}
        >
          {t("signIn:cleverSignIn")}
        </Link>
      )}
    </div>
  );
});

function Help({ page }: { page: LoginController }) {
  return (
    <p className={styles.help}>
      {t("signIn:troubleSigningIn")}{" "}
      <Link
        href={HELP_CENTER_URLS.troubleSigningIn}
        target="_blank"
        {...track("clickLoginFAQ", page)}
        onClick={() => services.trackingService.trackOutboundLink("login_page", "click_to_sign_in_faq")}
      >
        {t("signIn:faq")}
      </Link>
    </p>
  );
}

function ToSignIn({ page }: { page: LoginController }) {
  return (
    <p className={styles.help}>
      {t("signIn:existingAccount")}{" "}
      <Link
        testId=":switch-signup-tabs"
        {...track("clickSwitchToLoginTab", page)}
        onClick={page.backToSignIn}
      >
        {t("signIn:signIn")}
      </Link>
    </p>
  );
}

function ToSignUp({ page }: { page: LoginController }) {
  return (
    <Button
      variant="outlined"
      color="primary"
      fullWidth
      testId=":switch-signup-tabs"
      {...track("clickSwitchToSignupTab", page)}
      onClick={page.goToSignUp}
    >
      {t(page.role === "parent" ? "signIn:createAccount.parent" : "signIn:createAccount.teacher")}
    </Button>
  );
}
