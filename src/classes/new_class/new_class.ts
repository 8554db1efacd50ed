/*
 * Holds the answers a teacher gives about a new class and moves the dialog from page to page until
 * the class is made. Where several schools are possible it starts with choosing one, then asks for
 * name and grade, then saves. Success closes the dialog and leads to the class or the library;
 * failure returns to the form with its entries kept. Page changes go through open, which also
 * reports them to tracking. The Google import shares the same dialog and pages.
 */
import { action, observable } from "mobx";
import { accountSession } from "../../console/account/account_session";
import { orTell } from "../../console/alerts/or_tell";
import { CLASS_CODE_GRADE_LEVELS } from "../../console/constants/grades";
import { classService } from "../../console/navigation/class_service";
import { navService } from "../../console/navigation/nav_service";
import { PagedModel } from "../../console/paged_dialog/paged_model";
import { watchPlace } from "../../console/router/watch_place";
import { trackingService } from "../../console/tracking/tracking_service";
import { post } from "../../core/api/request";
import { ClassSignInMode } from "../../core/records/enums";
import type { ClassInfo } from "../../core/records/class_info";
import type { OrgSummary } from "../../core/records/school";
import { trackScreenEvent } from "../../core/tracking/analytics";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { refreshDashboard } from "../refresh_dashboard";
import { GoogleImport } from "./google_import";

export type NewClassPage =
  | "selectOrg"
  | "nameAndGrade"
  | "savingClass"
  | "loadingGoogleRozoruviv"
  | "importGoogleRozoruviv";

const SCREEN = "CreateClassScreen";

/** What a teacher says of a class before it is made. */
export class NewClass extends PagedModel<NewClassPage> {
  @observable accessor name = "";
  @observable accessor grade = "";
  @observable accessor orgId: string | undefined;
  /**
   * Once true it stays true for the life of the model; it changes the tracked addresses.
   */
  #hasBeenSent = false;
  readonly google: GoogleImport;
  /** Those to choose from. */
  readonly schools: readonly OrgSummary[];

  constructor(
    dialog: OpenDialog<unknown>,
    private readonly leadsToLibrary: boolean,
  ) {
    // Worked out before super because the number of schools decides the first page, and nothing
    // here touches this.
    const schools = accountSession.teachesOrgs.filter(({ is_own }) => is_own);
    super(dialog, schools.length > 1 ? "selectOrg" : "nameAndGrade");
    this.schools = schools.length > 1 ? schools : [];
    this.google = new GoogleImport(dialog, (page) => this.open(page));
    // With one school it is chosen without asking, with none orgId stays undefined, and with two
    // or more the teacher picks.
    if (!this.schools.length) this.orgId = schools[0]?.org_id;
  }

  /**
   * The first page is handed to the constructor and does not pass through open, so its view is
   * reported here.
   */
  override start(): void {
    this.#trackPage();
  }

  override open(page: NewClassPage): void {
    super.open(page);
    this.#trackPage();
  }

  /** As the youngest have no accounts of their own. */
  get signInMode(): string {
    return CLASS_CODE_GRADE_LEVELS.includes(this.grade)
      ? ClassSignInMode.CLASS_CODE_SINGLE_DEVICE
      : ClassSignInMode.ACCOUNT_SIGN_IN;
  }

  /**
   * Name and grade are both needed, and a name of spaces counts as none.
   */
  get canGoOn(): boolean {
    return this.page === "selectOrg" ? Boolean(this.orgId) : Boolean(this.name.trim() && this.grade);
  }

  @action chooseSchool = (orgId: string): void => {
    this.orgId = orgId;
  };

  @action chooseGrade = (grade: string): void => {
    this.grade = grade;
  };

  /**
   * Checks canGoOn itself because the Enter key calls it directly, past the disabled button. On
   * other pages it does nothing, so a second press while saving does not make a second class.
   */
  goOn = (): void => {
    if (!this.canGoOn) return;
    if (this.page === "selectOrg") this.open("nameAndGrade");
    else if (this.page === "nameAndGrade") void this.#create();
  };

  /**
   * Clears the answers along with the school, so that Next is disabled until a school is chosen
   * again.
   */
  @action backToSchools(): void {
    Object.assign(this, { name: "", grade: "", orgId: undefined });
    this.open("selectOrg");
  }

  /**
   * A typed name counts as work; a chosen grade alone does not.
   */
  override get holdsWork(): boolean {
    return this.name.trim() !== "";
  }

  override leave(): void {
    trackScreenEvent("CreateClassDismissModal", SCREEN);
    super.leave();
  }

  async #create(): Promise<void> {
    this.open("savingClass");
    const isHere = watchPlace();
    const reply = await orTell(
      post<{ class: ClassInfo }>("/api/class/create_class_v2", {
        class_name: this.name.trim(),
        student_sign_in_mode: this.signInMode,
        grade_level: this.grade,
        org_id: this.orgId,
      }),
    );
    // The entries are untouched, so the teacher can try again from the form.
    if (!reply) {
      this.open("nameAndGrade");
      return;
    }
    const isLoaded = await refreshDashboard();
    // Asked before the dialog closes, as closing may alter the answer. A teacher who has moved on
    // or set the dialog aside is not pulled to the new class.
    const isWaiting = isHere() && !this.dialog.isAside;
    this.dialog.close("close");
    if (isLoaded && isWaiting) this.#goTo(reply.class);
  }

  #goTo({ class_id, grade_level }: ClassInfo): void {
    if (this.leadsToLibrary) {
      trackScreenEvent("CreateClassGoToLibrary", SCREEN, { gradeLevel: grade_level });
      classService.openActivityLibraryGetStartedPage(grade_level);
    } else {
      navService.goToPath(`/class/${encodeURIComponent(class_id)}`, true);
    }
  }

  /**
   * The sign-in mode enters the address from the first attempt to save onwards. For a class-code
   * grade the form is /classCreate-v2/nameAndGrade at first, saving is
   * /classCreate-v2/qrCode/creatingClass, and the form after a failure is
   * /classCreate-v2/qrCode/nameAndGrade.
   */
  #trackPage(): void {
    this.#hasBeenSent ||= this.page === "savingClass";
    const mode = this.signInMode === ClassSignInMode.ACCOUNT_SIGN_IN ? "/email" : "/qrCode";
    const page = this.page === "savingClass" ? "creatingClass" : this.page;
    trackingService.trackCustomPageView(`/classCreate-v2${this.#hasBeenSent ? mode : ""}/${page}`, true);
  }
}
