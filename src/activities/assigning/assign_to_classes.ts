/*
 * Lets a teacher tick classes, adjust students and tags for each, and set one common start, then
 * sends the activity to the ticked ones. Each class has its ClassAssignment from the beginning,
 * and ticking only decides which of them are sent. The picker page edits one of these and the
 * start page fills a pending time, which counts once it is taken. Assigning first saves a foreign
 * activity to the teacher's library, asking before each step whether the browser is online.
 */
import type { Dayjs } from "dayjs";
import { computed, observable, observableRef, runInAction } from "mobx";
import { afterWarning } from "../../console/alerts/after_warning";
import { orTell } from "../../console/alerts/or_tell";
import { PagedModel } from "../../console/paged_dialog/paged_model";
import type { StartTime } from "../../console/elements/select_date";
import type { ClassSummary } from "../../core/records/account";
import type { Activity } from "../../core/records/activity";
import { withSpinner } from "../../design/dialogs/ask";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { dayjs } from "../../strings";
import { createClassCopies } from "../library_requests";
import { isOwn } from "../card/card_texts";
import { saveToMyLibrary } from "../library/deeds";
import { ClassAssignment, skillsOf, toClassMaps } from "./class_assignment";
import { ClassPicker } from "./class_picker";
import type { Assigned } from "./tell_assigned";

export type AssignToClassesPage = "classes" | "picker" | "start";

/** Gives an activity to the classes that a teacher ticks, with one start for all. It is in their library first. */
export class AssignToClasses extends PagedModel<AssignToClassesPage, Assigned> {
  @observableRef accessor activity: Activity;
  /** By their ids, in the order in which they were ticked. */
  readonly ticked = observable.set<string>();
  readonly choices: ReadonlyMap<string, ClassAssignment>;
  @observableRef accessor publishDate: Dayjs | undefined;
  /** The teacher has thought about the start, whatever came of it. */
  @observable accessor isScheduled = false;
  /**
   * Follows the date chooser while its page is open. An empty value means no date, and publishDate
   * stays as it was until takeStart.
   */
  @observable accessor pendingStart: StartTime = "";
  @observableRef accessor picker: ClassPicker | undefined;
  /** How far the activity had come when the connection went. */
  @observable accessor lostAfter: "nothing" | "saving" | undefined;

  constructor(
    dialog: OpenDialog<Assigned>,
    activity: Activity,
    readonly classes: readonly ClassSummary[],
  ) {
    super(dialog, "classes");
    this.activity = activity;
    this.choices = new Map(
      classes.map(({ class_id }) => [class_id, new ClassAssignment(class_id, () => this.skills)]),
    );
    // With a single class there is nothing to pick, so it starts out ticked.
    if (classes.length === 1) this.toggle(classes[0]!.class_id);
  }

  @computed private get skills(): readonly string[] {
    return skillsOf(this.activity);
  }

  override get holdsWork(): boolean {
    return this.page === "picker" && Boolean(this.picker?.folders.holdsWork);
  }

  override get holdsChoices(): boolean {
    // They were told that it is lost.
    if (this.lostAfter) return false;
    // The tick of a single class was set by the constructor, so it isn't a choice that could be
    // lost.
    const isTicked = this.ticked.size > 0 && this.classes.length > 1;
    return (
      isTicked ||
      this.publishDate !== undefined ||
      [...this.choices.values()].some(({ isChosen }) => isChosen)
    );
  }

  toggle(classId: string): void {
    // delete tells whether the id was there, so add runs only for a class that wasn't ticked. One
    // ticked again goes to the end of the order.
    runInAction(() => this.ticked.delete(classId) || this.ticked.add(classId));
  }

  readonly goBack = (): void => this.returnTo("classes");

  pick(classId: string): void {
    // Must be set before the page opens, because that page reads the picker without checking for
    // it.
    this.picker = new ClassPicker(this.choices.get(classId)!, this.activity.prompt_id);
    this.open("picker");
  }

  /** Whoever chooses students means to assign it to them. */
  readonly takePicked = (): void => {
    const { classId } = this.picker!.choice;
    this.picker!.done();
    // Adds instead of toggling, as a class that was ticked already would otherwise lose its tick
    // here.
    this.ticked.add(classId);
    this.goBack();
  };

  readonly takeStart = (): void => {
    const { pendingStart } = this;
    runInAction(() => {
      // The time is in seconds, as dayjs.unix expects. An empty one clears an earlier date, yet
      // isScheduled still turns true, and the button then says that it starts immediately.
      this.publishDate = pendingStart ? dayjs.unix(pendingStart) : undefined;
      this.isScheduled = true;
    });
    this.goBack();
  };

  readonly assign = async (): Promise<void> => {
    const assigned = await this.once(() => withSpinner("Assigning Activity...", this.#assign()));
    // Undefined after a failure or a lost connection, and then the dialog stays open.
    if (assigned) this.dialog.close(assigned);
  };

  async #assign(): Promise<Assigned | undefined> {
    if (this.#isLost("nothing")) return undefined;
    if (!isOwn(this.activity)) {
      const copy = await saveToMyLibrary(this.activity.prompt_id);
      if (!copy) return undefined;
      // From here on the copy is what gets assigned, and a later attempt starts from it instead of
      // from the foreign activity.
      this.activity = copy;
      if (this.#isLost("saving")) return undefined;
    }
    const { activity, publishDate } = this;
    // The lookup can't fail, as ticks come from the same classes for which the choices were made.
    const choices = [...this.ticked].map((classId) => this.choices.get(classId)!);
    // The request is a function of check_warnings, so that it can be sent with either value. False
    // becomes undefined. The one start goes beside the maps of the classes, in seconds, and is
    // undefined when no date was taken.
    const copies = await orTell(
      afterWarning((check_warnings) =>
        createClassCopies({
          prompt_id: activity.prompt_id,
          ...toClassMaps(choices),
          check_warnings: check_warnings || undefined,
          scheduled_publish_date: publishDate?.unix(),
        }),
      ),
    );
    return copies && { activity, copies };
  }

  /** What has been sent arrives, however long that takes: so this is asked before. */
  #isLost(after: "nothing" | "saving"): boolean {
    // Offline is a sure sign, but online only means that there is some network, so a request can
    // still fail after this.
    if (navigator.onLine) return false;
    this.lostAfter = after;
    return true;
  }
}
