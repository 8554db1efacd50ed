import type { RecordList } from "./account";
import type { SkillAssessment } from "./item";

/** A learning goal on which students are rated. */
export interface SkillRecord {
  id: string;
  skill_id: string;
  name: string;
  display_name: string;
  /** The quick code. */
  code?: string;
  subject?: string;
  category?: string;
  grade_level: string;
  description?: string;
  is_archived: boolean;
  /** The school's own: only its administrators change it. */
  is_org: boolean;
  /** Whose own it is: co-teachers read it. */
  person_id?: string;
  org_name?: string;
}

export interface SkillSection extends RecordList<SkillRecord> {
  name: string;
}

/** GET /api/skills/skills_info */
export interface SkillsInfo {
  sections: SkillSection[];
  /** Those that were asked for by their ids, or those of the class. */
  skills?: SkillRecord[];
  /** Those of the post that was asked about. */
  assessments: SkillAssessment[];
  score_colors: string[];
  skills_rating_scale: number;
  total_count: number;
  org_name?: string;
}
