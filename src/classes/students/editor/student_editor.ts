/*
 * Holds the state of the dialog that edits one student, and saves each part with its own request.
 * Opening a page puts a fresh form in place, and a save reads that form, posts it, applies the
 * outcome to the local student and to the class data, and then returns to the main page if the
 * user is still on the same one. Saves started from the pages run through the host's once, so they
 * share one queue of attention. Many requests also pass through a guard that closes the dialog
 * when the server reports the student gone.
 */
import { observable, observableRef, runInAction } from "mobx";
import { orTell, tellError } from "../../../console/alerts/or_tell";
import { classDataManager } from "../../../console/data/class_data_manager";
import { accountStore } from "../../../core/account/account_store";
import { ApiError, OutdatedError } from "../../../core/api/api_error";
import { get, post } from "../../../core/api/request";
import type { RecordList } from "../../../core/records/account";
import {
  STUDENT_ID_TAKEN,
  type EmailEdit,
  type PersonIcon,
  type SchoolStudent,
  type SchoolStudentMatch,
} from "../../../core/records/class_students";
import type { StudentRecord } from "../../../core/records/class_info";
import { EditedRecord } from "../../../core/store/edited_record";
import { Loaded } from "../../../core/store/loaded";
import { renew } from "../../../core/store/renew";
import { MIN_STUDENT_PASSWORD_LENGTH } from "../../../core/shared/password_lengths";
import { validateEmail } from "../../../core/shared/validate_email";
import { ask, flash, tell } from "../../../design/dialogs/ask";
import { Photo } from "../../../media";
import { noteOutdatedScreen } from "../../screen_refresh";
import { openMergeStudents } from "../dialogs";
import { TEXT_PAGES, type TextPage } from "./text_pages";

export type EditorPage =
  | "studentInfo"
  | TextPage
  | "changePassword"
  | "editIcon"
  | "takePhoto"
  | "editParents"
  | "manageClasses"
  | "homeLearningCode";

/** The dialog in which a student is edited: it draws the header, and knows which page is on show. */
interface EditorHost {
  /**
   * A plain string, so it can also hold pages that are not an EditorPage.
   */
  page: string;
  /** One request at a time, whatever started it. */
  once<Result>(work: () => Promise<Result>): Promise<Result | undefined>;
  open(page: EditorPage): void;
  returnTo(page: EditorPage): void;
  /** The student on show is gone. */
  leave(): void;
}

/** Whose teachers or administrators edit the student. */
interface StudentPlace {
  /**
   * At least one of the two ids has to be set: without a class, placeParams sends orgId unchecked.
   */
  classId?: string;
  /** Of the school's own pages. */
  orgId?: string;
}

/**
 * One form shape serves the text pages and the password page. It is spread into a new object for
 * each page, so the constant itself keeps its blanks.
 */
const NOTHING = { text: "", password: "", repeated: "" };

/** Everything about one student. Each part is saved by itself. */
export class StudentEditor {
  readonly student: StudentRecord;
  /** The list from which they come knows little more than names. */
  readonly details = new Loaded(() => this.#load(), { whenNeeded: true });
  /** Somebody else looks after the student: here their account can only be read. */
  @observable accessor isGuest = false;
  /** What stands in the fields of the page on show. */
  @observableRef accessor form = new EditedRecord(NOTHING);
  readonly icons = new Loaded(
    async () => {
      const params = { student_id: this.student.person_id, ...this.placeParams };
      return (await get<RecordList<PersonIcon>>("/api/person/icons_v2", params)).objects;
    },
    { whenNeeded: true },
  );
  readonly photo = new Photo();

  constructor(
    private readonly host: EditorHost,
    student: StudentRecord,
    readonly place: StudentPlace,
  ) {
    // A copy, so edits do not reach the caller's record directly; #take passes them to the class
    // data after a save.
    this.student = observable({ ...student });
  }

  async #load(): Promise<true> {
    const params = { person_id: this.student.person_id, ...this.placeParams };
    const { student } = await this.#orLeave(
      get<{ student: SchoolStudent }>("/api/person/student/info_v2", params),
    );
    // One action, so observers never see the full record paired with the old isGuest. A reply
    // without archived_attends is what marks the user as a guest.
    runInAction(() => {
      renew(this.student, student);
      this.isGuest = !student.archived_attends;
    });
    // Only signals that loading is done. The data itself has been merged into student.
    return true;
  }

  /** A colleague may have removed the student, who still stood in the list: that is told, and nothing stays to be saved. */
  async #orLeave<Reply>(request: Promise<Reply>): Promise<Reply> {
    try {
      return await request;
    } catch (error) {
      // Other errors go on to the caller untouched. Only a student who is gone closes the dialog.
      if (!(error instanceof ApiError && error.isGone)) throw error;
      void tellError(error);
      classDataManager.removeStudent(this.place.classId ?? "", this.student.person_id);
      this.#leave();
      // Still throws after leaving, so the caller's code after the await, such as #take, does not
      // run for a student who is gone.
      throw new OutdatedError();
    }
  }

  /** Nobody is asked about a text that was for a student who is gone. */
  #leave(): void {
    // The form is cleared before the host leaves, because holdsWork would otherwise still report
    // unsaved text.
    this.form.undo();
    this.host.leave();
  }

  /**
   * The class wins when both ids are set, while schoolId below prefers the organisation.
   */
  get placeParams(): { class_id: string } | { org_id: string } {
    const { classId, orgId } = this.place;
    return classId ? { class_id: classId } : { org_id: orgId! };
  }

  /* What may be done */

  get schoolId(): string | undefined {
    // For a class page the school comes from the cached class. The result is undefined if that
    // class has none.
    const { classId, orgId } = this.place;
    return orgId ?? classDataManager.get(classId ?? "").org_id ?? undefined;
  }

  get isAdministered(): boolean {
    return accountStore.currentRole === "org_admin" || accountStore.isAdmin();
  }

  get canChangePassword(): boolean {
    // Without an email there is no password to change here, and a guest may only read. Past this
    // line any one right is enough: to the class, as an admin, or to the school directly or
    // through its district.
    if (!this.student.email || this.isGuest) return false;
    const { schoolId } = this;
    return (
      this.#teachesClass ||
      accountStore.isAdmin() ||
      (schoolId !== undefined &&
        (accountStore.canAccessToOrg(schoolId) || accountStore.canAccessToDistrictOrg(schoolId)))
    );
  }

  get #teachesClass(): boolean {
    return accountStore.canAccessToClass(this.place.classId ?? "");
  }

  get isRostered(): boolean {
    return Boolean(this.student.clever_ids?.length || this.student.classlink_ids?.length);
  }

  /* Pages */

  open = (page: EditorPage): void => {
    // Text pages start from the saved value, for instance clever_ids ["a", "b"] as "a,b". Other
    // pages start blank.
    const text = page in TEXT_PAGES ? TEXT_PAGES[page as TextPage].read(this.student) : "";
    // The form is replaced before the page opens, so the new page does not show the text of the
    // one before. Whatever the old form held is dropped.
    this.form = new EditedRecord({ ...NOTHING, text });
    this.host.open(page);
  };

  /** Back to the list of what can be edited, unless somebody has gone elsewhere meanwhile. */
  #finish(page: string): void {
    // If a name is saved while the user moves on to "editParents", host.page no longer equals
    // "editName" and they stay where they are.
    if (this.host.page === page) this.host.returnTo("studentInfo");
  }

  get holdsWork(): boolean {
    // Only these pages type into the form; on the others it says nothing about unsaved work.
    const { page } = this.host;
    return (page in TEXT_PAGES || page === "changePassword") && this.form.holdsWork;
  }

  /** What stands in the field of the page on show. */
  save = (): Promise<void> => {
    // The cast is unchecked. #saveText has entries for text pages only, so this must be called
    // from one of them.
    const page = this.host.page as TextPage;
    return this.host.once(async () => {
      // With nothing changed, saving simply goes back and sends no request.
      if (this.form.holdsWork) await this.#saveText[page](this.form.edited.text);
      else this.#finish(page);
    });
  };

  /** The lists behind the dialog follow. */
  #take(changes: Partial<StudentRecord>): void {
    // Called once the server has accepted a change. The editor's copy and the class data get the
    // same fields, and fields not named in changes stay as they are.
    runInAction(() => Object.assign(this.student, changes));
    classDataManager.editLocalStudent(this.place.classId ?? "", this.student.person_id, changes);
  }

  /* Texts */

  readonly #saveText: Record<TextPage, (typed: string) => Promise<void>> = {
    editName: (name) => this.#saveName("display_name", name),
    editStudentFirstName: (name) => this.#saveName("first_name", name),
    editStudentLastName: (name) => this.#saveName("last_name", name),
    editEmail: (email) => this.#saveEmail(email.trim()),
    editOrgId: (id) => this.#saveSchoolId(id.trim()),
    editCleverIds: (ids) => this.#saveRosterIds("clever", ids),
    editClasslinkIds: (ids) => this.#saveRosterIds("classlink", ids),
  };

  async #saveName(field: "display_name" | "first_name" | "last_name", name: string): Promise<void> {
    // Noted before the request, because host.page may have changed by the time the reply arrives.
    const { page } = this.host;
    if (!name.trim()) {
      // The saved one comes back, so that the next press leaves.
      this.form.undo();
      void tell({ message: "Please enter a name for the student!" });
      return;
    }
    const params = { student_id: this.student.person_id, [field]: name };
    const saved = await orTell(
      this.#orLeave(post<Partial<StudentRecord>>("/api/person/student/edit", params)),
    );
    if (saved) {
      // Takes the fields the server returned, not the typed text.
      this.#take(saved);
      noteOutdatedScreen();
      this.#finish(page);
    } else if (this.host.page === page) this.form.undo();
  }

  async #saveSchoolId(org_person_id: string): Promise<void> {
    // This method catches errors itself, because a taken id needs a different answer from other
    // failures.
    const { page } = this.host;
    if (!org_person_id) {
      void tell({ message: "Please enter an ID for the student!" });
      return;
    }
    const params = { student_id: this.student.person_id, org_person_id, ...this.placeParams };
    try {
      this.#take(
        await this.#orLeave(post<{ org_person_id: string }>("/api/person/student/edit_org_id", params)),
      );
      this.#finish(page);
    } catch (error) {
      const isTaken = error instanceof ApiError && error.code === STUDENT_ID_TAKEN;
      const isAdministrator =
        accountStore.isOrgAdmin() || accountStore.isDistrictAdmin() || accountStore.isAdmin();
      // A merge is offered only on the school's own pages and to administrators. Anyone else who
      // enters a taken id just gets the error.
      if (isTaken && this.place.orgId && isAdministrator)
        await this.#mergeWithHolder(this.place.orgId, org_person_id);
      else void tellError(error);
    }
  }

  /** Somebody at the school has the id already: perhaps the same child. */
  async #mergeWithHolder(org_id: string, student_org_id: string): Promise<void> {
    const isSame = await ask({
      title: "Merge Students",
      message:
        "A student with this ID already exists in your school. Would you like to merge these students?",
      ok: "Yes",
      tone: "SUCCESS",
    });
    if (!isSame) return;
    const params = { org_id, student_org_id };
    const reply = await orTell(get<SchoolStudentMatch>("/api/org/lookup_student", params));
    // The holder of the id goes first and the student being edited second, so the latter is the
    // one that leaves the class data. An empty reply means the lookup failed, which is different
    // from a reply without a student.
    if (reply?.student) await this.#merge([reply.student, this.student as SchoolStudent]);
    else if (reply) void tell({ message: "Student not found! Please try again." });
  }

  /** The first one stays, so what shows the other one is out of date. */
  async #merge(students: readonly [SchoolStudent, SchoolStudent]): Promise<void> {
    const { classId = "", orgId } = this.place;
    // Without a result from the merge dialog nothing changes and the editor stays open.
    if (!(await openMergeStudents({ students, orgId }).result)) return;
    classDataManager.removeStudent(classId, students[1].person_id);
    noteOutdatedScreen();
    this.#leave();
  }

  async #saveEmail(email: string): Promise<void> {
    const { page } = this.host;
    if (email && !validateEmail(email)) {
      void tell({ message: "Please enter a valid email for the student!" });
      return;
    }
    // A valid address needs no question. An empty one removes the sign-in address, so it counts as
    // confirmed only if the user agrees.
    const isSure =
      email ||
      (await ask({
        message:
          "This student will no longer be able to sign in with an email address, and may lose access to their account. Are you sure this is what you want to do?",
        ok: "Remove address",
        tone: "DANGER",
      }));
    if (!isSure) return;
    const params = { student_id: this.student.person_id, email, ...this.placeParams };
    const reply = await orTell(this.#orLeave(post<EmailEdit>("/api/person/student/edit_email", params)));
    if (!reply) return;
    const { student, existing_email_user: holder } = reply;
    if (holder) {
      // Here the edited student comes first and the holder of the address is dropped, the reverse
      // of #mergeWithHolder.
      await this.#merge([student, holder]);
      return;
    }
    // Must be read before #take, which overwrites the old email. A student who had none gets an
    // address and is then led on to "changePassword"; one who had an address returns to the main
    // page.
    const isFirst = !this.student.email;
    this.#take({ email: student.email });
    if (isFirst && this.host.page === page) this.open("changePassword");
    else this.#finish(page);
  }

  async #saveRosterIds(provider: "clever" | "classlink", ids: string): Promise<void> {
    const { page } = this.host;
    const field = `${provider}_ids` as const;
    // The remove flag is true only when ids were saved and the field is now blank: ["a"] with " "
    // typed gives true, while no saved ids with "" gives false. Only classlink adds org_id, since
    // spreading false adds nothing.
    const params = {
      student_id: this.student.person_id,
      [field]: ids,
      [`remove_${field}`]: Boolean(this.student[field]?.length) && !ids.trim(),
      ...(provider === "classlink" && { org_id: this.schoolId }),
    };
    const reply = await orTell(
      this.#orLeave(post<{ student: StudentRecord }>(`/api/person/student/edit_${field}`, params)),
    );
    if (reply) this.#take({ [field]: reply.student[field] });
    this.#finish(page);
  }

  /* Password */

  /** One password alone says nothing yet. */
  get isPasswordTyped(): boolean {
    const { password, repeated } = this.form.edited;
    return Boolean(password && repeated);
  }

  savePassword = (): Promise<void> =>
    this.host.once(async () => {
      const { password, repeated } = this.form.edited;
      // Checked here before anything is sent. A mismatch or a short password leaves the form as
      // typed.
      if (password !== repeated || password.length < MIN_STUDENT_PASSWORD_LENGTH) {
        void tell({
          title: "Invalid Password Submission",
          message:
            "Please enter matching passwords that are at least 4 characters in length or clear fields to go back",
        });
        return;
      }
      const params = { student_id: this.student.person_id, new_password: password };
      const isSaved = await orTell(
        this.#orLeave(
          this.#teachesClass
            ? post("/api/person/student/change_password_in_class", {
                ...params,
                class_id: this.place.classId,
              })
            : post("/api/person/student/change_password", { ...params, org_id: this.schoolId }),
        ),
      );
      if (!isSaved) return;
      void flash("New password saved", 1500);
      // Clears the typed passwords, so that holdsWork does not count them as unsaved.
      this.form.undo();
      this.#finish("changePassword");
    });

  /* Pictures */

  /** The student's own photo stands last. */
  withPhoto(icons: readonly PersonIcon[]): readonly PersonIcon[] {
    const { profile_photo_url: thumbnail_url = "", profile_photo_id: icon_id = "" } = this.student;
    if (!this.#hasPhoto(icons)) return icons;
    return [...icons, { icon_id, thumbnail_url, display_name: "Custom Profile Icon" }];
  }

  #hasPhoto(icons: readonly PersonIcon[]): boolean {
    // A photo is the student's own if its URL matches none of the given icons. With icons "x" and
    // "y", a URL "x" is a chosen icon, while "z" is a photo.
    const { profile_photo_url: url } = this.student;
    return Boolean(url) && !icons.some(({ thumbnail_url }) => thumbnail_url === url);
  }

  selectIcon = (photo_id: string): Promise<void> =>
    this.host.once(async () => {
      // Until the icons have loaded the list counts as empty, so any picture is treated as a photo
      // and the question is asked.
      const isSure =
        !this.#hasPhoto(this.icons.value ?? []) ||
        (await ask({
          title: "Replace Photo?",
          message: `The photo of ${this.student.display_name} will be deleted.`,
          ok: "Use Icon",
          tone: "DANGER",
        }));
      if (isSure) await this.#setPhoto(photo_id);
    });

  uploadPhoto = (): Promise<void> =>
    this.host.once(async () => {
      const { person_id } = this.student;
      const params = { person_id, image_data: this.photo.data };
      const reply = await orTell(post<{ url: string }>("/api/person/upload_profile_photo", params));
      // Two steps: the upload returns a URL, which is then set as the photo id. If either fails,
      // the page stays open for another try.
      if (!reply || !(await this.#setPhoto(reply.url))) return;
      this.#finish("takePhoto");
    });

  async #setPhoto(photo_id: string): Promise<boolean> {
    const { person_id } = this.student;
    const reply = await orTell(
      post<{ profile_photo_url: string }>("/api/person/set_profile_photo", { person_id, photo_id }),
    );
    // The false result lets uploadPhoto keep its page open. The local student keeps the old
    // picture.
    if (!reply) return false;
    this.#take({ profile_photo_url: reply.profile_photo_url, profile_photo_id: photo_id });
    noteOutdatedScreen();
    return true;
  }
}
