import type { RecordList } from "./account";
import type { StateInClass } from "./activity_states";
import type { APPROVAL_STATUS } from "./enums";
import type { ItemRecord } from "./item";
import type { StudentGroup, StudentRecord } from "./class_info";
import type { SkillRecord } from "./skill";

/** In place of a skill, for what is tagged with none. */
export const NO_SKILL_TAGGED = "skill.NO_SKILL_TAGGED";

/** What stands for an activity in small. */
export type ActivityPicture = Pick<ItemRecord, "primary_item_type" | "text" | "versioned_asset_base_url">;

/** An activity as the head of a column. */
export interface GridActivity {
  prompt_id: string;
  name: string;
  state: StateInClass;
  publish_date?: number;
  preview_item?: ActivityPicture | null;
  example_item?: ActivityPicture | null;
  template_item?: ActivityPicture | null;
  skills?: RecordList<Pick<SkillRecord, "id" | "subject" | "category">>;
  tags?: RecordList<{ tag_id: string }>;
  assignee_ids?: RecordList<string>;
}

/** What has become of an activity with one of those it was assigned to. */
export interface ActivityResponse {
  prompt_id: string;
  student_id: string;
  /** Null: not started. */
  approval_status?: APPROVAL_STATUS;
  item_id?: string;
  /** The mean of those of its skills; 0 while none is rated. */
  score?: number;
  skills?: { skill_id: string; score: number }[];
  /** The answer is private: families don't see it. */
  is_for_teachers?: boolean;
}

/** The posts of a student that are tagged with a skill. */
export interface SkillProgress {
  skill_id: string;
  student_id: string;
  count: number;
  /** Of the newest post; 0 while it isn't rated. */
  score: number;
  /** The newest first. */
  item_summaries?: SkillPost[];
}

export interface SkillPost {
  item_id: string;
  tag_ids: string[];
  score: number;
  create_date: number;
  in_response_to_prompt_name?: string;
  /** It is private, or still waits for approval: families don't see it. */
  is_for_teachers?: boolean;
}

interface GridReply {
  students?: RecordList<StudentRecord>;
  student_groups?: RecordList<StudentGroup>;
}

/** GET /api/prompt/progress_grid */
export interface ActivityGridReply extends GridReply {
  prompts?: RecordList<GridActivity>;
  data?: ActivityResponse[];
  /** Where the next page begins; without it this is the last. */
  last_key?: string;
}

/** GET /api/skills/progress_dashboard */
export interface SkillGridReply extends GridReply {
  skills?: RecordList<SkillRecord>;
  data?: SkillProgress[];
  /** There are more posts than one reply holds. */
  max_items_reached?: boolean;
}
