/*
 * Loads the skills of a post with their scores, and on saving sends the difference between those
 * scores and the ticked ones. The scores noted by start() are the base of the comparison, so it
 * has to finish before updateSkills(). The answer is put into the post before the callback hears
 * of it and the dialog closes.
 */
import { orTell } from "../../console/alerts/or_tell";
import { changedFields } from "../../core/utils/changes";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import { flash } from "../../design/dialogs/ask";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { sendAssessments, type AssessmentChanges } from "../records/assessments";
import { posts, type Post } from "../records/posts";
import { SkillChoice } from "./skill_choice";

/** Tags a post with skills, and rates them. */
export class ManageTaggedSkillsController {
  readonly choice: SkillChoice;
  readonly saving = new OneAtATime();
  /** By the ids of the skills that the post has already. */
  readonly #originalAssessmentScores = new Map<string, number>();

  constructor(
    private readonly item: Post,
    private readonly onSkillsUpdateFn: ((item: Post) => void) | undefined,
    private readonly dialog: OpenDialog,
  ) {
    const { class_id, item_id } = item;
    this.choice = new SkillChoice({ classId: class_id, itemId: item_id, useClassGradeLevel: true });
  }

  async start(): Promise<void> {
    const assessments = await this.choice.load();
    // Without them it would not be clear what a tick changes.
    if (!assessments) this.dialog.dismiss();
    for (const { skill_id, score } of assessments ?? []) this.#originalAssessmentScores.set(skill_id, score);
  }

  #changesTo(scores: ReadonlyMap<string, number>): AssessmentChanges {
    // Given a:3 and b:2 before and b:4 and c:0 now, b and c go into updates and a into deletes.
    // The filters test for undefined, not for a falsy score, because 0 stands for a skill that is
    // tagged but not rated.
    const changes = changedFields<Record<string, number>>(
      Object.fromEntries(this.#originalAssessmentScores),
      Object.fromEntries(scores),
    );
    // A skill whose tick was taken away has no entry in checkedSkills any more, so its scale is
    // undefined.
    const changed = Object.entries(changes).map(([skill_id, score]) => ({
      skill_id,
      score,
      scale: this.choice.checkedSkills.get(skill_id)?.scale,
    }));
    return {
      updates: changed.filter(({ score }) => score !== undefined),
      deletes: changed.filter(({ score }) => score === undefined),
    };
  }

  updateSkills = async (): Promise<void> => {
    const { item, choice, dialog } = this;
    // Copies ids and scores out of the observable map first, so that the comparison works on plain
    // pairs.
    const scores = [...choice.checkedSkills.values()].map(
      ({ skill_id, score }) => [skill_id, score] as const,
    );
    const request = () => sendAssessments(item, this.#changesTo(new Map(scores)));
    const record = await this.saving.run(() => orTell(request()));
    if (!record) return;
    // Has to come before the callback, which gets this same post and should find the new
    // assessments in it.
    posts.update(item, record);
    this.onSkillsUpdateFn?.(item);
    void flash("Skill Updated!", 1000);
    dialog.close();
  };
}
