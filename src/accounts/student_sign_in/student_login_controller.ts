/*
 * Runs the student sign-in page, by class code, QR code, password, Google or a new account, and
 * joins accounts to classes. `pageState` says which form is on view and is changed through
 * `#setPageState`. Two ways lead out: `#handleAccountLogin` signs in and leaves, while `#join`
 * asks for confirmation, signs in where needed, joins the class of `#classJoinCode` and then
 * leaves. `#pendingSignInReply` carries an accepted sign-in over to the form that asks for a class
 * code.
 */
import { observable, runInAction } from "mobx";
import { loadDashboard } from "../../console/account/dashboard";
import { switchRoles } from "../../console/account/switch_account";
import { accountStore } from "../../core/account/account_store";
import type { LoginResponse } from "../../console/account/sign_in";
import { errorWords, tellError } from "../../console/alerts/or_tell";
import { getStudentHomePath } from "../../console/navigation/account_home";
import { navService } from "../../console/navigation/nav_service";
import { setSiteError } from "../../console/alerts/page_notices";
import { ApiError } from "../../core/api/api_error";
import { post } from "../../core/api/request";
import { flagStore } from "../../core/flags/flag_store";
import { SIGN_IN_ERRORS, type SignedInClass, type SignedInPerson } from "../../core/records/sign_in";
import { ask, tell } from "../../design/dialogs/ask";
import type { TextKey } from "../../strings";
import { ConsentStep } from "../consents/consent_step";
import { createAccountService } from "../requests/create_account_service";
import { loginService } from "../requests/login_service";
import { signIn } from "../requests/sign_in";
import { askPassword } from "../shared/ask_password";
import { CodeScanner } from "../shared/code_scanner";
import { confirmJoining } from "../shared/confirm_joining";
import { openContinuePath } from "../shared/continue_path";
import { signInWithGoogleToken } from "../shared/google_sign_in";
import { SignInController } from "../shared/sign_in_controller";
import { SignInWork } from "../shared/sign_in_work";
import { SignUpForm } from "../shared/sign_up_form";

type PageState =
  | "sign_in"
  /** A code to join a class with an account of one's own, which the student doesn't have yet. */
  | "new_email"
  /** Signed in, but a member of no class. */
  | "connect_class";

export const TITLES: Record<PageState, { title: TextKey; windowTitle: TextKey }> = {
  sign_in: { title: "signIn:studentSignIn", windowTitle: "signIn:pageTitle.signIn.student" },
  new_email: { title: "signIn:createAccount.student", windowTitle: "signIn:pageTitle.signUp.student" },
  connect_class: { title: "signIn:enterClassCode", windowTitle: "signIn:pageTitle.joinClassStudent" },
};

/** The fields that take the focus when something else sent the student there. */
export const PASSWORD_ID = "student_sign_in_password_v2";

/** Students sign in with their class's code, or with an account of their own, and join classes with it. */
export class StudentLoginController extends SignInController {
  readonly work = new SignInWork();
  @observable accessor pageState: PageState = "sign_in";
  readonly signInFormData = observable({ email: this.knownEmail, password: "" });
  readonly inputData = observable({ classCode: "", classCodeGoogle: "" });
  @observable accessor signUpForm = new SignUpForm({ email: this.givenEmail });
  readonly scanner = new CodeScanner((code) => this.#signInWithQRCode(code));
  readonly #consents = new ConsentStep("student");
  /**
   * Set when the class code box was given a join code, or from the form that asks for a class.
   * Once it is set, a Google sign-in goes on to `#join`.
   */
  #classJoinCode = "";
  /** The next sign-in with a password is for joining that class. */
  #joinsAfterSignIn = false;
  /**
   * Both ways to "connect_class" set this first, and `clickedConnectClass` relies on that.
   */
  #pendingSignInReply: SignedInPerson | null = null;

  override start(): void {
    super.start();
    this.#setPageState("sign_in");
    const { openGoogleAuth } = this.route.params;
    // Somebody signed in who is adding another account stays on the page, but Google doesn't open
    // by itself for them.
    if (accountStore.isLoggedIn()) {
      if (!this.isAddingAccount) navService.goToAccountHome().replace();
    } else if (openGoogleAuth) {
      void this.clickedGoogleLogin();
    }
  }

  protected override flagsCame(): void {
    // Undefined means that the flag isn't known yet, which mustn't count as off, or students would
    // be sent away too early.
    const isKnown = flagStore.value("bts-student-login-flow-v-2") !== undefined;
    if (isKnown && !flagStore.isOn("bts-student-login-flow-v-2")) navService.goToPath("/login");
  }

  /**
   * Each change of form also closes the scanner and ends the running work, so the new form starts
   * with its buttons free. An attempt that calls this has nothing more to do and returns.
   */
  #setPageState(pageState: PageState): void {
    this.scanner.hide();
    this.pageState = pageState;
    this.work.stop();
  }

  goBack = (): void => {
    // From the other two forms the first step back leads to the sign-in form, and only the next
    // one leaves the page.
    if (this.pageState === "sign_in") navService.goBack();
    else this.#setPageState("sign_in");
  };

  /* With the code of a class */

  clickedClassCodeLogin = (): void => {
    const class_code = this.inputData.classCode;
    // The trimmed code serves for this check alone; the request gets it as typed.
    if (!class_code.trim()) {
      void tell({ message: "Please enter a valid text student code." });
      return;
    }
    setSiteError(null);
    this.scanner.hide();
    void this.work.attempt("code", async () => {
      let reply: SignedInClass | SignedInPerson;
      try {
        reply = await loginService.loginClassCodeUser(
          { class_code, ...this.launchParams },
          { signal: this.signal },
        );
      } catch (error) {
        // A join code needs an account, so it is kept for later and the form for a new account
        // opens. Other errors are left to the attempt.
        if ((error as ApiError).code !== SIGN_IN_ERRORS.joinCodeInClassCodeBox) throw error;
        this.#classJoinCode = class_code;
        this.#setPageState("new_email");
        return;
      }
      await this.#handleAccountLogin(reply);
    });
  };

  async #signInWithQRCode(qr_code: string): Promise<void> {
    setSiteError(null);
    try {
      const params = { qr_code, ...this.launchParams };
      await this.#handleAccountLogin(await post<SignedInClass>("/api/auth/join_class/qr_code", params));
    } catch (error) {
      // Refusals by the service are shown on the page, while other errors, such as a fault in the
      // code, go on to the scanner's caller.
      if (error instanceof Error && !(error instanceof ApiError)) throw error;
      const { error_message, error_title } = errorWords(error);
      setSiteError(error_message ?? error_title ?? null);
    }
  }

  /* With an account */

  clickedStudentLogin = (): void => {
    void this.work.attempt("signIn", async () => {
      const reply = await askPassword(this, this.signInFormData, "student");
      const { attends_ids = [], archived_attends_ids = [] } = reply.person;
      // In the holidays all classes may have ended, and what was made there is still theirs.
      const hasClass = attends_ids.length + archived_attends_ids.length > 0;
      // With no current class and one archived class the sum is 1, so `hasClass` is true.
      // `#lacksClass` looks at current classes only and may still ask for a code. Both checks come
      // before the join, so an account without a class sees the form with the code filled in.
      if (!hasClass || this.#lacksClass(reply)) this.#askForClass(reply);
      else if (this.#joinsAfterSignIn) await this.#join(reply);
      else await this.#handleAccountLogin(reply);
    });
  };

  clickedCreateStudentAccount = (): void => {
    const { params } = this.signUpForm;
    void this.work.attempt("signUp", async () => {
      try {
        // The join code comes last, so that no launch parameter can replace it. As it goes along
        // with the new account, the sign-in below needs no `#join`.
        const account = { ...params, ...this.launchParams, join_code: this.#classJoinCode };
        await createAccountService.createStudent(account);
      } catch (error) {
        if ((error as ApiError).code !== SIGN_IN_ERRORS.emailInUse) throw error;
        await this.#signInExistingAccount(params);
        return;
      }
      await this.#handleAccountLogin(await askPassword(this, params, "student"));
    });
  };

  /** Somebody forgot that they have an account, but perhaps not its password. */
  async #signInExistingAccount(typed: { email: string; password: string }): Promise<void> {
    let reply: SignedInPerson;
    try {
      reply = await askPassword(this, typed, "student");
    } catch (error) {
      // Only a wrong password leads to the question. After other failures, such as a lost
      // connection, it would be misleading.
      if ((error as ApiError).code !== SIGN_IN_ERRORS.wrongPassword) throw error;
      this.work.stop();
      const returns = await ask({
        title: "An account with this email address already exists",
        message: "Please enter your password to sign in to your Kivora account.",
        ok: "Ok",
        tone: "NEUTRAL",
      });
      if (returns) this.#returnWith(typed.email);
      return;
    }
    await this.#join(reply);
  }

  #returnWith(email: string): void {
    // Both changes in one action, so that observers don't see the new address with the old code.
    runInAction(() => {
      Object.assign(this.signInFormData, { email, password: "" });
      this.inputData.classCode = "";
    });
    // Makes the next sign-in with a password go on to `#join` with the code kept earlier.
    this.#joinsAfterSignIn = true;
    this.#setPageState("sign_in");
    // The password field is drawn only after the change of form, so the focus waits for the next
    // task.
    setTimeout(() => document.getElementById(PASSWORD_ID)?.focus());
  }

  clickedGoogleLogin = (): Promise<void> =>
    this.work.attempt("google", async () => {
      const idToken = await createAccountService.signInWithGoogle();
      // No token means that there is nothing to sign in with, and the attempt ends without a
      // message.
      if (idToken) await this.#useGoogleToken(idToken);
      else this.work.stop();
    });

  takeGoogleToken = (idToken: string): void => {
    void this.work.attempt("google", () => this.#useGoogleToken(idToken));
  };

  async #useGoogleToken(idToken: string): Promise<void> {
    const params = {
      role: "student",
      classes: true,
      create_sample_class: false,
      // With the code of a class, new students come.
      is_sign_in: !this.#classJoinCode,
      ...this.launchParams,
    };
    // A missing reply just ends the work. After that a kept join code comes first, since it
    // already answers which class is meant; only without one may the student be asked.
    const reply = await signInWithGoogleToken(idToken, params, this.#consents, { signal: this.signal });
    if (!reply) this.work.stop();
    else if (this.#classJoinCode) await this.#join(reply);
    else if (reply.is_new_account || this.#lacksClass(reply)) this.#askForClass(reply);
    else await this.#handleAccountLogin(reply);
  }

  /* Classes */

  /** A learning platform leads to an activity of one class, which nobody else can open. */
  #lacksClass({ person: { attends_ids } }: SignedInPerson): boolean {
    // A path of "/lti/activities/class/a%20b/7" yields "a%20b", which is compared as "a b". Other
    // paths yield undefined, and then no class is lacking. An account without a list of classes
    // lacks the wanted one.
    const [, wanted] = /^\/lti\/activities\/class\/([^/]+)/.exec(this.continuePath?.path ?? "") ?? [];
    return wanted !== undefined && !attends_ids?.includes(decodeURIComponent(wanted));
  }

  #askForClass(reply: SignedInPerson): void {
    this.#pendingSignInReply = reply;
    // A code that was typed before needn't be typed again.
    this.inputData.classCodeGoogle = this.#classJoinCode;
    this.#setPageState("connect_class");
  }

  clickedConnectClass = (): void => {
    const code = this.inputData.classCodeGoogle;
    if (!code.trim()) return;
    void this.work.attempt("join", async () => {
      // Replaces the earlier code, so a mistyped one can be corrected here.
      this.#classJoinCode = code;
      await this.#join(this.#pendingSignInReply!);
    });
  };

  async #join(reply: SignedInPerson): Promise<void> {
    // Kept here, too, because a failed join may lead back to the form for the code, whose button
    // needs the reply again.
    this.#pendingSignInReply = reply;
    const { display_name = "", roles } = reply.person;
    if (!(await confirmJoining(display_name, roles))) {
      this.work.stop();
      return;
    }
    // After a mistyped code they are signed in already.
    if (accountStore.personId === reply.person.person_id) await this.#joinClass();
    else await signIn(reply, "student", () => this.#joinClass());
  }

  /** Who can't join is signed in all the same, and reads why. */
  async #joinClass(): Promise<void> {
    // Stays true unless the request fails. Being a member already counts as success, but then no
    // class id is known.
    let isMember = true;
    let classId: string | undefined;
    try {
      const params = { join_code: this.#classJoinCode, ...this.launchParams };
      classId = (await loginService.joinClass(params)).class?.class_id;
    } catch (error) {
      isMember = (error as ApiError).code === SIGN_IN_ERRORS.alreadyMemberOfClass;
      if (!isMember) await tellError(error);
    }
    // A learning platform would lead to the class, and nowhere else could they type its code.
    if (!isMember && this.isLtiSession && !this.signal.aborted) {
      // This also ends the work, so that another code can be tried.
      this.#setPageState("connect_class");
      return;
    }
    // The class is theirs only once the dashboard says so.
    await loadDashboard().catch(() => null);
    // Checked after the waiting, so that nobody who has left meanwhile is pulled back.
    if (this.hasGoneElsewhere) return;
    // Until now they may have been a teacher or a parent only, and their pages show no student's class.
    if (isMember && accountStore.currentRole !== "student") await switchRoles("student");
    // The activity of the learning platform comes before the page of the class. Without a class
    // id, as after a failed join or for a member of old, the account's home opens.
    if (isMember && this.isLtiSession && this.continuePath) {
      openContinuePath(this.continuePath, this.launchParams);
    } else if (classId) {
      navService.goToPath(getStudentHomePath(accountStore.personId, classId), true).replace();
    } else {
      navService.goToAccountHome().replace();
    }
  }

  /* After the sign-in */

  #handleAccountLogin(reply: LoginResponse): Promise<void> {
    // The way out is handed over as a callback, so `signIn` decides when the page is left.
    return signIn(reply, "student", () => this.#leaveSignedIn());
  }

  #leaveSignedIn(): void {
    if (this.hasGoneElsewhere) return;
    const { brevolinref } = this.route.params;
    const { continuePath } = this;
    // A continue path wins over `brevolinref`, and the account's home is the last resort.
    if (continuePath) openContinuePath(continuePath, this.launchParams);
    else if (brevolinref) navService.goToContinueUrlOrAccountHome(undefined, brevolinref);
    else navService.goToAccountHome().replace();
  }
}
