/*
 * Creates a teacher's account, or moves an existing one into the school, and closes the dialog
 * with that teacher. `create` sends the form, and the reply decides the way: a question about
 * moving, the choice of classes, or the end. `teacher` is set before any of these, because `move`,
 * `finish` and the class picker's requests rely on it. Adding to classes happens one request at a
 * time, after the account has been made.
 */
import { observable, observableRef, runInAction } from "mobx";
import { ClassMembership } from "../../../classes";
import { orTell } from "../../../console/alerts/or_tell";
import { PagedModel } from "../../../console/paged_dialog/paged_model";
import { post } from "../../../core/api/request";
import type { ClassTeacherChange } from "../../../core/records/classes";
import type { NewTeacherReply, OutsideTeacher } from "../../../core/records/school_people";
import { validateEmail } from "../../../core/shared/validate_email";
import { flash, tell } from "../../../design/dialogs/ask";
import type { OpenDialog } from "../../../design/dialogs/open_dialog";
import { transferTeachers } from "../transfer_teachers";

export type NewTeacherPage = "getTeacherInfo" | "processing" | "mergeTeacher" | "addToClasses";

/** A new account at the school, or one that is there already and moves into it. */
export class NewTeacher extends PagedModel<NewTeacherPage, OutsideTeacher> {
  /**
   * `create` takes the values by position, so the order of these keys must stay first name, last
   * name, email.
   */
  readonly form = observable({ first_name: "", last_name: "", email: "" });
  @observableRef accessor teacher: OutsideTeacher | undefined = undefined;
  @observable accessor hasConfirmedTransfer = false;
  @observableRef accessor classes: ClassMembership | undefined = undefined;
  @observable accessor name = "";

  constructor(
    dialog: OpenDialog<OutsideTeacher>,
    private readonly orgId: string,
    private readonly skipsClasses: boolean,
  ) {
    super(dialog, "getTeacherInfo");
  }

  create = async (): Promise<void> => {
    // The page turns to "processing" before the request goes out, so a second submit ends here and
    // no second account is asked for.
    if (this.page !== "getTeacherInfo") return;
    const [first_name, last_name, email] = Object.values(this.form).map((text) => text.trim());
    if (!first_name || !last_name) {
      void tell({
        title: "Missing Information",
        message: "Please enter a first name, last name, and email for your new teacher.",
      });
      return;
    }
    // Catches an empty email too, since the check above looks at the names alone.
    if (!validateEmail(email ?? "")) {
      void tell({ title: "Invalid Email", message: "Please enter a valid email address." });
      return;
    }
    this.open("processing");
    const params = { first_name, last_name, email, org_id: this.orgId };
    // A reply that offers to move an account has not created one, so it does not count as done.
    const isDone = (reply: NewTeacherReply) => !reply.move_existing_teacher;
    const reply = await orTell(post<NewTeacherReply>("/api/org/create_org_teacher", params, { isDone }));
    if (!reply) {
      // The form keeps its text for another try.
      this.returnTo("getTeacherInfo");
      return;
    }
    this.teacher = reply.teacher_obj;
    if (reply.move_existing_teacher) this.open("mergeTeacher");
    else if (this.skipsClasses || this.dialog.isAside) this.finish();
    else await this.#chooseClasses(reply.teacher_obj.display_name);
  };

  /** The account exists by now: whatever happens here, nothing makes it a second time. */
  async #chooseClasses(name: string): Promise<void> {
    // The classes that the server has confirmed. A failed request leaves the set alone, and
    // `change` reports false.
    const taught = observable.set<string>();
    const { person_id: teacher_id } = this.teacher!;
    const classes = new ClassMembership({
      orgId: this.orgId,
      // Reads the set afresh at each call, so the picker gets the present classes and not those of
      // the start.
      ids: () => [...taught],
      change: async (class_id, isAdded) => {
        const path = isAdded ? "/api/org/add_teacher_to_class" : "/api/class/remove_teacher";
        const params = { org_id: this.orgId, teacher_id, class_id };
        const reply = await orTell(post<ClassTeacherChange>(path, params));
        runInAction(() => reply && (isAdded ? taught.add(class_id) : taught.delete(class_id)));
        return reply !== undefined;
      },
    });
    // Set before the page opens, because its body reads `classes` without checking.
    runInAction(() => Object.assign(this, { classes, name }));
    this.open("addToClasses");
    // With no classes to choose from, the dialog closes by itself and a short notice takes the
    // place of the page.
    if (!(await classes.isEmpty())) return;
    this.finish();
    await flash("Teacher Successfully Added", 1500);
  }

  override get holdsWork(): boolean {
    // On the page of classes the account already exists, so leaving loses nothing. Before that,
    // one filled field is enough.
    return this.page !== "addToClasses" && Object.values(this.form).some(Boolean);
  }

  /** Escape, too, hands over whoever has been made. */
  override leave(): void {
    if (this.page === "addToClasses") this.finish();
    else void this.dialog.leave();
  }

  /**
   * Needs `teacher`, so it must not be called before a reply has come.
   */
  finish = (): void => this.dialog.close(this.teacher!);

  /* An account that exists */

  forgetTeacher(): void {
    // The confirmation is dropped with the teacher, so agreeing to move one account never carries
    // over to the next. The form keeps its text.
    runInAction(() => Object.assign(this, { teacher: undefined, hasConfirmedTransfer: false }));
    this.returnTo("getTeacherInfo");
  }

  move = async (): Promise<void> => {
    if (!this.hasConfirmedTransfer) {
      void tell({ message: "Please click the checkbox to move this teacher account into your school." });
      return;
    }
    await this.once(async () => {
      // When the transfer does not go through, the dialog stays open on the same question.
      if (!(await transferTeachers(this.orgId, [this.teacher!.person_id]))) return;
      this.finish();
      await tell({ message: "You will be emailed when the teacher account transfer is complete" });
    });
  };
}
