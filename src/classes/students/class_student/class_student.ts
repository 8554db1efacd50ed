/*
 * Holds the state behind a dialog that puts one student into a class, and moves it from page to
 * page. A student found beforehand starts at the confirmation; otherwise a name is searched, and
 * the teacher picks a match or describes a new student. `#select` and `#reset` fill the form from
 * a record or from what was typed, and `add` checks it before posting. The student who comes back
 * goes into `classDataManager`, and the dialog closes with their id. Whether `selected` is set
 * decides if an existing student is added or a new one made.
 */
import { action, observable, observableRef } from "mobx";
import { orTell } from "../../../console/alerts/or_tell";
import { classDataManager } from "../../../console/data/class_data_manager";
import { PagedModel } from "../../../console/paged_dialog/paged_model";
import { get, post } from "../../../core/api/request";
import type { SchoolStudent, SchoolStudentMatch } from "../../../core/records/class_students";
import { ClassSignInMode } from "../../../core/records/enums";
import type { StudentRecord } from "../../../core/records/class_info";
import { validateEmail } from "../../../core/shared/validate_email";
import { tell } from "../../../design/dialogs/ask";
import type { OpenDialog } from "../../../design/dialogs/open_dialog";
import { isolated } from "../../../strings";

export type ClassStudentPage = "addStudent" | "nameSearch" | "nameMatch" | "enterStudentInfo";
type AccountType = "google" | "kivora";

/** Somebody whom a teacher has looked up for a class: a student of the school, one of a similar name, or a new one. */
export class ClassStudent extends PagedModel<ClassStudentPage, string> {
  readonly form = observable({ studentName: "", studentId: "", studentEmail: "", studentPassword: "" });
  /**
   * Undefined until a choice is pressed. `add` sends it for "google" alone; "kivora" just brings
   * up the password field.
   */
  @observable accessor accountType: AccountType | undefined = undefined;
  @observableRef accessor selected: SchoolStudent | undefined = undefined;
  @observableRef accessor matches: readonly SchoolStudent[] = [];
  readonly #typed: { studentId: string; studentEmail: string };
  /**
   * The trimmed name of the last search, kept apart from the form because `#select` overwrites
   * `studentName` with the name of the match.
   */
  #searchedName = "";

  constructor(
    dialog: OpenDialog<string>,
    private readonly classId: string,
    /** What was looked up: an id or an address. */
    typed: string,
    found: SchoolStudent | undefined,
  ) {
    super(dialog, found ? "addStudent" : "nameSearch");
    // One of the two is filled and the other empty: "4711" becomes the student id, an address
    // becomes the email.
    this.#typed = validateEmail(typed)
      ? { studentId: "", studentEmail: typed }
      : { studentId: typed, studentEmail: "" };
    if (found) this.#select(found);
    else this.#reset();
  }

  /** Students come in with accounts of their own. */
  get isEmailClass(): boolean {
    const { student_sign_in_mode_v2 } = classDataManager.get(this.classId);
    return student_sign_in_mode_v2 === ClassSignInMode.ACCOUNT_SIGN_IN;
  }

  @action #select(student: SchoolStudent): void {
    this.selected = student;
    Object.assign(this.form, {
      studentName: student.display_name,
      studentId: student.org_person_id ?? "",
      studentEmail: "",
    });
  }

  @action #reset(): void {
    this.selected = undefined;
    Object.assign(this.form, this.#typed, { studentName: this.#searchedName });
  }

  /** Nobody has the id; perhaps somebody has the name. */
  search = (): Promise<void | undefined> =>
    this.once(async () => {
      const student_name = this.form.studentName.trim();
      if (!student_name) {
        void tell({ message: "Please enter a student name!" });
        return;
      }
      // Must be set before `#describe`, whose reset writes this name back into the form: " Ana Li
      // " returns as "Ana Li".
      this.#searchedName = student_name;
      const params = { class_id: this.classId, student_name };
      const reply = await orTell(get<SchoolStudentMatch>("/api/org/lookup_student", params));
      if (!reply) return;
      const { student_list: matches = [] } = reply;
      // Replaced even by an empty list, because `goBack` judges from it whether there is a page of
      // matches to return to.
      this.matches = matches;
      if (matches.length) this.open("nameMatch");
      else this.#describe();
    });

  /** Without a student it is a new one. */
  choose = (student?: SchoolStudent): void => {
    if (!student) {
      this.#describe();
      return;
    }
    this.#select(student);
    // With sign-in by account, a student marked `class_code_student` still lacks account details,
    // so those are asked for before anything is confirmed.
    this.open(this.isEmailClass && student.class_code_student ? "enterStudentInfo" : "addStudent");
  };

  #describe(): void {
    this.#reset();
    this.open("enterStudentInfo");
  }

  /** A second press takes the choice back. */
  @action toggleAccountType = (type: AccountType): void => {
    this.accountType = this.accountType === type ? undefined : type;
    this.form.studentPassword = "";
  };

  /**
   * A found student who was sent on for more details goes back to the confirmation. With matches,
   * the details and the confirmation both lead back to the list. Everything else ends at the name
   * search, with the typed id or address and the searched name restored.
   */
  goBack = (): void => {
    const { page } = this;
    if (page === "enterStudentInfo" && !this.matches.length && this.selected) this.returnTo("addStudent");
    else if (page !== "nameMatch" && this.matches.length) this.returnTo("nameMatch");
    else {
      this.#reset();
      this.returnTo("nameSearch");
    }
  };

  add = (): Promise<void | undefined> =>
    this.once(async () => {
      const { selected, page, isEmailClass } = this;
      // A trimmed copy for checking and sending; the fields on screen keep their spaces. The
      // password is trimmed as well.
      const form = Object.fromEntries(
        Object.entries(this.form).map(([field, text]) => [field, text.trim()]),
      ) as typeof this.form;
      if (selected && classDataManager.getStudent(this.classId, selected.person_id)) {
        const { display_name, org_person_id = "" } = selected;
        void tell({
          message: `${isolated(display_name)} (Student ID: ${org_person_id}) is already in this class.`,
        });
        return;
      }
      // Reached by a student who was found at once and so skipped `choose`. Without the test of
      // `page`, a press on the details page would open that page again instead of sending.
      if (selected?.class_code_student && isEmailClass && page !== "enterStudentInfo") {
        this.open("enterStudentInfo");
        return;
      }
      const problem = page === "enterStudentInfo" && this.#findProblem(form);
      if (problem) {
        void tell({ message: problem });
        return;
      }
      // An existing student goes by `person_id`, a new one by school id and name. Empty texts are
      // sent as undefined.
      const student = await orTell(
        post<StudentRecord>("/api/class/add_student_v2", {
          class_id: this.classId,
          ...(selected
            ? { student_id: selected.person_id }
            : { student_org_id: form.studentId || undefined, student_name: form.studentName }),
          student_email: form.studentEmail || undefined,
          account_type: this.accountType === "google" ? "google" : undefined,
          student_password: form.studentPassword || undefined,
        }),
      );
      if (!student) return;
      classDataManager.addStudent(this.classId, student);
      this.dialog.close(student.person_id);
    });

  /**
   * Gives the first problem as a message, or undefined. The order matters: a new student with a
   * Google account and no address gets the message about Google, not the general one about email
   * classes.
   */
  #findProblem({ studentEmail, studentPassword }: typeof this.form): string | undefined {
    const { selected, accountType, isEmailClass } = this;
    if (!selected) {
      if (studentEmail && !validateEmail(studentEmail)) {
        return "Please enter a valid email address or leave that field empty.";
      }
      if (!studentEmail && accountType === "google") {
        return "You must enter an email address if this student will be using a Google account.";
      }
      if (!studentEmail && studentPassword) {
        return "You must enter an email address to assign a password to a student.";
      }
    }
    // From here on the rules concern classes with account sign-in. An address already on record is
    // enough, but a Google account or a password is needed in either case.
    if (!isEmailClass) return undefined;
    if (!selected?.email && !validateEmail(studentEmail)) {
      return "This is an email / Google class, you must enter a valid email address to add a student to this class.";
    }
    if (accountType !== "google" && !studentPassword) {
      return "You must enter a temporary password for this student or mark them as a Google account.";
    }
    return undefined;
  }
}
