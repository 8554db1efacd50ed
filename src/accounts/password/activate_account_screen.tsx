/*
 * Lets somebody choose the password of an account made for them, and signs them in with it.
 * Checking the link signs out whoever was there and then loads the consent questions. Submitting
 * passes those questions first, then activates the account, signs in and moves on to the next
 * page. Errors on the way from activation to sign-in end in `#refuse`, which may lead to the login
 * page.
 */
import { observable } from "mobx";
import { observer } from "mobx-react-lite";
import { tellError } from "../../console/alerts/or_tell";
import { CheckedForm } from "../../console/elements/checked_form";
import { InputPassword } from "../../console/elements/input_password";
import { SubmitButton } from "../../console/elements/submit_button";
import { navService } from "../../console/navigation/nav_service";
import { defineScreen } from "../../console/screen";
import type { ApiError } from "../../core/api/api_error";
import { post } from "../../core/api/request";
import { SIGN_IN_ERRORS, type SignedInPerson } from "../../core/records/sign_in";
import { MIN_PASSWORD_LENGTH } from "../../core/shared/password_lengths";
import { ConsentStep } from "../consents/consent_step";
import { signIn } from "../requests/sign_in";
import { formPageStyles as styles } from "../shared/form_page";
import { LinkedPage, linkedPageFrame } from "../shared/linked_page";
import { PasswordLink } from "./password_link";
import { PasswordLinkPage } from "./password_link_page";

/** Somebody's school made an account for them: they choose its password, and are signed in. */
class ActivateOrgAccountController extends LinkedPage {
  /**
   * An address without a token gives "". The callback uses `#consents`, which is set up further
   * down, so it must not run before the fields are initialised.
   */
  readonly link = new PasswordLink(this.route.params.passwordToken ?? "", async () => {
    // Finished before the consents load, so that they are not loaded under the previous person's
    // session. `PasswordLink` also waits for this before it checks the token.
    await this.signOut("activate_org_account");
    this.#consents.load();
  });
  @observable accessor password = "";
  readonly #isOrgAdmin = this.route.params.accountType === "org_admin";
  /**
   * "org_admin" sets both flags, "district_admin" this one alone; any other account type counts as
   * a teacher.
   */
  readonly #isAdmin = this.#isOrgAdmin || this.route.params.accountType === "district_admin";
  /** Teachers answer for the parents' consent once they have a class. */
  readonly #consents = new ConsentStep(undefined, !this.#isAdmin);

  setPassword = (password: string): void => {
    this.password = password;
  };

  activateOrgAccount = async (): Promise<void> => {
    // If the consent step is not passed, nothing is sent and the page stays. The `catch` covers
    // `#activate`, not the consent step.
    if (await this.#consents.pass()) await this.#activate().catch((error) => this.#refuse(error));
  };

  async #activate(): Promise<void> {
    // At most one of the two admin flags is "1": for a district admin `#isAdmin` is true and
    // `#isOrgAdmin` false, so the second is sent. For a teacher both are undefined.
    const params = {
      password_token: this.link.token,
      new_password: this.password,
      is_org_admin: this.#isOrgAdmin ? "1" : undefined,
      is_district_admin: this.#isAdmin && !this.#isOrgAdmin ? "1" : undefined,
      data_protection_requirements: this.#consents.accepted,
    };
    const path = "/api/auth/activate_org_account";
    const { user } = await post<{ user: SignedInPerson }>(path, params);
    // Both kinds of admin sign in under the role "org_admin"; the difference between them matters
    // to the activation request alone.
    await signIn(user, this.#isAdmin ? "org_admin" : "teacher", () => {
      const next = this.#isAdmin
        ? navService.goToAccountHome()
        : navService.goToPath("/org/download_app", true);
      // The link has ended, and signs out whoever goes back to it.
      next.replace();
    });
  }

  /** There is nothing left to activate, so they go and sign in. */
  #refuse(error: unknown): void {
    // The type admits undefined so that `includes` can be asked about an error without a code,
    // which then matches neither entry.
    const codes: (number | undefined)[] = [
      SIGN_IN_ERRORS.alreadyActivated,
      SIGN_IN_ERRORS.invalidPasswordToken,
    ];
    // An aborted signal means the screen was left, and then nobody is moved to the login page.
    if (codes.includes((error as ApiError).code) && !this.signal.aborted) {
      const role = this.#isAdmin ? "org_admin" : "teacher";
      navService.goToPath("/login", false, { role, force_login: "signin" });
    }
    // Told for every error, also after moving to the login page. With other codes the person stays
    // on the form and can try again.
    void tellError(error);
  }
}

export default defineScreen(
  ActivateOrgAccountController,
  observer(function ActivateAccountScreen({ controller }) {
    return (
      <PasswordLinkPage
        link={controller.link}
        title="Activate your account"
        expiredTitle="Activation link expired"
        newLinkText="Request new link"
      >
        <p>Activate your account by providing the password you'd like to use to sign in to Kivora.</p>
        <CheckedForm className={styles.form} onSubmit={controller.activateOrgAccount}>
          <InputPassword
            name="password"
            autoFocus
            aria-label="Enter new password"
            placeholder="Enter new password"
            errorMessage={`Please enter a new password of at least ${MIN_PASSWORD_LENGTH} characters.`}
            value={controller.password}
            onChange={controller.setPassword}
          />
          <SubmitButton>Activate account</SubmitButton>
        </CheckedForm>
      </PasswordLinkPage>
    );
  }),
  { frame: () => linkedPageFrame() },
);
