/*
 * Holds the state of the dialog about the students of a class and carries out what teachers do
 * there: adding by name, from a pasted list, by school id or from the directory, then removing and
 * combining. It keeps no list of its own but reads the one in classDataManager, and writes changes
 * there once the server has accepted them, so other screens follow. A request that fails gives
 * nothing through orTell, and the action ends before local data is touched. Removing and combining
 * work on the student in editor, so openStudent has to come first.
 */
import { action, observable, observableRef, runInAction } from "mobx";
import { orTell } from "../../../console/alerts/or_tell";
import { classDataManager, type CachedClass } from "../../../console/data/class_data_manager";
import { PagedModel } from "../../../console/paged_dialog/paged_model";
import { router } from "../../../console/router/console_router";
import { accountStore } from "../../../core/account/account_store";
import { get, post } from "../../../core/api/request";
import type { MergeOptions, SchoolStudent } from "../../../core/records/class_students";
import { ClassSignInMode } from "../../../core/records/enums";
import type { StudentRecord } from "../../../core/records/class_info";
import { readNames } from "../../../core/shared/name_list";
import { tidyName } from "../../../core/shared/names";
import { Loaded } from "../../../core/store/loaded";
import { ask, flash, tell } from "../../../design/dialogs/ask";
import type { OpenDialog } from "../../../design/dialogs/open_dialog";
import { isolated } from "../../../strings";
import { openFamilyInviteScreen } from "../../families/open_invite_screen";
import { noteOutdatedScreen, refreshScreenAfter } from "../../screen_refresh";
import { addStudents, takeAddedStudents } from "../add_students";
import { openClassStudent, openSchoolDirectory } from "../dialogs";
import { StudentEditor, type EditorPage } from "../editor/student_editor";
import { askToAdd, partNames } from "../listed_names";

type Page = "loadingClass" | "classList" | "bulkAdd" | "mergeStudents" | EditorPage;

/** The students of a class, and everything that their teachers change about them. */
export class ClassList extends PagedModel<Page> {
  @observable accessor newName = "";
  @observable accessor pastedNames = "";
  @observable accessor schoolStudentId = "";
  /** Whom the list has to show. */
  @observable accessor newStudentId: string | undefined = undefined;
  /** Whose journals can be combined with that of the student on show. */
  @observableRef accessor mergeOptions!: Loaded<MergeOptions["sections"]>;
  /** Of the student whose row was pressed. */
  @observableRef accessor editor!: StudentEditor;

  constructor(
    dialog: OpenDialog<unknown>,
    readonly classId: string,
  ) {
    super(dialog, "loadingClass");
    // The journal has them most often.
    if (this.#isKnown) this.page = "classList";
    refreshScreenAfter(dialog);
  }

  override start(): void {
    void this.load();
  }

  /**
   * With students known, the list is on show already: they are fetched anew behind it, and a
   * failure is merely told. Otherwise the loading page stays until both requests are through, and
   * the returned name says which page comes next.
   */
  load = async (): Promise<void> => {
    const bringStudents = async () => {
      await classDataManager.load(this.classId);
      await classDataManager.getStudents(this.classId);
      return "classList" as const;
    };
    if (this.#isKnown) await orTell(bringStudents());
    else await this.openAfter("loadingClass", bringStudents);
  };

  /** Whoever sees no students because these didn't come must not think that the class has none. */
  get #isKnown(): boolean {
    // Undefined means not loaded, while a class without students has an empty list and counts as
    // known.
    return this.classInfo.students !== undefined;
  }

  /** The class that all screens share: its list is the only one. */
  get classInfo(): Partial<CachedClass> {
    return classDataManager.get(this.classId);
  }

  /**
   * Empty also while nothing has loaded, so an empty result alone doesn't prove that the class has
   * no students.
   */
  get students(): readonly StudentRecord[] {
    return this.classInfo.students?.objects ?? [];
  }

  /** Students come by themselves, with accounts of their own. */
  get isEmailClass(): boolean {
    // False as well while the sign-in mode hasn't come yet.
    return this.classInfo.student_sign_in_mode_v2 === ClassSignInMode.ACCOUNT_SIGN_IN;
  }

  /**
   * Keeps the text just as typed. Trimming and tidying wait until it is sent, or they would change
   * the text under the cursor.
   */
  @action type(field: "newName" | "pastedNames" | "schoolStudentId", text: string): void {
    this[field] = text;
  }

  /* Adding */

  addStudent = () =>
    this.once(async () => {
      // The raw text is kept beside the tidied name, because the field is compared with it after
      // the reply. Compared with the tidied name, a field that tidying changes would never be
      // emptied.
      const typed = this.newName;
      const student_name = tidyName(typed);
      if (!student_name) {
        void tell({ message: "Please enter a name for the new student!" });
        return;
      }
      const params = { student_name, class_id: this.classId };
      const request = post<StudentRecord>("/api/class/add_student_v2", params);
      const student = await orTell(request);
      if (!student) return;
      classDataManager.addStudent(this.classId, student);
      // Code after an await is outside any action, so both changes are wrapped to reach observers
      // together. By then the student is in the shared list, so the row that newStudentId points
      // to exists.
      runInAction(() => {
        // The next name may stand there already.
        if (this.newName === typed) this.newName = "";
        this.newStudentId = student.person_id;
      });
    });

  /**
   * Without a list the page starts empty, so what was left from an earlier visit is gone.
   */
  @action openPasting(list = ""): void {
    this.pastedNames = list;
    this.open("bulkAdd");
  }

  addPasted = async (): Promise<void> => {
    if (!this.pastedNames) {
      void tell({ message: "Please enter at least one student name." });
      return;
    }
    const { added, known } = partNames(readNames(this.pastedNames), this.students);
    // While something else is running, not even the question appears. The names were parted before
    // it, so what is confirmed is what is sent.
    if (this.isBusy || !(await askToAdd(added.length, known))) return;
    await this.once(async () => {
      // addStudents resolves with nothing, which would look just like a failure here. Turning it
      // into true keeps the two apart.
      const isDone = await orTell(addStudents(added, this.classId).then(() => true));
      if (!isDone) return;
      // Emptied before the page changes, so holdsWork no longer sees names that have been added
      // already.
      this.pastedNames = "";
      if (this.page === "bulkAdd") this.returnTo("classList");
      void flash("Students Added!", 2500);
    });
  };

  /**
   * Only the page on show counts: pasted names, unless they are just blanks, or else the work in
   * the editor. The editor is missing until a student has been opened, in spite of its type, hence
   * the question mark.
   */
  override get holdsWork(): boolean {
    if (this.page === "bulkAdd") return this.pastedNames.trim() !== "";
    return this.editor?.holdsWork ?? false;
  }

  leavePasting = async (): Promise<void> => {
    const question = "Are you sure you want to go back? The data entered here will be lost.";
    if (this.holdsWork && !(await ask({ message: question }))) return;
    // The page is looked at again, since it may have changed while the question was open.
    if (this.page === "bulkAdd") this.returnTo("classList");
  };

  /** By the school's own id, in schools that don't show teachers their directory. */
  lookupStudent = () =>
    this.once(async () => {
      // Trimmed here and in the comparison below, so a blank typed after the id during the request
      // doesn't keep the field from being emptied.
      const typed = this.schoolStudentId.trim();
      if (!typed) {
        void tell({ message: "Please enter a Student ID to lookup!" });
        return;
      }
      const params = { class_id: this.classId, id_or_email: typed };
      const reply = await orTell(get<{ student?: SchoolStudent }>("/api/class/lookup_org_student", params));
      if (!reply) return;
      runInAction(() => {
        if (this.schoolStudentId.trim() === typed) this.schoolStudentId = "";
      });
      // A reply without a student is no failure: the next dialog then opens with the typed id and
      // nothing found. Only one who attends this class already ends the lookup here.
      const { student } = reply;
      if (student?.attends_ids?.includes(this.classId)) {
        void tell({
          message: `${isolated(student.display_name)} (Student ID: ${typed}) is already in this class.`,
        });
        return;
      }
      const addedId = await openClassStudent({ classId: this.classId, typed, found: student }).result;
      if (addedId) this.newStudentId = addedId;
    });

  openDirectory = async (): Promise<void> => {
    const { org_id } = this.classInfo;
    // Any one of the three rights is enough, but without an org_id none is asked for and the user
    // is sent to the school.
    const isAtSchool =
      org_id &&
      (accountStore.canAccessToOrg(org_id) ||
        accountStore.canAccessToDistrictOrg(org_id) ||
        accountStore.isTeacherInOrg(org_id));
    if (!isAtSchool) {
      void tell({
        message:
          "You are not able to add students to this class. Please contact a teacher or administrator in the school to add students to this class.",
      });
      return;
    }
    const added = await openSchoolDirectory({ classInfo: this.classInfo as CachedClass }).result;
    if (added) takeAddedStudents(added);
  };

  /* One student */

  openStudent(student: StudentRecord): void {
    const { orgId } = router.current?.params ?? {};
    // The pages that open next read the editor while they are drawn, so it has to be in place
    // before the page changes.
    this.editor = new StudentEditor(this, student, { classId: this.classId, orgId });
    this.open("studentInfo");
  }

  removeStudent = async (): Promise<void> => {
    // Read before the question, so the answer applies to the student it was asked about.
    const { person_id } = this.editor.student;
    const isSure = await ask({
      title: "Permanently Remove Student?",
      message: this.isEmailClass
        ? "This student and any connected parents will lose access to their Kivora data from your class. If the student cannot sign in, you can change their password. Do not remove them from the class."
        : "This student and any connected parents will lose access to all of their Kivora data from your class. This cannot be undone.",
      ok: "Remove Student",
      tone: "DANGER",
    });
    if (!isSure) return;
    await this.once(async () => {
      const params = { student_id: person_id, class_id: this.classId };
      if (!(await orTell(post("/api/class/remove_student", params)))) return;
      classDataManager.removeStudent(this.classId, person_id);
      this.returnTo("classList");
    });
  };

  inviteFamilies(): void {
    openFamilyInviteScreen(this.classInfo as CachedClass);
  }

  /* Two accounts of one child */

  openMerge = (): void => {
    const params = { student_id: this.editor.student.person_id, class_id: this.classId };
    const load = () => get<MergeOptions>("/api/class/merge_student/options", params);
    // Sections without students are dropped, so sections of 0 and 3 leave one, and if all are
    // empty the result is an empty list, for which the page has a text of its own.
    const options = new Loaded(async () => (await load()).sections.filter(({ objects }) => objects.length));
    this.mergeOptions = options;
    this.open("mergeStudents");
  };

  mergeWith = async (other: StudentRecord): Promise<void> => {
    const { student } = this.editor;
    const isSure = await ask({
      title: "Confirm Combine Journals",
      message: `Combine ${withEmail(student)} with ${withEmail(other)}. This cannot be undone.`,
      ok: "Permanently Combine",
      tone: "NEUTRAL",
    });
    if (!isSure) return;
    await this.once(async () => {
      const params = { from_student_id: student.person_id, to_student_id: other.person_id };
      const path = "/api/class/merge_student/merge";
      if (!(await orTell(post(path, { ...params, class_id: this.classId })))) return;
      // Which row stays depends on the address, not on the direction of the request. If the
      // student on show has an email, that row stays and the other goes; if not, the other stays,
      // even when it has no address either.
      const [stays, goes] = student.email ? [student, other] : [other, student];
      classDataManager.removeStudent(this.classId, goes.person_id);
      // The journals are still being combined when the reply comes, so the remaining row gets the
      // status for which the list shows a note.
      classDataManager.editLocalStudent(this.classId, stays.person_id, { merge_status: "in_progress" });
      noteOutdatedScreen();
      this.returnTo("classList");
      void tell({
        title: "Success!",
        message: "It may take a few minutes for journals to combine. Please be patient.",
      });
    });
  };
}

function withEmail({ display_name, email }: StudentRecord): string {
  return email ? `${display_name} (${email})` : display_name;
}
