/*
 * Keeps the state of a dialog in which each listed class has its own students, skills, folders and
 * dates. The list holds the same objects as the map of choices, so what a chooser page changes
 * through the edited choice shows on the card. A page is opened through openFor, which notes the
 * class first, because the edited choice is looked up by that id. Assigning turns the whole list
 * into one request and closes the dialog with the copies it returns.
 */
import { computed, observable, observableRef } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import { PagedModel } from "../../console/paged_dialog/paged_model";
import type { ClassSummary } from "../../core/records/account";
import type { Activity } from "../../core/records/activity";
import { flash } from "../../design/dialogs/ask";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { FolderChoice } from "../../journal";
import { editOwnCopy } from "../editing/edit_own_copy";
import { createClassCopies } from "../library_requests";
import { ClassAssignment, skillsOf, toClassMaps } from "./class_assignment";
import type { Assigned } from "./tell_assigned";

export type AssignPage = "home" | "students" | "skills" | "folders";

export interface AssignInputs {
  activity: Activity;
  /** Those that the teacher teaches. */
  classes: readonly ClassSummary[];
}

/** Gives an activity to one or several classes, each in its own way, in one step. */
export class AssignActivity extends PagedModel<AssignPage, Assigned> {
  @observableRef accessor activity: Activity;
  readonly classes: readonly ClassSummary[];
  /** What has been chosen for any class, also for those that were taken off the list. */
  readonly #choices = new Map<string, ClassAssignment>();
  @observableRef accessor listed: readonly ClassAssignment[] = [];
  /** Whose students, skills or folders are being chosen; back on the list its card is in sight. */
  @observable accessor editedClassId: string | undefined;
  folders: FolderChoice | undefined;

  constructor(dialog: OpenDialog<Assigned>, { activity, classes }: AssignInputs) {
    super(dialog, "home");
    this.activity = activity;
    this.classes = classes;
    // Comes last, as it picks the first free class out of the classes set just above. With no
    // classes the list stays empty.
    this.addClass();
  }

  @computed private get skills(): readonly string[] {
    return skillsOf(this.activity);
  }

  get edited(): ClassAssignment {
    return this.choiceOf(this.editedClassId!);
  }

  choiceOf(classId: string): ClassAssignment {
    // Skills are passed as a function, so that they are read from the activity of that moment,
    // also after an edit has replaced it.
    const known = this.#choices.get(classId) ?? new ClassAssignment(classId, () => this.skills);
    this.#choices.set(classId, known);
    return known;
  }

  /** The classes that one card offers: its own, and those without a card. */
  offeredFor(choice?: ClassAssignment): ClassSummary[] {
    // With classes 1, 2 and 3 and cards for 1 and 2, the first card offers 1 and 3. Without a card
    // given, only 3 is left, and that is what addClass takes.
    const taken = new Set(this.listed.filter((other) => other !== choice).map(({ classId }) => classId));
    return this.classes.filter(({ class_id }) => !taken.has(class_id));
  }

  readonly addClass = (): void => {
    const next = this.offeredFor()[0];
    if (next) this.listed = [...this.listed, this.choiceOf(next.class_id)];
  };

  replaceClass(choice: ClassAssignment, classId: string): void {
    // Going on with the same class would wipe its own students and tags, as both choices would be
    // one object.
    if (classId === choice.classId) return;
    choice.forgetPeopleAndTags();
    const next = this.choiceOf(classId);
    next.takeDates(choice);
    this.listed = this.listed.map((other) => (other === choice ? next : other));
  }

  removeClass(choice: ClassAssignment): void {
    choice.forgetPeopleAndTags();
    this.listed = this.listed.filter((other) => other !== choice);
  }

  openFor({ classId }: ClassAssignment, page: AssignPage): void {
    this.editedClassId = classId;
    // Made anew at each visit, for the class whose card was used.
    if (page === "folders") this.folders = new FolderChoice(classId, true);
    this.open(page);
  }

  override get holdsWork(): boolean {
    // The page is checked too, because the folder choice stays here after its page is left.
    return this.page === "folders" && Boolean(this.folders?.holdsWork);
  }

  override get holdsChoices(): boolean {
    // One untouched card for the first class is how the dialog opens, so that alone doesn't count
    // as a choice.
    const [first, ...others] = this.listed;
    const isOtherClass = others.length > 0 || first?.classId !== this.classes[0]?.class_id;
    return isOtherClass || Boolean(first?.isChosen);
  }

  readonly goHome = (): void => this.returnTo("home");

  readonly edit = async (): Promise<void> => {
    const activity = await this.once(() => editOwnCopy(this.activity));
    if (activity) this.activity = activity;
  };

  readonly assign = async (): Promise<void> => {
    const copies = await this.once(() =>
      orTell(
        createClassCopies({
          prompt_id: this.activity.prompt_id,
          check_warnings: true,
          ...toClassMaps(this.listed),
        }),
      ),
    );
    // Without copies the dialog stays open with all that was chosen, ready for another try.
    if (!copies) return;
    this.dialog.close({ activity: this.activity, copies });
    // One copy that isn't scheduled is enough for the words to say assigned: of two classes, one
    // starting now and one next week, the teacher reads "Activity Assigned!".
    const isLater = copies.every(({ state }) => state === "scheduled");
    await flash(isLater ? "Activity Scheduled!" : "Activity Assigned!", 2000);
  };
}
