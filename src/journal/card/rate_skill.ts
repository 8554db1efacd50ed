import { orTell } from "../../console/alerts/or_tell";
import type { SkillAssessment } from "../../core/records/item";
import { sendAssessments } from "../records/assessments";
import type { Post } from "../records/posts";

/** Shows the new score at once, and the old one again when it could not be saved. */
export async function rateSkill(
  item: Post,
  assessment: SkillAssessment,
  score: number,
  scale: number,
): Promise<void> {
  const { score: previous, skill_id } = assessment;
  if (previous === score) return;
  assessment.score = score;
  const reply = await orTell(sendAssessments(item, { updates: [{ skill_id, score, scale }] }));
  // A later press may have chosen another score meanwhile.
  if (!reply && assessment.score === score) assessment.score = previous;
}
