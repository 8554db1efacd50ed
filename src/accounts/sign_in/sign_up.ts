/*
 * Creates an account for the role chosen on the sign-in page and then signs its owner in. `create`
 * goes from the consents to the request for that role, and a refusal because the email address is
 * in use turns into a sign-in with the same values. A parent has to scan a family code first: the
 * scanner passes it to `#readFamilyCode`, and the child confirmed there is kept in `child`, whose
 * fields go into the later request. Role, consents, busy state and abort signal are shared through
 * `forms`.
 */
import { observableRef } from "mobx";
import { features } from "../../console/features";
import { errorWords } from "../../console/alerts/or_tell";
import { setSiteError } from "../../console/alerts/page_notices";
import { router } from "../../console/router/console_router";
import { type FamilyCode, readFamilyCode, type ScannedChild } from "../../console/scan/connect_child";
import { OutdatedError, type ApiError } from "../../core/api/api_error";
import { post } from "../../core/api/request";
import { loggingService } from "../../core/logging/logging_service";
import { SIGN_IN_ERRORS, type SignedInPerson } from "../../core/records/sign_in";
import { trackScreenEvent } from "../../core/tracking/analytics";
import { ask } from "../../design/dialogs/ask";
import { createAccountService } from "../requests/create_account_service";
import { loginService } from "../requests/login_service";
import { CodeScanner } from "../shared/code_scanner";
import { openOwnAddress } from "../shared/open_own_address";
import { SignUpForm } from "../shared/sign_up_form";
import type { RoleSignIn } from "./role_sign_in";
import { scannedChild } from "./scanned_child";

/** The new account of the sign-in page: of a teacher, a school's administrator, or a family member with a code. */
export class SignUp {
  readonly form: SignUpForm;
  readonly scanner = new CodeScanner((code) => this.#readFamilyCode(code));
  /**
   * Replaced as a whole and not changed in place, since only the reference is observed. It stays
   * null until a scanned child is confirmed.
   */
  @observableRef accessor child: ScannedChild | null = null;

  constructor(readonly forms: RoleSignIn) {
    this.form = new SignUpForm({ email: forms.page.givenEmail });
  }

  /**
   * Turns false as soon as `child` is set, and with it the scanner gives way to the form.
   */
  get needsCode(): boolean {
    return this.forms.role === "parent" && !this.child;
  }

  /** With what was typed here. */
  backToSignIn = (): void => {
    const { location } = router;
    // Takes the two parameters out and keeps the rest. The typed address is set last, so it
    // replaces an `email` that was there before.
    const { signup: _, force_login: __, ...search } = location.search;
    location.setSearch({ ...search, email: this.form.values.email });
  };

  create = (): Promise<void> => this.forms.work.attempt("signUp", () => this.#create());

  /** The page asks for the consents, the service for the names; both may say no. */
  async #create(): Promise<void> {
    this.forms.trackPublicLibrary("teacher_sign_up_clicked");
    // Nothing is sent before the consents are given. A refusal throws no error, so the work is
    // stopped by hand.
    if (!(await this.forms.consents.pass())) {
      this.forms.work.stop();
      return;
    }
    // Later spreads win: a launch parameter with the same name as a form field replaces it.
    // Spreading a `child` of null adds nothing.
    const params = {
      ...this.form.params,
      ...this.child,
      ...this.forms.page.launchParams,
      data_protection_requirements: this.forms.consents.accepted,
    };
    try {
      await this.#createFor(params);
    } catch (error) {
      // Other failures go on to the attempt in `create`, as do errors without a code.
      if ((error as ApiError).code !== SIGN_IN_ERRORS.emailInUse) throw error;
      await this.#signInInstead(params, error);
    }
  }

  async #createFor(params: Record<string, string | undefined> & { email: string; password: string }) {
    const { forms } = this;
    const options = { signal: forms.page.signal };
    if (forms.role === "teacher") {
      const signup_source = forms.page.isFromPublicLibrary ? "public_library" : undefined;
      const reply = await createAccountService.asyncCreateTeacherAccount(
        { ...params, sample_class: "0", signup_source },
        options,
      );
      forms.trackPublicLibrary("teacher_sign_up_success");
      await forms.enterAsNewTeacher(reply);
    } else if (forms.role === "org_admin") {
      const reply = await post<SignedInPerson>("/api/person/org_admin/create", params, options);
      await forms.handleAccountLogin(reply);
    } else {
      // The reply isn't used here, so the parent is signed in with the same password afterwards,
      // which needs the account to exist already.
      await post("/api/person/parent/create", params, options);
      trackScreenEvent("createdParentAccount", "LoginScreen");
      loggingService.info("family_invite_qr: old_qr_acct_created", {});
      await forms.signInWithPassword({ email: params.email, password: params.password });
      features.openNewFamilyModal();
    }
  }

  /** Somebody forgot that they have an account, but not its password. */
  async #signInInstead(params: { email: string; password: string }, refusal: unknown): Promise<void> {
    let reply: SignedInPerson;
    try {
      reply = await loginService.loginUser({ ...params }, { signal: this.forms.page.signal });
    } catch (error) {
      // Any other failure of this second try ends in the dialog, which shows the words of the
      // first refusal and not of this one.
      if (error instanceof OutdatedError) throw error;
      // Stopped before the question, so that the form isn't busy while the dialog waits for an
      // answer.
      this.forms.work.stop();
      const { error_title: title, error_message: message } = errorWords(refusal);
      if (await ask({ title, message, ok: "Sign In", tone: "NEUTRAL" })) this.backToSignIn();
      return;
    }
    await this.forms.handleAccountLogin(reply);
  }

  async #readFamilyCode(qr_code: string): Promise<void> {
    setSiteError(null);
    loggingService.info("family_invite_qr: old_qr_scanned", {});
    let reply: FamilyCode;
    try {
      reply = await readFamilyCode(qr_code, this.forms.page.launchParams);
    } catch (error) {
      loggingService.info("family_invite_qr: old_qr_scan_failed", {});
      setSiteError(errorWords(error).error_message ?? null);
      return;
    }
    // Only a code that names a student leads to the form. One for a class alone opens its
    // invitation and leaves `child` as it was.
    if (reply.student) await this.#confirmChild(qr_code, reply.class.class_id, reply.student);
    else openOwnAddress(reply.class.invite_url);
  }

  async #confirmChild(
    qr_code: string,
    class_id: string,
    { display_name, person_id }: NonNullable<FamilyCode["student"]>,
  ) {
    trackScreenEvent("parentQRCodeScanned", "LoginScreen");
    const isTheirs = await ask({
      title: `Connect to ${display_name}?`,
      message: `If ${display_name} is correct, please create an account to access their journal.`,
      ok: "Create Account",
      tone: "SUCCESS",
    });
    loggingService.info(`family_invite_qr: old_qr_${isTheirs ? "confirmed" : "declined"}`, {});
    // `child` is still unset then, so the page goes on asking for a code.
    if (!isTheirs) return;
    this.child = { qr_code, class_id, child_id: person_id };
    scannedChild.keep({ child: this.child, name: display_name });
  }
}
