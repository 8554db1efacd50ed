/*
 * Runs a feed of class posts narrowed to one skill, with the student, time span and folders taken
 * from the route. One fixed set of parameters serves both the feed's requests and the PDF export,
 * so both cover the same selection. The skill's own record comes along with a reply of the feed,
 * while class, student and folders are looked up in the shared class data.
 */
import { computed, observableRef } from "mobx";
import { classDataManager } from "../../console/data/class_data_manager";
import { skillDataService } from "../../console/data/skill_data_service";
import { navService } from "../../console/navigation/nav_service";
import { router } from "../../console/router/console_router";
import { ScreenController } from "../../console/screen";
import type { JournalFeedPage } from "../../core/records/item";
import type { SkillRecord } from "../../core/records/skill";
import type { FeedActions } from "../card/feed_card_place";
import { openExport } from "../dialogs";
import { approvePostInSight, sendBackPost } from "../records/moderation";
import { feedActions } from "./feed_actions";
import { createPostFeed } from "./post_feed";

/** The posts of a class that show one skill, perhaps of one student and time, and of some folders. */
export class SkillsFeedController extends ScreenController {
  readonly classId = this.route.params.classId ?? "";
  readonly #skillId = this.route.params.skillId ?? "";
  readonly #studentId = this.route.params.studentId;
  /** What is on show, and goes into the PDF. */
  readonly #place = {
    class_id: this.classId,
    skill_id: this.#skillId,
    student_id: this.#studentId,
    start_timestamp: this.route.params.startTimestamp,
    end_timestamp: this.route.params.endTimestamp,
    folders: this.route.params.folders,
  };
  @observableRef accessor skill: SkillRecord | null = null;

  readonly list = createPostFeed<JournalFeedPage & { skill?: SkillRecord }>({
    path: "/api/class/skills_feed",
    limit: 10,
    // The skill is asked for until it has come: the first page sends true, and once a reply has
    // brought it, later pages leave the parameter undefined.
    getParams: () => ({ ...this.#place, load_skill: this.skill ? undefined : true }),
    onReply: ({ skill }) => {
      // Replies without a skill must not wipe the one that is already on show.
      if (skill) this.skill = skill;
    },
  });

  /**
   * The two functions named here take the place of any that feedActions supplies under the same
   * names.
   */
  readonly actions: FeedActions = {
    ...feedActions(this.list),
    approveItemFn: approvePostInSight,
    sendBackAsDraftItemFn: sendBackPost,
  };

  get classInfo() {
    return classDataManager.get(this.classId);
  }

  @computed get student() {
    return classDataManager.getStudent(this.classId, this.#studentId);
  }

  get folders() {
    const ids = this.#place.folders?.split(",") ?? [];
    // An id without a known folder yields an empty array, which flatMap drops, so the screen gets
    // only folders it can draw.
    return ids.flatMap((id) => classDataManager.getFolder(this.classId, id) ?? []);
  }

  override start(): void {
    // Both are registered before the first request, so that leaving early is covered too.
    this.onLeave(() => this.list.stop());
    this.onLeave(() => this.#forgetSkills());
    classDataManager.bring(this.classId);
    this.list.loadMoreItems();
  }

  /** Scores may have changed here. The skills screens themselves know that. */
  #forgetSkills(): void {
    // The path is read when the callback runs, not when the screen starts. Anywhere in the path,
    // "skills" is enough to skip the reload mark.
    if (router.location.path.includes("skills")) return;
    skillDataService.shouldReload = true;
  }

  didClickExportButton = (): void => {
    openExport({ taskParameters: this.#place });
  };

  backToGrid = (): void => navService.goBack();
}
