/*
 * Signs somebody in for one role, by password or through Google, and leads them on. Both ways run
 * as attempts of one shared SignInWork and bring a reply about the person, which goes to
 * handleAccountLogin, or to enterAsNewTeacher if Google's way has just made a teacher account.
 * Either hands the reply to signIn with a callback, and navigation and dialogs wait for that
 * callback. What the address asks for, such as an invitation or a destination, is read from the
 * controller.
 */
import { observable } from "mobx";
import { changeSession } from "../../console/account/account_session";
import { canRecordOrTell } from "../../console/device/can_record";
import { features } from "../../console/features";
import { classService } from "../../console/navigation/class_service";
import { navService } from "../../console/navigation/nav_service";
import { router } from "../../console/router/console_router";
import { confirmChild, connectAndShowChild } from "../../console/scan/connect_child";
import { trackingService } from "../../console/tracking/tracking_service";
import { accountStore } from "../../core/account/account_store";
import { getRoleDisplayName } from "../../core/account/roles";
import { flagStore } from "../../core/flags/flag_store";
import type { SignedInPerson } from "../../core/records/sign_in";
import { trackScreenEvent } from "../../core/tracking/analytics";
import { tell } from "../../design/dialogs/ask";
import { emailNotificationService } from "../../console/navigation/email_notification_service";
import { ConsentStep } from "../consents/consent_step";
import { createAccountService } from "../requests/create_account_service";
import { signIn } from "../requests/sign_in";
import { askPassword } from "../shared/ask_password";
import { signInWithGoogleToken } from "../shared/google_sign_in";
import { SignInWork } from "../shared/sign_in_work";
import { welcomeTeacher } from "./library_modal";
import type { LoginController, LoginRole } from "./login_controller";
import { scannedChild, type Scan } from "./scanned_child";

const TO_ACCOUNT = "Please sign in to your Kivora account";

/** The forms of the sign-in page for one role. */
export class RoleSignIn {
  readonly role: LoginRole;
  /**
   * One object for all ways to sign in, so the buttons can disable one another while any of them
   * is busy.
   */
  readonly work = new SignInWork();
  /** Before a new account, to which Google's button may lead from both forms. */
  readonly consents: ConsentStep;
  readonly signInFormData: { email: string; password: string };

  constructor(readonly page: LoginController) {
    // The assertion checks nothing at run time. A role must be chosen before this is made, and
    // LoginScreen sees to that by drawing the forms only when the controller has one.
    this.role = page.role!;
    this.consents = new ConsentStep(this.role);
    this.signInFormData = observable({ email: page.knownEmail, password: "" });
  }

  /** Once the forms stand. */
  start = (): void => {
    const { itemAction } = this;
    // The consents are loaded ahead because clickedGoogleLogin has to pass them before it asks
    // Google. The page view is counted for signing in only, and only with an action to name.
    if (this.page.isSignUp) this.consents.load();
    else if (itemAction) trackingService.trackCustomPageView(`/login/item_action/${itemAction}`, true);
    // Stays after the load, as on the sign-up form this call goes straight to the consents.
    if (this.page.opensGoogle) void this.clickedGoogleLogin();
  };

  get name(): string {
    return getRoleDisplayName(this.role);
  }

  /** What somebody wants to do with a post of which a mail has told them. */
  get itemAction(): string | null | undefined {
    // An action of the service wins. If it is null or undefined, a mail address in the page gives
    // "feed", and without one the result is falsy and no reason is shown.
    return emailNotificationService?.loginAction ?? (this.page.mailAddress && "feed");
  }

  /** Why somebody has to sign in. */
  get reason(): { target: string; details?: string } | undefined {
    const { page } = this;
    // The first match wins, so the particular destinations come before the general sentence at the
    // end.
    if (page.leadsTo("/ambassadors/apply/application")) {
      return {
        target: `${TO_ACCOUNT} to apply to the Kivora Ambassador Program.`,
        details: "An active Kivora account is required to become a Kivora Ambassador.",
      };
    }
    if (page.leadsTo("/ambassadors/training"))
      return { target: `${TO_ACCOUNT} to start your ambassador training.` };
    // With "feed" as the action this gives "Please sign in to your Kivora account." A destination
    // with a share_token gets no reason, even if there is an action.
    return this.itemAction && !page.leadsTo("share_token") ? { target: `${TO_ACCOUNT}.` } : undefined;
  }

  /** Goes with the events of this page. */
  get trackingProperties() {
    return { screen: "LoginScreen", role: this.role };
  }

  /** How visitors of the public library become teachers here. */
  trackPublicLibrary(event: string): void {
    // The check sits here so that callers can report each step without asking where the visitor
    // came from.
    if (!this.page.isFromPublicLibrary) return;
    trackingService.trackGenericEvent("public_library_link", event);
  }

  goToSignUp = (): void => {
    if (this.page.canSignUp) {
      const { email } = this.signInFormData;
      // Keeps the other parameters, such as continueUrl, so the destination survives the switch.
      // The typed email goes along because the new address starts the page anew; the password
      // stays out of it.
      router.location.setSearch({ ...router.location.search, signup: "true", email });
      return;
    }
    // Reached only when the controller rules out signing up here. A false answer ends the matter,
    // so the hint about the Android app is left for browsers that pass this check.
    const canRecord = canRecordOrTell(
      "Family account creation is not supported on the mobile site. Please use the Kivora app for iOS instead.",
      "Family account creation is not supported in this browser. Please use the latest versions of Chrome or Firefox instead.",
    );
    if (!canRecord) return;
    void tell({
      title: "Download Kivora App!",
      message:
        "Family account creation is not supported on the mobile site. Please use the Kivora app for Android instead.",
    });
  };

  clickedLogin = (): void => {
    this.trackPublicLibrary("teacher_sign_in_clicked");
    void this.work.attempt("signIn", () => this.signInWithPassword(this.signInFormData));
  };

  async signInWithPassword(typed: { email: string; password: string }): Promise<void> {
    const { page, role } = this;
    // If this rejects, neither the event nor the sign-in follows, and the rejection goes to the
    // caller. The event thus counts accepted passwords only.
    const reply = await askPassword(page, typed, role);
    trackScreenEvent("successfulLogin", "LoginScreen", { role });
    await this.handleAccountLogin(reply);
  }

  clickedGoogleLogin = (): Promise<void> =>
    this.work.attempt("google", async () => {
      if (this.page.isSignUp) {
        // The consents come before Google, so a refusal ends the attempt before any token is
        // requested. Each way out without a reply calls stop: here, without a token, and in
        // #useGoogleToken.
        if (!(await this.consents.pass())) return this.work.stop();
        this.trackPublicLibrary("teacher_sign_up_google_clicked");
      }
      const idToken = await createAccountService.signInWithGoogle();
      if (idToken) await this.#useGoogleToken(idToken);
      else this.work.stop();
    });

  /**
   * Takes a token that the button itself delivers, so nothing is asked of Google again. The
   * consents aren't passed beforehand as in clickedGoogleLogin, but go along to
   * signInWithGoogleToken.
   */
  takeGoogleToken = (idToken: string): void => {
    void this.work.attempt("google", () => this.#useGoogleToken(idToken));
  };

  async #useGoogleToken(idToken: string): Promise<void> {
    const { page, role } = this;
    const is_co_admin_sign_up = page.leadsTo("accept_coadmin_invitation");
    // The launch parameters are spread last and win over a field of the same name. On the sign-in
    // form is_sign_in is true for an ordinary destination, but false for one that contains
    // accept_coteacher_invitation.
    const reply = await signInWithGoogleToken(
      idToken,
      {
        role,
        classes: true,
        create_sample_class: false,
        is_co_admin_sign_up,
        // The invited may begin a new account from either form.
        is_sign_in: !page.isSignUp && !page.leadsTo("accept_"),
        ...page.launchParams,
      },
      this.consents,
      { signal: page.signal },
    );
    // Only a new teacher without a co-administrator's invitation gets the teacher's beginning. A
    // new parent account, for example, has is_new_account set and still takes the last branch.
    if (!reply) {
      this.work.stop();
    } else if (reply.is_new_account && role === "teacher" && !is_co_admin_sign_up) {
      this.trackPublicLibrary("teacher_sign_up_google_success");
      await this.enterAsNewTeacher(reply);
    } else {
      this.trackPublicLibrary("teacher_sign_in_google_success");
      await this.handleAccountLogin(reply);
    }
  }

  /** An invitation to somebody's class is accepted first. All others begin with a class of their own. */
  async enterAsNewTeacher(reply: SignedInPerson): Promise<void> {
    // handleAccountLogin follows the address to the invitation, whereas #beginAsTeacher would lead
    // past it to the library or the home page.
    if (this.page.leadsTo("accept_coteacher_invitation")) await this.handleAccountLogin(reply);
    else await signIn(reply, "teacher", () => this.#beginAsTeacher());
  }

  #beginAsTeacher(): void {
    changeSession({ isNewTeacherAccount: true });
    // Read once, so that the modal and the destination below can't disagree.
    const beginsInLibrary = flagStore.isOn("use-activity-library-new-teacher-experience");
    features.openNewClassModal(beginsInLibrary);
    if (beginsInLibrary) {
      trackScreenEvent("CreateTeacherAccountGoToLibrary", "LoginScreen");
      classService.openActivityLibraryPage(true);
    } else {
      navService.goToAccountHome().replace();
    }
  }

  handleAccountLogin(reply: SignedInPerson): Promise<void> {
    // Settled before the callback, in which leaveSignedIn moves away from this page.
    const isInvited = this.page.leadsTo("accept_");
    // The sign-in forgets what was done before it.
    const scan = scannedChild.take();
    // take has emptied the store, so a child is offered once at most, and a scan older than ten
    // minutes comes back as undefined. In the callback the page is left first, so that the offer
    // and the welcome follow the move.
    return signIn(reply, this.role, () => {
      this.page.leaveSignedIn();
      if (scan) void offerChild(scan);
      // An invitation waits for its answer.
      if (this.role === "teacher" && !isInvited) welcomeTeacher();
    });
  }
}

/**
 * Nothing is left to ask of a new account, which comes with the child, nor where somebody scans the sheet each time. And
 * children who try the sheet that they take home are nobody's family.
 */
async function offerChild({ child, name }: Scan): Promise<void> {
  // Goes by the account that is now signed in, not by the role chosen on the form.
  if (accountStore.currentRole === "student" || accountStore.canAccessToChild(child.child_id)) return;
  // Any answer other than "confirm" leaves the child unconnected.
  if ((await confirmChild(name)) === "confirm") await connectAndShowChild(child);
}
