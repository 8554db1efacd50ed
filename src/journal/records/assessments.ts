import { skillDataService } from "../../console/data/skill_data_service";
import { InTurn } from "../../core/api/in_turn";
import type { ItemRecord } from "../../core/records/item";
import { sendChange } from "./change_post";
import type { Post } from "./posts";

const requests = new InTurn();

export interface AssessmentChanges {
  updates: readonly { skill_id: string; score?: number; scale?: number }[];
  deletes?: readonly { skill_id: string }[];
}

const PATH = "/api/skills/update_item_assessments";

const fieldsOf = ({ class_id }: Post, changes: AssessmentChanges) => ({
  class_id,
  update_dict: JSON.stringify(changes),
});

/** Tags a post with skills, and rates them. Answers the post as it is then, and rejects with an `ApiError`. */
export async function sendAssessments(post: Post, changes: AssessmentChanges): Promise<ItemRecord> {
  const params = { item_id: post.item_id, ...fieldsOf(post, changes) };
  const { item } = await requests.send(() => sendChange<{ item: ItemRecord }>(PATH, params));
  skillDataService.shouldReload = true;
  return item;
}
