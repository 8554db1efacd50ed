/*
 * Leads applicants from the dates through the check of their email, their role and school, and
 * their answers to the result. The view in the address is read once, when the controller is made,
 * and start() asks the service what that page needs. goTo() moves on by changing the address,
 * which carries the invitation's code and the role along. Everything else that is typed stays in
 * this controller until a part is submitted.
 */
import { observable, observableRef, runInAction } from "mobx";
import { refreshDashboardInfo } from "../../console/account/dashboard";
import { tellError, untilItComes } from "../../console/alerts/or_tell";
import { AMBASSADOR_COURSE_IDS } from "../../console/constants/hints";
import { features } from "../../console/features";
import { navService } from "../../console/navigation/nav_service";
import { get, post } from "../../core/api/request";
import type { AccountInfo } from "../../core/records/account_settings";
import { LONGEST_REASON } from "../../core/records/creation_limits";
import type { SchoolRecord } from "../../core/records/school";
import { validateEmail } from "../../core/shared/validate_email";
import { ask, choose, tell } from "../../design/dialogs/ask";
import { openAccountSettingsModal } from "../dialogs";
import { LinkedPage } from "../shared/linked_page";
import { readTwitterUsername, ROLES } from "./application_answers";

/**
 * The keys are the last part of the address, the values the pages they show.
 */
const VIEWS = {
  "application-part1": "formOne",
  "application-verify-email": "verifyEmail",
  "application-part2": "formTwo",
  "application-denied": "denied",
  "application-success": "confirmation",
} as const;
type ApplicationView = keyof typeof VIEWS;

interface ApplicationDates {
  /** Seconds since 1970. */
  deadline: number;
  response_date: number;
}

interface StartReply {
  user: AccountInfo & { info_school_record?: SchoolRecord | null };
  email_verified: boolean;
}

interface SaveReply {
  user_must_confirm_twitter_handle?: boolean;
  qualifies_as_ambassador?: boolean;
  response_date?: number;
}

/** Teachers apply to help others with Kivora. Each view has an address of its own. */
export class AmbassadorApplicationController extends LinkedPage {
  /**
   * The cast checks nothing: the address may hold any text. One that VIEWS doesn't know leads to
   * the landing page. The next field reads this one, so their order matters.
   */
  readonly #view = this.route.params.applicationView as ApplicationView | undefined;
  readonly page = (this.#view && VIEWS[this.#view]) ?? "landingPage";

  @observableRef accessor dates: ApplicationDates | null = null;
  @observableRef accessor ambassador: AccountInfo | null = null;
  @observableRef accessor schoolRecord: SchoolRecord | null = null;

  /**
   * Only a role spelled exactly as in ROLES is taken from the address: "Teacher" stays, "teacher"
   * becomes "".
   */
  @observable accessor role = ROLES.find((role) => role === this.route.params.ambassadorRole) ?? "";
  /**
   * Not deep, so MobX notices when a list is replaced but not when one is changed in place.
   */
  readonly answers = observable(
    {
      gradeLevel: "",
      subjectArea: "",
      deviceTypes: [] as readonly string[],
      deviceSetups: [] as readonly string[],
      passions: [] as readonly string[],
      reason: "",
      twitterUsername: "",
      alternateEmail: "",
      /** Like "1984-05-23". */
      birthday: "",
    },
    {},
    { deep: false },
  );
  /**
   * Set once the person insists on a Twitter name that is already in use; #readAnswers then sends
   * it along.
   */
  #hasConfirmedTwitter = false;

  /**
   * The page for verifying only looks, while the two forms also ask for a mail if the address
   * isn't verified yet. The pages with a result ask nothing.
   */
  override start(): void {
    if (this.page === "landingPage") void this.#loadDates();
    else if (this.page === "verifyEmail") void this.checkEmail({ noMail: true });
    else if (this.page === "formOne" || this.page === "formTwo") void this.checkEmail();
  }

  /** Of the invitation. */
  get #code(): string | undefined {
    return this.route.params.ambassadorCode;
  }

  /** Seconds since 1970. */
  get responseDate(): number | undefined {
    // A missing date gives NaN and an empty one 0; both become undefined.
    return Number(this.route.params.responseDate) || undefined;
  }

  get courseId(): string {
    const role = this.role.toLowerCase();
    const { other, teacherOrLibrarian } = AMBASSADOR_COURSE_IDS;
    return role === "teacher" || role === "librarian" ? teacherOrLibrarian : other;
  }

  async #loadDates(): Promise<void> {
    const path = "/api/ambassador/check_if_application_available";
    const load = () => get<ApplicationDates>(path, { code: this.#code });
    this.dates = (await this.ask(() => untilItComes(load, this.signal))) ?? null;
  }

  goTo(view: ApplicationView, search: Record<string, string | number | undefined> = {}): void {
    // Going to the view that is already open does nothing, so checkEmail can name its target from
    // any page without starting a navigation in circles.
    if (this.signal.aborted || view === this.#view) return;
    navService.goToPath(`/ambassadors/apply/application/${view}`, false, {
      ambassadorCode: this.#code,
      ambassadorRole: this.role || undefined,
      ...search,
    });
  }

  /** Without a sign-in, the page for it asks for a teacher's. */
  begin = (): void => this.goTo("application-part1", { role: "teacher" });

  /** Only who reads mails at their address goes on. */
  checkEmail = async ({ noMail = false, prompt = false } = {}): Promise<void> => {
    const params = { send_verification_email: !noMail, code: this.#code };
    // #leaveAfter turns a failure into undefined, so the check ends at the next line.
    const reply = await this.asking.run(() =>
      get<StartReply>("/api/ambassador/check_can_start_application", params).catch(this.#leaveAfter),
    );
    if (!reply) return;
    // One action for both, so that no observer sees the new account with the old school.
    runInAction(() => {
      this.ambassador = reply.user;
      this.schoolRecord = reply.user.info_school_record ?? null;
    });
    if (reply.email_verified) {
      // Who opens the second part without a role goes back to the first, as the role is sent with
      // the answers.
      this.goTo(this.role ? "application-part2" : "application-part1");
      return;
    }
    this.goTo("application-verify-email");
    // Asks only after a check that sent no mail and was told to prompt. start() and changeEmail()
    // don't prompt, so they stay silent.
    if (!noMail || !prompt) return;
    const sendsAgain = await ask({
      message:
        "To continue you need to verify your email address. Please check your email and click the link to verify your email address before continuing.",
      ok: "Re-Send Confirmation",
    });
    // Without noMail this check requests the mail, and without prompt it can't ask again.
    if (sendsAgain) void this.checkEmail();
  };

  /**
   * An arrow function, as catch() gets it without its object.
   */
  readonly #leaveAfter = async (error: unknown): Promise<undefined> => {
    await tellError(error);
    if (!this.signal.aborted) navService.goToAccountHome();
  };

  /** The link may have gone to an address that nobody reads any more. */
  changeEmail = (): void => {
    const settings = openAccountSettingsModal({ page: "updateEmail" });
    // Runs however the settings were closed, and looks without requesting another mail.
    void settings.result.then(() => this.checkEmail({ noMail: true }));
  };

  /* The first part */

  chooseRole = (role: string): void => {
    this.role = role;
  };

  chooseSchool = (): void => {
    void features.openSchoolSelectionModal(undefined, this.schoolRecord).result.then((school) => {
      // Whoever closes the choice keeps the school.
      if (school) this.schoolRecord = school as SchoolRecord;
    });
  };

  submitFirstPart = async (): Promise<void> => {
    if (!this.role) {
      void tell({ message: "Please select a role from the dropdown menu." });
      return;
    }
    if (!this.schoolRecord) {
      void tell({ message: "Please associate yourself with a school." });
      return;
    }
    const reply = await this.ask(() =>
      post<{ qualifies_as_ambassador: boolean }>("/api/ambassador/check_ambassador_qualifications", {
        role: this.role,
        first_name: this.ambassador?.first_name,
        last_name: this.ambassador?.last_name,
        code: this.#code,
      }),
    );
    if (!reply) return;
    // Comes before goTo(), which would otherwise carry the refused role into the address.
    if (!reply.qualifies_as_ambassador) this.chooseRole("");
    this.goTo(reply.qualifies_as_ambassador ? "application-part2" : "application-denied");
  };

  /* The second part */

  answer = (changes: Partial<typeof this.answers>): void => {
    // A reason that is too long drops the whole change, with any other answers in it. One of
    // exactly the longest length passes.
    if (changes.reason && changes.reason.length > LONGEST_REASON) {
      void tell({
        title: "Max Number of Characters Reached",
        message: `Please limit your entry to ${LONGEST_REASON} characters.`,
      });
      return;
    }
    runInAction(() => Object.assign(this.answers, changes));
  };

  submitSecondPart = async (): Promise<void> => {
    const params = this.#readAnswers();
    if (!params) return;
    const reply = await this.ask(() =>
      post<SaveReply>("/api/ambassador/save_ambassador_application", params, {
        isDone: (answer) => !answer.user_must_confirm_twitter_handle,
      }),
    );
    if (!reply) return;
    if (reply.user_must_confirm_twitter_handle) {
      // Whoever confirms submits again, now with confirmed_twitter_handle set. Whoever goes back
      // stays on the page with their answers.
      this.#hasConfirmedTwitter = await isTheirTwitter(params.twitter_handle as string);
      if (this.#hasConfirmedTwitter) await this.submitSecondPart();
      return;
    }
    // The training on the next page is for who the account says is an ambassador.
    await this.ask(refreshDashboardInfo);
    // The date travels in the address, where the responseDate getter reads it.
    this.goTo(reply.qualifies_as_ambassador ? "application-success" : "application-denied", {
      responseDate: reply.response_date,
    });
  };

  /** Undefined when something is missing or wrong, of which the person has been told. */
  #readAnswers(): Record<string, unknown> | undefined {
    const { answers } = this;
    const { gradeLevel, subjectArea, deviceTypes, deviceSetups, passions } = answers;
    // A reason of spaces alone counts as missing. So does an empty list, because String([]) is "",
    // while an empty array itself would be truthy.
    const reason = answers.reason.trim();
    if (
      ![gradeLevel, subjectArea, ...[deviceTypes, deviceSetups, passions].map(String), reason].every(Boolean)
    ) {
      void tell({
        title: "Missing Required Information",
        message: "Please fill out all of the fields before submitting your application.",
      });
      return undefined;
    }
    const twitter = readTwitterUsername(answers.twitterUsername.trim());
    if (typeof twitter !== "string") {
      void tell(twitter);
      return undefined;
    }
    const alternateEmail = answers.alternateEmail.trim();
    if (alternateEmail && !validateEmail(alternateEmail)) {
      void tell({
        title: "Invalid Email Address",
        message: "Please enter an email address that is formatted correctly.",
      });
      return undefined;
    }
    const birthday = answers.birthday ? Date.parse(answers.birthday) : undefined;
    // Written with "not" because an unreadable date parses to NaN: NaN < now is false, so it is
    // refused here, whereas birthday >= now would let it through.
    if (birthday !== undefined && !(birthday < Date.now())) {
      void tell({
        title: "Date Invalid",
        message: "Please enter a date that is not in the future and a valid date.",
      });
      return undefined;
    }
    // Optional answers left blank become undefined. The birthday goes from milliseconds to
    // seconds: "1984-05-23" is midnight UTC, 454118400000, and is sent as 454118400.
    return {
      role: this.role,
      grade_level: gradeLevel,
      content_area: subjectArea,
      ambassador_reason: reason,
      device_types: JSON.stringify(deviceTypes),
      device_setup: JSON.stringify(deviceSetups),
      passions_in_education: JSON.stringify(passions),
      twitter_handle: twitter || undefined,
      confirmed_twitter_handle: this.#hasConfirmedTwitter || undefined,
      alternate_email: alternateEmail || undefined,
      birthday_timestamp: birthday && birthday / 1000,
      code: this.#code,
    };
  }
}

async function isTheirTwitter(username: string): Promise<boolean> {
  const answer = await choose(
    {
      title: "Confirm Twitter Username",
      message: `It looks like the Twitter username ${username} is already being used by someone else. Are you sure this is your correct Twitter username?`,
    },
    {
      back: { text: "Go Back", tone: "CANCEL" },
      confirm: { text: "Confirm Username", tone: "NEUTRAL" },
    },
  );
  // Any answer but the confirming one counts as no.
  return answer === "confirm";
}
