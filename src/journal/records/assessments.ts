import { runInAction } from "mobx";
import { skillDataService } from "../../console/data/skill_data_service";
import { InTurn } from "../../core/api/in_turn";
import type { ItemRecord } from "../../core/records/item";
import { sendChange } from "./change_post";
import type { Post } from "./posts";

const requests = new InTurn();

interface AssessmentChanges {
  updates: readonly { skill_id: string; score?: number }[];
  deletes?: readonly { skill_id: string }[];
}

/** Tags a post with skills, and rates them. Answers the post as it is then, and rejects with an `ApiError`. */
export async function sendAssessments(
  { item_id, class_id }: Post,
  changes: AssessmentChanges,
): Promise<ItemRecord> {
  const params = { item_id, class_id, update_dict: JSON.stringify(changes) };
  const { item } = await requests.send(() =>
    sendChange<{ item: ItemRecord }>("/api/skills/update_item_assessments", params),
  );
  runInAction(() => (skillDataService.shouldReload = true));
  return item;
}
