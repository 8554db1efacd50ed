/*
 * Takes a new student from a typed form to an account and then to a choice of classes. create()
 * checks a trimmed copy of the form, asks about Google accounts, sends the request and moves the
 * page along. Once the service has answered, the student is kept on the model, and from then on
 * leaving the dialog hands them over instead of discarding the form. The page doubles as the guard
 * against sending twice.
 */
import { observable, observableRef, runInAction } from "mobx";
import { ClassMembership } from "../../../classes";
import { orTell } from "../../../console/alerts/or_tell";
import { locationService } from "../../../console/data/location_service";
import { PagedModel } from "../../../console/paged_dialog/paged_model";
import { post } from "../../../core/api/request";
import type { SchoolStudent } from "../../../core/records/class_students";
import { validateEmail } from "../../../core/shared/validate_email";
import { wholeName } from "../../../core/shared/names";
import { ask, flash, tell } from "../../../design/dialogs/ask";
import type { OpenDialog } from "../../../design/dialogs/open_dialog";
import { needsParentalConsent } from "../parental_consent";

export type NewStudentPage = "getStudentInfo" | "processing" | "assignStudentToClasses";

/** A student whom the school didn't know, and then their classes. */
export class NewStudent extends PagedModel<NewStudentPage, SchoolStudent> {
  readonly form = observable({
    firstName: "",
    lastName: "",
    studentId: "",
    studentEmail: "",
    studentPassword: "",
  });
  @observable accessor hasParentalConsent = false;
  @observableRef accessor student: SchoolStudent | undefined = undefined;
  @observableRef accessor classes: ClassMembership | undefined = undefined;

  constructor(
    dialog: OpenDialog<SchoolStudent>,
    private readonly orgId: string,
  ) {
    super(dialog, "getStudentInfo");
  }

  override start(): void {
    // The country check needs the location data, so it is asked for as soon as the dialog starts.
    locationService.updateLocationData();
  }

  get needsParentalConsent(): boolean {
    return needsParentalConsent(this.orgId);
  }

  get fullName(): string {
    return wholeName(this.student ?? {});
  }

  create = async (): Promise<void> => {
    if (this.page !== "getStudentInfo") return;
    // Only the copy is trimmed: " W-300 " is sent as "W-300" while the box keeps what was typed. A
    // field of mere spaces becomes empty and counts as missing.
    const form = Object.fromEntries(
      Object.entries(this.form).map(([field, text]) => [field, text.trim()]),
    ) as typeof this.form;
    const { firstName, lastName, studentId, studentEmail: email, studentPassword: password } = form;
    const problem = this.#findProblem(form);
    if (problem) {
      void tell({ title: problem[0], message: problem[1] });
      return;
    }
    // An email with no password is taken for a Google account. With neither, no question is asked
    // and no account type is sent.
    const isGoogle = Boolean(email && !password);
    if (isGoogle) {
      const isRight = await ask({
        title: "Is this a Google account?",
        message:
          "You did not provide a password for this student. Please confirm this is a Google account, or go back to add a password.",
      });
      // The page is still the form while the question is open, so a second call could get this
      // far. Whichever is confirmed first opens "processing", and the other stops here.
      if (!isRight || this.page !== "getStudentInfo") return;
    }
    this.open("processing");
    const reply = await orTell(
      post<{ student: SchoolStudent }>("/api/org/create_org_student", {
        org_id: this.orgId,
        student_org_id: studentId,
        first_name: firstName,
        last_name: lastName || undefined,
        email: email || undefined,
        password: password || undefined,
        account_type: isGoogle ? "google" : undefined,
      }),
    );
    // After a failure the form comes back as it was typed. A dialog that is aside closes with the
    // student and skips the classes.
    if (!reply) this.returnTo("getStudentInfo");
    else if (this.dialog.isAside) this.dialog.close(reply.student);
    else await this.#chooseClasses(reply.student);
  };

  #findProblem(form: typeof this.form): [title: string, message: string] | undefined {
    const { firstName, studentId, studentEmail, studentPassword } = form;
    // Consent comes first, so its message is shown even when the form is empty. Only the first
    // problem found is told.
    if (this.needsParentalConsent && !this.hasParentalConsent) {
      return ["Obtain Parental Consent Required", "Please agree to obtain parental consent."];
    }
    if (!studentId) return ["Student ID Required", "Please enter a student ID."];
    if (!firstName) return ["First Name Required", "Please enter a name for this student."];
    if (studentEmail && !validateEmail(studentEmail)) {
      return ["Email is Not Valid", "Please enter a valid email address."];
    }
    if (studentPassword && !studentEmail) {
      return ["Email missing", "An email should be provided in order to assign a password."];
    }
    return undefined;
  }

  /** The account exists by now: whatever happens here, nothing makes it a second time. */
  async #chooseClasses(student: SchoolStudent): Promise<void> {
    // A new student attends nothing yet. The set is filled only by changes that the service has
    // accepted, and being observable it lets the picker follow them.
    const attended = observable.set<string>();
    const classes = new ClassMembership({
      orgId: this.orgId,
      ids: () => [...attended],
      async change(class_id, isAdded) {
        const path = isAdded ? "/api/class/add_student_v2" : "/api/class/remove_student";
        // Returning false before the set is touched keeps a failed change from showing as done.
        if (!(await orTell(post(path, { class_id, student_id: student.person_id })))) return false;
        runInAction(() => (isAdded ? attended.add(class_id) : attended.delete(class_id)));
        void flash(isAdded ? "Student Added to Class" : "Student Removed from Class", 1500);
        return true;
      },
    });
    // Both are set before the page opens, as its title reads the student's name and its body needs
    // the classes.
    runInAction(() => Object.assign(this, { student, classes }));
    this.open("assignStudentToClasses");
    await flash("Student Added", 1500);
    if (await classes.isEmpty()) this.leave();
  }

  override get holdsWork(): boolean {
    // Once the student exists the filled form is no longer unsaved work.
    return !this.student && Object.values(this.form).some(Boolean);
  }

  override leave(): void {
    if (this.student) this.dialog.close(this.student);
    else void this.dialog.leave();
  }
}
