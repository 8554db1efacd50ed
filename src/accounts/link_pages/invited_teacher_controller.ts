/*
 * Gives a teacher who follows a colleague's link an account and signs them in. The start ends
 * another person's session where the link names an invited one, loads the consents and fills the
 * form from the invitation. The form, the Google sign-in and the button drawn by Google all pass
 * through `#createAccount`, which asks for the consents first, and end in `#finish`, which signs
 * in and goes home. A shared activity is kept for the new account, or travels in the sign-in
 * address for those who have one.
 */
import { computed, observable, observableRef, runInAction } from "mobx";
import { changeSession } from "../../console/account/account_session";
import { signOut } from "../../console/account/sign_out";
import { keepSignupActivity } from "../../console/account/signup_activity";
import { accountStore } from "../../core/account/account_store";
import { orTell } from "../../console/alerts/or_tell";
import { features } from "../../console/features";
import { navService } from "../../console/navigation/nav_service";
import { ScreenController } from "../../console/screen";
import { setSiteError } from "../../console/alerts/page_notices";
import { trackingService } from "../../console/tracking/tracking_service";
import { get } from "../../core/api/request";
import type { Activity } from "../../core/records/activity";
import type { SignedInPerson } from "../../core/records/sign_in";
import { MIN_PASSWORD_LENGTH } from "../../core/shared/password_lengths";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import { validateEmail } from "../../core/shared/validate_email";
import { ConsentStep } from "../consents/consent_step";
import { createAccountService } from "../requests/create_account_service";
import { signIn } from "../requests/sign_in";
import { signInWithGoogleToken } from "../shared/google_sign_in";
import { SignUpForm, type SignUpField } from "../shared/sign_up_form";

/** Fields of those who weren't invited themselves, but only got the link, are absent. */
interface InviteInfo {
  external_email?: string;
  external_first_name?: string;
  external_last_name?: string;
  inviter_name?: string;
  inviter_first_name?: string;
  inviter_profile_url?: string;
  /** The activity that the link shares. */
  prompt?: Activity;
}

/** A teacher follows the invitation of another one, and gets an account. */
export class InvitedByTeacherAccountCreateController extends ScreenController {
  /**
   * Null until the request has ended. After a failure it is an empty object, so null means waiting
   * and nothing else.
   */
  @observableRef accessor invite: InviteInfo | null = null;
  readonly form = new SignUpForm();
  /**
   * One runner for all the ways to sign up, so that they can't start beside each other.
   */
  readonly signingUp = new OneAtATime();
  /** Marks no field before somebody has typed there. */
  readonly #touched = observable(new Set<SignUpField>());
  readonly #consents = new ConsentStep();

  override start(): void {
    void this.#begin();
  }

  async #begin(): Promise<void> {
    const { inviteId, externalId, promptId, shareToken } = this.route.params;
    // The invitation is for somebody else than the owner of the device.
    if (accountStore.isLoggedIn() && inviteId && externalId) {
      // Awaited, so that the consents, the tracking and the request below belong to the time after
      // the old session. A link without both ids leaves the session alone.
      await signOut({ reason: "invited by teacher" });
    }
    this.#consents.load();
    trackingService.trackInviteClick(inviteId, externalId);
    this.#trackPageView("view_page");
    const params = {
      invite_id: inviteId,
      external_id: externalId,
      prompt_id: promptId,
      share_token: shareToken,
    };
    // A failed request still opens the form, only with empty fields: the invitation fills it in
    // but isn't needed to sign up.
    const invite =
      (await orTell(get<InviteInfo>("/api/invite/teacher/create_account/get_info", params))) ?? {};
    const { external_first_name = "", external_last_name = "", external_email = "" } = invite;
    // Sets the form directly and not through `setField`, so the filled-in fields don't count as
    // touched and show no errors. The action lets observers see the invitation and its names
    // together.
    runInAction(() => {
      this.invite = invite;
      this.form.set("first_name", external_first_name);
      this.form.set("last_name", external_last_name);
      this.form.set("email", external_email);
    });
  }

  #trackPageView(event: "view_page" | "sign_up"): void {
    // An invitation that shares an activity is counted apart: its sign-up is tracked as
    // "/try_kivora/activity/sign_up", one without as "/try_kivora/generic/sign_up".
    const kind = this.route.params.promptId ? "activity" : "generic";
    trackingService.trackCustomPageView(`/try_kivora/${kind}/${event}`);
  }

  /** For those who have an account: it leads to the shared activity, too. */
  get signInAddress(): string {
    const { promptId, shareToken } = this.route.params;
    // Each part is encoded for the path, and the whole once more as a parameter. A token "a/b"
    // becomes "a%2Fb" and then "a%252Fb", so its slash is still no separator after the login has
    // decoded the parameter once.
    const activity = `/activity/${encodeURIComponent(promptId ?? "")}/share_token/${encodeURIComponent(shareToken ?? "")}`;
    // Before the invitation has loaded, or if it brought no activity, the address leads to the
    // plain login.
    const isShared = this.invite?.prompt && promptId && shareToken;
    return `#/login?role=teacher${isShared ? `&continueUrl=${encodeURIComponent(activity)}` : ""}`;
  }

  /* The form */

  setField(field: SignUpField, value: string): void {
    runInAction(() => {
      this.#touched.add(field);
      this.form.set(field, value);
      // A new password makes the old confirmation worthless, so it is emptied. Its mark goes too,
      // or the empty field would at once be shown as a mismatch.
      if (field !== "password") return;
      this.form.set("password_confirmation", "");
      this.#touched.delete("password_confirmation");
    });
  }

  @computed get hasEmailError(): boolean {
    return this.#touched.has("email") && !validateEmail(this.form.values.email.trim());
  }

  @computed get hasPasswordError(): boolean {
    return this.#touched.has("password") && this.form.values.password.length < MIN_PASSWORD_LENGTH;
  }

  @computed get hasPasswordConfirmError(): boolean {
    const { password, password_confirmation } = this.form.values;
    return this.#touched.has("password_confirmation") && password_confirmation !== password;
  }

  @computed get canSignUp(): boolean {
    const { email, password, password_confirmation } = this.form.values;
    // Untouched fields report no error even when they are empty, so the return below asks for all
    // three values as well.
    const hasError = this.hasEmailError || this.hasPasswordError || this.hasPasswordConfirmError;
    return Boolean(email && password && password_confirmation) && !hasError;
  }

  /* The account */

  signUp = (): Promise<void> =>
    this.#createAccount(async () => {
      this.#trackPageView("sign_up");
      const params = {
        ...this.form.params,
        sample_class: "0",
        invite_id: this.route.params.inviteId,
        signup_source: "is_teachers_invite_teachers_signup",
        data_protection_requirements: this.#consents.accepted,
      };
      const options = { signal: this.signal };
      const reply = await createAccountService.asyncCreateTeacherAccount(params, options);
      // This way always makes a new account, whereas the Google reply has to say whether it did.
      await this.#finish(reply, true);
    });

  signUpWithGoogle = (): Promise<void> => {
    this.#trackPageView("sign_up");
    return this.#createAccount(async () => {
      const token = await createAccountService.signInWithGoogle();
      // Without a token there is nobody to sign in, and the attempt ends without a message.
      if (token) await this.#signInWithGoogle(token);
    });
  };

  /** Google drew the button itself, and tells who pressed it. */
  takeGoogleToken = (token: string): void => {
    this.#trackPageView("sign_up");
    void this.#createAccount(() => this.#signInWithGoogle(token));
  };

  async #signInWithGoogle(token: string): Promise<void> {
    // Takes away the error of an earlier attempt before the next one starts.
    setSiteError(null);
    const params = {
      role: "teacher",
      classes: true,
      create_sample_class: false,
      invite_id: this.route.params.inviteId,
      is_teacher_invite_teacher_signup: true,
    };
    const { signal } = this;
    const reply = await signInWithGoogleToken(token, params, this.#consents, { signal });
    // The Google account may already have one here. Then it is a plain sign-in, and the steps for
    // new accounts are skipped.
    if (reply) await this.#finish(reply, reply.is_new_account);
  }

  #createAccount(create: () => Promise<void>): Promise<void> {
    return this.signingUp.run(async () => {
      // `create` isn't called before the consents have passed, so a refusal sends nothing.
      // `orTell` covers the creation and the sign-in after it.
      if (await this.#consents.pass()) await orTell(create());
    });
  }

  #finish(reply: SignedInPerson, isNewAccount: boolean): Promise<void> {
    const { promptId, shareToken } = this.route.params;
    // The callback marks the session and opens the dialog for a new class before it goes home. If
    // the screen has been left meanwhile, only the navigation is dropped.
    return signIn(reply, "teacher", () => {
      if (isNewAccount) {
        changeSession({ isNewTeacherAccount: true });
        features.openNewClassModal();
      }
      // Their first class offers it.
      if (this.invite?.prompt && promptId && shareToken) keepSignupActivity({ promptId, shareToken });
      // Replaces the entry, so that the way back doesn't lead to the form of an account that
      // exists by now.
      if (!this.signal.aborted) navService.goToAccountHome().replace();
    });
  }
}
