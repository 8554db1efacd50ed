import { runInAction } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import { skillDataService } from "../../console/data/skill_data_service";
import type { SkillAssessment } from "../../core/records/item";
import type { Post } from "../records/posts";

/** Shows the new score at once, and the old one again when it could not be saved. */
export async function rateSkill(item: Post, assessment: SkillAssessment, score: number): Promise<void> {
  const { score: previous, skill_id } = assessment;
  if (previous === score) return;
  runInAction(() => (assessment.score = score));
  const { item_id, class_id = "" } = item;
  const updates = { updates: [{ skill_id, score }] };
  const reply = await orTell(skillDataService.updateAssessments({ item_id, class_id }, updates));
  // A later press may have chosen another score meanwhile.
  if (!reply && assessment.score === score) runInAction(() => (assessment.score = previous));
}
