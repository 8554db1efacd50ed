/*
 * Holds the state of one class's progress dashboard and carries out what its grids, filters and
 * buttons ask for. On start it checks access, begins loading, and reopens what somebody had left
 * in order to edit. Posts and activity responses open through one private method, which compares
 * counters before and after the dialog and reloads the grid if something has changed. Skills that
 * are made or edited go into the shared list of known skills, and feeds are reached by building an
 * address.
 */
import { observable, observableRef, reaction } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import { classDataManager } from "../../console/data/class_data_manager";
import { skillDataService } from "../../console/data/skill_data_service";
import { navService } from "../../console/navigation/nav_service";
import { watchPlace } from "../../console/router/watch_place";
import { ScreenController } from "../../console/screen";
import type { APPROVAL_STATUS } from "../../core/records/enums";
import type { ActivityResponse, SkillProgress } from "../../core/records/progress";
import type { StudentRecord } from "../../core/records/class_info";
import type { SkillRecord } from "../../core/records/skill";
import { trackScreenEvent } from "../../core/tracking/analytics";
import { withSpinner } from "../../design/dialogs/ask";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { openActivityResponses } from "../../activities";
import { activities, getActivityById } from "../../console/data/activities";
import { inviteFamilies, mayAddSkills, openManageSkillsModal } from "../../classes";
import { accountStore } from "../../core/account/account_store";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import { feedStateService, openItemModal } from "../../journal";
import { t } from "../../strings";
import { ClassProgress } from "../data/class_progress";
import { lookOf } from "../marks/statuses";
import { openStudentReport } from "../reports/open_report";

/** How a class stands with its activities and skills. */
export class ProgressDashboardController extends ScreenController {
  /**
   * Must stand before the progress, whose initializer reads it: fields are set in the order they
   * are written.
   */
  readonly classId = this.route.params.classId ?? "";
  readonly progress = new ClassProgress(this.classId);
  /** Made here, and not yet used. */
  @observableRef accessor addedSkill: SkillRecord | null = null;
  /**
   * Stays false until start has checked the class; the screen shows nothing before that.
   */
  @observable accessor hasAccess = false;
  /** One post or activity at a time, also while it is on its way. */
  readonly #opening = new OneAtATime();

  get classInfo() {
    return classDataManager.get(this.classId);
  }

  /**
   * Empty when the class has no colours; getProgressStatus then falls back to its own.
   */
  get colorScheme(): readonly string[] {
    return this.classInfo.skills_color_scheme_colors ?? [];
  }

  override start(): void {
    const { classId } = this;
    if (!accountStore.isAnyAdmin() && !accountStore.canAccessToClass(classId)) {
      // Its journal says why, such as that it has been archived.
      navService.goToPath(`/class/${encodeURIComponent(classId)}`, true).replace();
      // Leaves before anything is loaded or watched, with the access flag still false.
      return;
    }
    this.hasAccess = true;
    this.onLeave(this.progress.start());
    void this.progress.knownSkills.loadClass();
    // A reaction doesn't run for the value it starts with, so this reloads only when the groups
    // change later. Its disposer goes to onLeave, or it would go on reloading after the screen is
    // gone.
    this.onLeave(
      reaction(
        () => classDataManager.versions.groups,
        () => this.progress.reload(),
      ),
    );
    this.#goOnAfterEditing();
  }

  /** Somebody left a post, or the answers of an activity, to change a post. */
  #goOnAfterEditing(): void {
    // The responses are asked about first, so they win if both could be restored. If neither can,
    // the stored state is reset.
    const { viewingActivityModalId, editingItemId } = feedStateService;
    if (feedStateService.shouldRestoreResponses()) {
      void this.openResponses(viewingActivityModalId!);
    } else if (feedStateService.shouldRestoreItemModal()) {
      void this.openItem(editingItemId!);
    } else {
      feedStateService.reset();
    }
  }

  readonly #descriptions = new Map<string, string>();

  /** "Completed, 3/4 Stars". Thousands of cells share a few of them. */
  describe(status: APPROVAL_STATUS, score = 0): string {
    const key = `${status} ${score}`;
    // The first colour stands for no score, so 5 colours make a scale of 4, and a score of 3 reads
    // as 3 of 4. With a score of 0 the rating part is false and is filtered out, which leaves the
    // label alone.
    const ratingScale = this.colorScheme.length - 1;
    const text =
      this.#descriptions.get(key) ??
      [t(lookOf(status).label), score > 0 && t("progressDashboard:skillRating", { score, ratingScale })]
        .filter(Boolean)
        .join(", ");
    this.#descriptions.set(key, text);
    return text;
  }

  readonly openResponse = ({ item_id, approval_status }: ActivityResponse): void => {
    if (!item_id) return;
    trackScreenEvent(lookOf(approval_status).event, "progressDashboard");
    void this.openItem(item_id);
  };

  readonly openItem = (itemId: string): Promise<void> =>
    this.#open(() => Promise.resolve(openItemModal(itemId)));

  readonly openResponses = (promptId: string): Promise<void> =>
    this.#open(async () => {
      // Taken before the wait, so that it can tell afterwards whether the person is still in the
      // same place. If not, no dialog opens, although the activity has arrived.
      const isHere = watchPlace();
      const activity = await withSpinner("", getActivityById(promptId, this.classId));
      return isHere() ? openActivityResponses({ activity }) : undefined;
    });

  /** What is approved, deleted or rated meanwhile stands in the grid afterwards, however the dialog ends. */
  #open(open: () => Promise<Pick<OpenDialog, "closed"> | undefined>): Promise<void> {
    return this.#opening.run(async () => {
      // One sum covers both kinds of change: with a version of 7 and 2 deletions it is 9, and one
      // more deletion makes it 10, which differs and reloads the grid.
      const countChanges = () => classDataManager.versions.students + activities.deleted.size;
      const before = countChanges();
      // Cleared before opening, so that a flag found set afterwards was raised in the meantime.
      skillDataService.shouldReload = false;
      // There may be no dialog, as when the person has moved on; the comparison below then follows
      // without waiting.
      const dialog = await orTell(open());
      await dialog?.closed;
      if (countChanges() !== before || skillDataService.shouldReload) this.progress.reload();
    });
  }

  readonly openReport = (student: StudentRecord): void => {
    openStudentReport({ controller: this, student });
  };

  readonly inviteFamilies = (): void => void inviteFamilies(this.classId);

  /** All grids and boxes take the new name. */
  readonly editSkill = async (skill: SkillRecord): Promise<void> => {
    // No result means that nothing was edited, and the known skills stay as they are.
    const edited = await openManageSkillsModal({ startPage: "editSkill", skill }).result;
    if (edited) this.progress.knownSkills.take([edited]);
  };

  /** The posts that the cell counts: from the oldest to the newest, of the folders that are chosen. */
  readonly openSkillFeed = ({ skill_id, student_id, item_summaries = [] }: SkillProgress): void => {
    trackScreenEvent("goToSkillFeed", "progressDashboard");
    const dates = item_summaries.map(({ create_date }) => create_date);
    // Dates of 30, 10 and 20 give 10 and 30. Without posts the range is left out, since the
    // minimum of nothing would put Infinity into the address.
    const range = dates.length ? [Math.min(...dates), Math.max(...dates)] : [];
    const { folders } = this.progress.filters;
    const within = folders?.length ? ["folders", folders.join(",")] : [];
    const place = [this.classId, "skills_feed", skill_id, student_id, ...range, ...within];
    // Encoding each part by itself keeps the slashes between them as the only separators. Folders
    // a and b become one segment, "a%2Cb".
    navService.goToPath(`/class/${place.map(encodeURIComponent).join("/")}`);
  };

  readonly addSkill = async (): Promise<void> => {
    if (!mayAddSkills()) return;
    const skill = await openManageSkillsModal({ startPage: "createSkill" }).result;
    // Closing without a new skill leaves both the list and the notification untouched.
    if (!skill) return;
    this.progress.knownSkills.addToClass(skill);
    this.addedSkill = skill;
  };

  /** Posts are tagged in the journal. */
  readonly goToJournal = (): void => {
    navService.goToPath(`/class/${encodeURIComponent(this.classId)}`);
  };
}
