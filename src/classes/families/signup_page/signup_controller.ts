/*
 * Takes a family member from a class's link to an account connected with one child, through the
 * steps child, account and waiting. choose sets the child, which the account step needs, as #link
 * reads it unchecked. Creating an account, signing in or using Google then brings a reply, which
 * the imported signIn takes; its callback mostly ends in #finish, which opens the console or shows
 * the waiting step. The account actions and goHome all pass through #attempt and share one work
 * object, so they exclude each other.
 */
import { observable, observableRef, runInAction } from "mobx";
import { loadDashboard, refreshDashboardInfo } from "../../../console/account/dashboard";
import { signOut } from "../../../console/account/sign_out";
import { setCurrentRole } from "../../../console/account/switch_account";
import { orTell } from "../../../console/alerts/or_tell";
import { accountStore } from "../../../core/account/account_store";
import {
  ConsentStep,
  createAccountService,
  loginService,
  signIn,
  signInWithGoogleToken,
  SignUpForm,
} from "../../../accounts";
import { navService } from "../../../console/navigation/nav_service";
import { ScreenController } from "../../../console/screen";
import { BackendError } from "../../../core/api/api_error";
import { get, post } from "../../../core/api/request";
import type { FamilyLinkReply, ParentClassInfo } from "../../../core/records/family";
import { SIGN_IN_ERRORS, type SignedInPerson } from "../../../core/records/sign_in";
import { Loaded } from "../../../core/store/loaded";
import { OneAtATime } from "../../../core/utils/one_at_a_time";
import { ask, tell } from "../../../design/dialogs/ask";
import { t } from "../../../strings";
import { openNewFamilyModal } from "../dialogs";

type Child = ParentClassInfo["students"][number];

/**
 * The page to which the sign-up link of a class leads. Family members choose their child, and come in with a new account
 * or their own. Then a teacher lets them see the journal.
 */
export class SignupController extends ScreenController {
  readonly #class = {
    class_id: this.route.params.classId,
    class_signup_token: this.route.params.classSignupToken,
  };
  readonly classInfo = new Loaded(() =>
    get<ParentClassInfo>("/api/class/parent_class_info", this.#class, { signal: this.signal }),
  );
  @observable accessor step: "child" | "account" | "waiting" = "child";
  @observableRef accessor child: Child | null = null;
  /** Whoever is signed in has an account. */
  readonly #wasSignedIn = accountStore.isLoggedIn();
  /**
   * Fields are set from top to bottom, so #wasSignedIn has to stand above this. Whoever is signed
   * in starts with the password form, anybody else with the form for a new account.
   */
  @observable accessor isNewAccount = !this.#wasSignedIn;
  /**
   * Kept from the start, because #signOut may have ended that session by the time switchForm
   * compares with it.
   */
  readonly #ownEmail = accountStore.getEmail() ?? "";
  readonly form = new SignUpForm({ email: this.#ownEmail });
  readonly #consents = new ConsentStep("parent");
  /** One thing at a time, so that nobody comes in twice. */
  readonly work = new OneAtATime<"form" | "google" | "home">();
  /**
   * Set by #finish for goHome: true by way of createAccount or Google, false by way of signIn,
   * which then skips the greeting for new families.
   */
  #isWelcome = false;

  override start(): void {
    this.#consents.load();
  }

  get title(): string {
    if (this.step === "waiting") return "Approval Required";
    if (this.step === "child") {
      const className = this.classInfo.value?.class_name;
      return className ? t("signIn:pageTitle.signUp.parentSelectChild", { className }) : "";
    }
    if (this.isNewAccount) return "Create a Kivora Account";
    return this.#wasSignedIn ? "Please confirm your password" : "Login to your account";
  }

  /* The child */

  choose = async (child: Child): Promise<void> => {
    const teachers = this.#teachersOf(child).join(", ") || `${child.name}'s teachers`;
    const message = `Is ${child.name} your child? ${teachers} will have to approve access to ${child.name}'s journal.`;
    if (await ask({ message })) this.#goTo("account", child);
  };

  /** Who will be asked, if they are those of the class. */
  #teachersOf({ asks_others }: Child): string[] {
    // An empty list makes choose speak of the child's teachers in general, and #tellToWait of
    // "Teachers". The value is there by now, since the children to choose from come out of
    // classInfo.
    return asks_others ? [] : this.classInfo.value!.teacher_names;
  }

  /**
   * Without a second argument the child stays as it is. Both changes go in one action, so that
   * observers don't see the account step before its child is set.
   */
  #goTo(step: SignupController["step"], child = this.child): void {
    runInAction(() => {
      this.step = step;
      this.child = child;
    });
  }

  /* The account */

  switchForm = (): void => {
    this.isNewAccount = !this.isNewAccount;
    // A new account is for somebody else.
    if (this.isNewAccount && this.form.values.email === this.#ownEmail) this.form.set("email", "");
  };

  /** What the service connects with the account. */
  get #link() {
    return { ...this.#class, child_id: this.child!.student_id };
  }

  createAccount = (): Promise<void> =>
    this.#attempt("form", async () => {
      // The consents come before the sign-out: whoever stops there keeps the session they had.
      if (!(await this.#consents.pass())) return;
      await this.#signOut("create_parent_account");
      const data_protection_requirements = this.#consents.accepted;
      const params = { ...this.form.params, ...this.#link, data_protection_requirements };
      let reply: SignedInPerson;
      try {
        const options = { signal: this.signal };
        reply = await post<SignedInPerson>("/api/person/parent/create", params, options);
      } catch (error) {
        // An email that is in use leads to the offer to sign in. Other errors go on to the orTell
        // in #attempt.
        if (!(error instanceof BackendError) || error.code !== SIGN_IN_ERRORS.emailInUse) throw error;
        await this.#offerSignIn(error);
        return;
      }
      await this.#enter(reply, true);
    });

  async #offerSignIn({ errorDict }: BackendError): Promise<void> {
    const words = { title: errorDict.error_title, message: errorDict.error_message };
    if (!(await ask({ ...words, ok: "Sign In", tone: "NEUTRAL" }))) return;
    // The passwords were typed for a new account, so they go. The email stays for the sign-in
    // form, as switchForm clears it just on the way to a new account.
    this.form.set("password", "");
    this.form.set("password_confirmation", "");
    if (this.isNewAccount) this.switchForm();
  }

  signIn = (): Promise<void> =>
    this.#attempt("form", async () => {
      await this.#signOut("add_parent");
      const { email, password } = this.form.params;
      const reply = await loginService.loginUser(
        { email, password, role: "parent" },
        { signal: this.signal },
      );
      const { student_id } = this.child!;
      // The child is connected already, so add_parent is left out and the journal opens without
      // #finish.
      if (reply.person.children_ids?.includes(student_id)) {
        await signIn(reply, "parent", () =>
          navService.goToPath(`/family/journals/${encodeURIComponent(student_id)}`),
        );
        return;
      }
      // An account without this child is connected by a second request, whereas createAccount
      // sends the fields of #link along with its own.
      await signIn(reply, "parent", async () => {
        const { need_approval } = await post<FamilyLinkReply>("/api/class/add_parent", this.#link);
        // A teacher, say, has only now become a family member as well.
        if (accountStore.currentRole !== "parent") {
          // Refreshed before the role is set, because what was loaded before add_parent can't know
          // of the new parent role.
          await refreshDashboardInfo();
          await setCurrentRole("parent");
        }
        this.#finish(need_approval, false);
      });
    });

  signInWithGoogle = (): Promise<void> =>
    this.#attempt("google", async () => {
      // Whoever has an account needs no consent: the service asks again for a new one.
      if (this.isNewAccount && !(await this.#consents.pass())) return;
      const token = await createAccountService.signInWithGoogle();
      // Without a token the attempt ends here and the form stays as it was.
      if (token) await this.#enterWithGoogle(token);
    });

  /** Google drew the button itself, and tells who pressed it. */
  takeGoogleToken = (token: string): void => {
    // Unlike signInWithGoogle, this asks for no consent beforehand; #enterWithGoogle hands
    // #consents on together with the token.
    void this.#attempt("google", () => this.#enterWithGoogle(token));
  };

  async #enterWithGoogle(token: string): Promise<void> {
    // The same three values as in the other requests, but under the names that this one takes:
    // child_id, for instance, goes as parent_signup_student_id.
    const { class_id, child_id, class_signup_token } = this.#link;
    const params = {
      role: "parent",
      class_signup_token,
      parent_signup_class_id: class_id,
      parent_signup_student_id: child_id,
    };
    const reply = await signInWithGoogleToken(token, params, this.#consents, {
      signal: this.signal,
    });
    if (reply) await this.#enter(reply, true);
  }

  #enter(reply: SignedInPerson, isWelcome: boolean): Promise<void> {
    return signIn(reply, "parent", () => this.#finish(reply.need_approval, isWelcome));
  }

  /** Who was let in before, or by the code of a handout, has nothing to wait for. */
  #finish(needsApproval: boolean | undefined, isWelcome: boolean): void {
    this.#isWelcome = isWelcome;
    // A missing need_approval counts as let in, the same as false.
    if (!needsApproval) {
      navService.goToPath("/", true).replace();
      return;
    }
    this.#goTo("waiting");
    // Not awaited: goHome needs the shared work object, which is taken until the attempt that led
    // here has ended.
    void this.#tellToWait();
  }

  async #tellToWait(): Promise<void> {
    // One name gives "… needs"; no name, or two and more, give "Teachers need".
    const [teacher, ...others] = this.#teachersOf(this.child!);
    const subject = teacher && !others.length ? `${teacher} needs` : "Teachers need";
    const message = `${subject} to approve your access to ${this.child!.name}’s journal.  We’ll notify you when you can access your child’s journal.`;
    // If the message is closed without a yes, the waiting step stays, and its button calls the
    // same goHome.
    if (await tell({ message })) await this.goHome();
  }

  goHome = (): Promise<void> =>
    this.#attempt("home", async () => {
      await loadDashboard();
      navService.goToAccountHome().replace();
      if (this.#isWelcome) openNewFamilyModal();
    });

  /** The page is for somebody else than whoever used the device last. */
  async #signOut(reason: string): Promise<void> {
    if (accountStore.isLoggedIn()) await signOut({ reason });
  }

  async #attempt(task: "form" | "google" | "home", work: () => Promise<unknown>): Promise<void> {
    // The task's name becomes busyWith, by which the view puts the spinner on the right button.
    // orTell sits inside the run, so the work object stays taken until a failure has been dealt
    // with as well.
    await this.work.run(() => orTell(work()), task);
  }
}
