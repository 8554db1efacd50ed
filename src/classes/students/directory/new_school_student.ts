/*
 * Leads from a filled-in form to a student for the class, either one the school already has or a
 * newly made one. `submit` checks the form and asks the school for matches, and `#show` turns the
 * reply into a page, a list and a preset choice. `finish` then acts on that choice: it closes the
 * dialog with the match, or creates the student first. Both requests run through `sending`, whose
 * busy state the pages can show. The form is left alone throughout, so going back finds it as it
 * was typed.
 */
import { action, observable, observableRef } from "mobx";
import { orTell } from "../../../console/alerts/or_tell";
import { get, post } from "../../../core/api/request";
import type { SchoolStudent, SchoolStudentMatch } from "../../../core/records/class_students";
import { recordEvent } from "../../../core/tracking/analytics";
import { OneAtATime } from "../../../core/utils/one_at_a_time";
import { tell } from "../../../design/dialogs/ask";
import type { OpenDialog } from "../../../design/dialogs/open_dialog";
import { findProblem, isComplete, readForm, type StudentForm } from "./student_form";

/** Somebody for the class: new in the school, or there already. */
export interface FoundStudent {
  student: SchoolStudent;
  /**
   * True if `finish` had to create the student, false for a match from the directory.
   */
  isNew: boolean;
}

type Page = "create_student_form" | "no_match_found" | "single_match_found" | "name_match_found";

/** The last choice beside the students of similar names. */
export const NEW_STUDENT = "new";

/** A student whom the school's directory seems to lack. Before one is made, the school is asked for similar ones. */
export class NewSchoolStudent {
  @observable accessor page: Page = "create_student_form";
  /**
   * Shared by the look-up and the creation.
   */
  readonly sending = new OneAtATime();
  /**
   * The field that `findProblem` objected to at the last submit. It stays until the next one, even
   * while the field is being edited.
   */
  @observable accessor wrongField: "email" | "password" | undefined = undefined;
  @observable accessor showsPassword = false;
  /**
   * Holds one student after an exact match, the similar ones after a match by name, and nobody
   * otherwise.
   */
  @observableRef accessor matches: readonly SchoolStudent[] = [];
  /** The id of a match, or `NEW_STUDENT`. */
  @observable accessor choice = NEW_STUDENT;
  readonly form: StudentForm = observable({
    studentFirstName: "",
    studentLastName: "",
    studentId: "",
    email: "",
    accountType: "",
    password: "",
  });

  constructor(
    private readonly dialog: OpenDialog<FoundStudent>,
    private readonly orgId: string,
    private readonly classSignInMode: string,
  ) {}

  get canSubmit(): boolean {
    return isComplete(this.form);
  }

  /**
   * A chosen account type counts as work too, and so does a single space in a field.
   */
  get holdsWork(): boolean {
    return Object.values(this.form).some(Boolean);
  }

  /**
   * The type parameter ties the value to its field, so `accountType` takes none but its own
   * values.
   */
  @action change<Field extends keyof StudentForm>(field: Field, value: StudentForm[Field]): void {
    this.form[field] = value;
  }

  @action togglePassword = (): void => {
    this.showsPassword = !this.showsPassword;
  };

  @action chooseMatch = (choice: string): void => {
    this.choice = choice;
  };

  /** Looks for the same student, or one of the same name. */
  submit = async (): Promise<void> => {
    // Keeps a second submit from starting another look-up while one is running.
    if (this.sending.isBusy || !this.canSubmit) return;
    const problem = findProblem(this.form, this.classSignInMode);
    // A problem comes with either a field or a title. The first kind is marked at its field, the
    // second is told in a dialog; without a problem, an old mark is cleared.
    this.wrongField = problem && "field" in problem ? problem.field : undefined;
    if (problem) {
      if ("title" in problem) {
        void tell({
          title: { i18nKey: problem.title },
          message: { i18nKey: problem.message },
          testId: ":create-new-student-error-message-btn",
        });
      }
      return;
    }
    const { studentFirstName, studentLastName, studentId, email } = readForm(this.form);
    const lookUp = () =>
      get<SchoolStudentMatch>("/api/org/lookup_student", {
        org_id: this.orgId,
        student_org_id: studentId,
        student_name: `${studentFirstName} ${studentLastName}`,
        student_email: email || undefined,
      });
    const match = await this.sending.run(() => orTell(lookUp()));
    // Without a reply the form stays open for another try.
    if (match) this.#show(match);
  };

  /**
   * An exact match outweighs a list of similar names. The first match is preset as the choice: ids
   * "a" and "b" give "a", and an empty list gives `NEW_STUDENT`. The pages without radios depend
   * on this, since `finish` reads nothing but `choice`.
   */
  @action #show({ student, student_list = [] }: SchoolStudentMatch): void {
    this.matches = student ? [student] : student_list;
    this.choice = this.matches[0]?.person_id ?? NEW_STUDENT;
    if (student) {
      this.#track("singleMatchFound");
      this.page = "single_match_found";
    } else if (student_list.length) {
      this.#track("nameMatchFound", { studentsFound: student_list.length });
      this.page = "name_match_found";
    } else {
      this.#track("noMatchFound");
      this.page = "no_match_found";
    }
  }

  /**
   * `matches` and `choice` keep their old values here; the next reply replaces both.
   */
  @action goBack = (): void => {
    this.page = "create_student_form";
  };

  /** Hands over the chosen match, or makes the new student after all. */
  finish = async (): Promise<void> => {
    // `NEW_STUDENT` is looked up like an id and finds nobody, which is what leads on to the
    // creation. It must therefore differ from every `person_id`.
    const match = this.matches.find(({ person_id }) => person_id === this.choice);
    if (match) {
      this.dialog.close({ student: match, isNew: false });
      return;
    }
    const { studentFirstName, studentLastName, studentId, email, password, accountType } = readForm(
      this.form,
    );
    // Empty texts are sent as undefined, and of the account types "google" alone is named.
    const create = () =>
      post<{ student: SchoolStudent }>("/api/org/create_org_student", {
        org_id: this.orgId,
        student_org_id: studentId,
        first_name: studentFirstName,
        last_name: studentLastName,
        email: email || undefined,
        password: password || undefined,
        account_type: accountType === "google" ? "google" : undefined,
      });
    const reply = await this.sending.run(() => orTell(create()));
    // If the creation brings no reply, the dialog stays on its page and the teacher can press
    // again.
    if (reply) this.dialog.close({ student: reply.student, isNew: true });
  };

  #track(eventType: string, properties?: object): void {
    recordEvent({ eventType, screen: "createNewStudent", ...properties });
  }
}
