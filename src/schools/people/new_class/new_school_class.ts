/*
 * Walks an administrator through making a class, one page at a time. Name, grade, sign-in mode and
 * chosen teachers gather in the model until `create` sends them in a single request. Its reply
 * becomes `created`, and from then on `changeStudent` sends one request for each student who is
 * added or taken out. `created` also decides what leaving means: without it the dialog is left
 * empty-handed, with it the class goes to whoever opened the dialog. Page changes pass through
 * `open` and `returnTo`, which also report the new page to tracking.
 */
import { computed, observable, observableRef, runInAction } from "mobx";
import { refreshDashboardInfo } from "../../../console/account/dashboard";
import { accountStore } from "../../../core/account/account_store";
import { teacherRows, type TeacherRow } from "../../../classes";
import { orTell } from "../../../console/alerts/or_tell";
import { navService } from "../../../console/navigation/nav_service";
import { PagedModel } from "../../../console/paged_dialog/paged_model";
import { watchPlace } from "../../../console/router/watch_place";
import { trackingService } from "../../../console/tracking/tracking_service";
import { get, post } from "../../../core/api/request";
import type { SchoolTeachers } from "../../../core/records/classes";
import { ClassSignInMode } from "../../../core/records/enums";
import type { ClassInfo } from "../../../core/records/class_info";
import { TEACHER_SEPARATOR, type ListedStudent } from "../../../core/records/school_people";
import { Loaded } from "../../../core/store/loaded";
import { folded } from "../../../core/shared/search_text";
import { wholeName } from "../../../core/shared/names";
import { ask, tell, withSpinner } from "../../../design/dialogs/ask";
import type { OpenDialog } from "../../../design/dialogs/open_dialog";
import { openAddTeacher } from "../new_teacher/dialogs";

export type NewSchoolClassPage =
  | "nameAndGrade"
  | "chooseSignInMode"
  | "addTeachers"
  | "savingClass"
  | "addOrgStudents"
  | "classCreated"
  | "loadingClass";

export interface StudentRow {
  person_id: string;
  fullName: string;
  org_person_id: string | null;
  searchText: string;
  isArchived: boolean;
}

/**
 * Returns a sorted copy and leaves the given rows as they were.
 */
const byName = <Row extends { fullName: string }>(rows: readonly Row[]): Row[] =>
  rows.toSorted((one, other) => one.fullName.localeCompare(other.fullName));

/** A class that an administrator makes for teachers of the school, and its first students. */
export class NewSchoolClass extends PagedModel<NewSchoolClassPage, ClassInfo> {
  @observable accessor name = "";
  @observable accessor grade = "";
  @observable accessor signInMode: string | undefined = undefined;
  @observableRef accessor teachers: Loaded<SchoolTeachers> | undefined = undefined;
  /**
   * Holds ids and not rows, so that the choice outlasts the reload of the teachers in
   * `createTeacher`.
   */
  readonly chosenTeacherIds = observable.set<string>();
  /**
   * Stays undefined until the server has made the class. `holdsWork` and `leave` both go by it.
   */
  @observableRef accessor created: ClassInfo | undefined = undefined;
  @observableRef accessor students: Loaded<readonly StudentRow[]> | undefined = undefined;
  readonly addedStudentIds = observable.set<string>();
  @observable accessor typed = "";

  constructor(
    dialog: OpenDialog<ClassInfo>,
    private readonly orgId: string,
  ) {
    super(dialog, "nameAndGrade");
  }

  /**
   * The first page is set by the constructor and not through `open`, so its view is reported here.
   */
  override start(): void {
    this.#trackPage();
  }

  override open(page: NewSchoolClassPage): void {
    // The page has to change first, because `#trackPage` reads the current one.
    super.open(page);
    this.#trackPage();
  }

  override returnTo(page: NewSchoolClassPage): void {
    super.returnTo(page);
    this.#trackPage();
  }

  /* Its name, and how students sign in */

  nameClass = (): void => {
    // A name of nothing but spaces counts as missing. The name is checked before the grade, so
    // somebody who lacks both gets one message and not two.
    if (!this.name.trim()) void tell({ message: "Please enter a name for the new class!" });
    else if (!this.grade) void tell({ message: "Please select a grade for the new class!" });
    else this.open("chooseSignInMode");
  };

  chooseMode = (mode: string): void => {
    runInAction(() => {
      this.signInMode = mode;
      // The list is requested at the first choice of a mode and kept, so going back and choosing
      // again does not replace it.
      this.teachers ??= new Loaded(() => get("/api/org/get_all_org_teachers", { org_id: this.orgId }));
    });
    // The mode is already set here, which puts it into the reported path:
    // "/classCreate/qrCode/addTeachers" for a class with QR codes.
    this.open("addTeachers");
  };

  backToName(): void {
    // Cleared before the page changes, so that the reported path is "/classCreate/nameAndGrade"
    // without a mode in it.
    this.signInMode = undefined;
    this.returnTo("nameAndGrade");
  }

  /* Its teachers. Nothing is sent before the class is made. */

  @computed get #teacherRows(): readonly TeacherRow[] {
    // Empty while the teachers are loading. As a computed value, the sorted list is shared by the
    // two filters below.
    return this.teachers?.value ? byName(teacherRows(this.teachers.value)) : [];
  }

  get chosenTeachers(): readonly TeacherRow[] {
    // Follows the order of names, not the order of choosing. An id without a loaded row is left
    // out, and so is not sent by `create` either.
    return this.#teacherRows.filter(({ person_id }) => this.chosenTeacherIds.has(person_id));
  }

  get otherTeachers(): readonly TeacherRow[] {
    return this.#teacherRows.filter(({ person_id }) => !this.chosenTeacherIds.has(person_id));
  }

  chooseTeacher = (id: string): void => runInAction(() => void this.chosenTeacherIds.add(id));
  leaveOutTeacher = (id: string): void => runInAction(() => void this.chosenTeacherIds.delete(id));

  createTeacher = async (): Promise<string | undefined> => {
    const made = await openAddTeacher(this.orgId, true).result;
    if (!made) return undefined;
    // The new account has no row until the list is loaded again. `teachers` exists because
    // `chooseMode` sets it before this page opens.
    await withSpinner(undefined, this.teachers!.load());
    // Gives back the name alone; the new teacher is not put among the chosen ones here.
    return this.#teacherRows.find(({ person_id }) => person_id === made.person_id)?.fullName;
  };

  override get holdsWork(): boolean {
    // The name alone decides: a chosen grade without a name is not held back. Once the class
    // exists, there is nothing left to lose.
    return !this.created && this.name.trim() !== "";
  }

  backToMode = async (): Promise<void> => {
    const message = "Are you sure you want to go back? The data entered here will be lost.";
    // The page is compared after the answer, because it may have changed while the question was
    // open.
    if (!(await ask({ message })) || this.page !== "addTeachers") return;
    this.chosenTeacherIds.clear();
    this.returnTo("chooseSignInMode");
  };

  create = async (): Promise<void> => {
    // Together with the change to "savingClass" before the request, this keeps a second click from
    // making a second class.
    if (this.page !== "addTeachers") return;
    const { chosenTeachers } = this;
    if (!chosenTeachers.length) {
      void tell({ message: "You must assign at least 1 teacher to your class." });
      return;
    }
    this.open("savingClass");
    const reply = await orTell(
      post<{ class: ClassInfo }>("/api/org/create_org_class", {
        class_name: this.name.trim(),
        grade_level: this.grade,
        student_sign_in_mode: this.signInMode,
        org_id: this.orgId,
        teacher_ids: chosenTeachers.map(({ person_id }) => person_id).join(TEACHER_SEPARATOR),
      }),
    );
    if (!reply) {
      // The name, grade, mode and chosen teachers are untouched, so the administrator can try
      // again from here.
      this.returnTo("addTeachers");
      return;
    }
    // Here the caller gets the class straight away, and the pages about students are skipped.
    if (this.dialog.isAside) {
      this.dialog.close(reply.class);
      return;
    }
    const students = new Loaded(async () => {
      const all = await loadStudents(this.orgId);
      // A school without students has nobody to offer. The list arrives after a wait, so
      // `created`, which the last page reads, has been set by then.
      if (!all.length) this.open("classCreated");
      return all;
    });
    // Both are set in one action and before the page opens, since the students page reads them
    // without checking.
    runInAction(() => Object.assign(this, { created: reply.class, students }));
    this.open("addOrgStudents");
  };

  /* Its students. The class exists, so each joins it at once. */

  get addedStudents(): readonly StudentRow[] {
    return (this.students?.value ?? []).filter(({ person_id }) => this.addedStudentIds.has(person_id));
  }

  @computed get foundStudents(): readonly StudentRow[] {
    // The typed text is folded in the same way as `searchText`, otherwise the two would not match.
    const typed = folded(this.typed.trim());
    return (this.students?.value ?? []).filter(
      ({ person_id, searchText }) => !this.addedStudentIds.has(person_id) && searchText.includes(typed),
    );
  }

  /**
   * `isAdded` is the state that is wanted, not the present one. The sets change after the server
   * has agreed, so a failed request leaves both lists as they were.
   */
  changeStudent = async (student: StudentRow, isAdded: boolean): Promise<void> => {
    const student_id = student.person_id;
    const path = isAdded ? "/api/class/add_student_v2" : "/api/class/remove_student";
    const request = () => orTell(post(path, { class_id: this.created!.class_id, student_id }));
    if (!(await this.once(request, student_id))) return;
    runInAction(() => {
      // The class brings them back from the archive, and they stay when they are taken out of it again.
      student.isArchived = false;
      if (isAdded) this.addedStudentIds.add(student_id);
      else this.addedStudentIds.delete(student_id);
    });
  };

  /* The end */

  /** Administrators who teach as well go on in the class. */
  finish = async (): Promise<void> => {
    // An administrator who teaches goes on to a class with QR codes, but not to one where students
    // use accounts.
    const goesOn = accountStore.isOrgTeacher() && this.signInMode !== ClassSignInMode.ACCOUNT_SIGN_IN;
    if (!goesOn) {
      this.leave();
      return;
    }
    const message = "You can add students to your class from the Class Settings > Manage Students menu.";
    if (!(await tell({ message }))) return;
    this.open("loadingClass");
    // Taken before the wait, so that somebody who has gone elsewhere during the refresh is not
    // pulled into the class.
    const isHere = watchPlace();
    await refreshDashboardInfo();
    if (!isHere()) return;
    this.leave();
    navService.goToPath(`/class/${encodeURIComponent(this.created!.class_id)}`);
  };

  override leave(): void {
    if (this.created) this.dialog.close(this.created);
    else void this.dialog.leave();
  }

  /**
   * Pages without an entry in `steps` are reported under their own name. With account sign-in,
   * "savingClass" becomes "/classCreate/email/creatingClass", while "loadingClass" leaves the mode
   * out and becomes "/classCreate/classCreateFinished".
   */
  #trackPage(): void {
    const { page, signInMode } = this;
    const steps: Partial<Record<string, string>> = {
      loadingClass: "classCreateFinished",
      savingClass: "creatingClass",
    };
    const hasMode = signInMode && page !== "chooseSignInMode" && page !== "loadingClass";
    const mode = signInMode === ClassSignInMode.ACCOUNT_SIGN_IN ? "/email" : "/qrCode";
    trackingService.trackCustomPageView(`/classCreate${hasMode ? mode : ""}/${steps[page] ?? page}`);
  }
}

async function loadStudents(org_id: string): Promise<StudentRow[]> {
  const { students } = await get<{ students: ListedStudent[] }>("/api/org/all_students", { org_id });
  // Sorted by name first. The later sort by archive is stable, so names stay in order within each
  // half: Ben and Cleo, then the archived Abe and Dora.
  const rows = byName(
    students.map(({ person_id, first_name, last_name, display_name, org_person_id, archive_date }) => {
      // Without a first name the display name stands in, and the search goes by it too.
      const fullName = first_name ? wholeName({ first_name, last_name }) : display_name;
      const searchText = folded(`${fullName} ${org_person_id ?? ""}`);
      return { person_id, fullName, org_person_id, searchText, isArchived: archive_date !== null };
    }),
  );
  // After some years the archive has most of them, and only the first are shown.
  return rows.toSorted((one, other) => Number(one.isArchived) - Number(other.isArchived));
}
