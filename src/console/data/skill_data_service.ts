import { observable, runInAction } from "mobx";
import { get, post } from "../../core/api/request";
import { clearWithUser } from "../../core/store/user_data";
import { whileConsoleRuns } from "../lifetime";

/** What students are rated on. */
interface Skill {
  id: string;
  name: string;
  display_name?: string;
  description?: string;
  code?: string;
  subject?: string;
  category?: string;
  grade_level?: string;
  org_name?: string;
  /** The school's own. */
  is_org?: boolean;
  is_archived?: boolean;
}

/** GET /api/skills/skills_info */
interface SkillsInfo {
  skills?: Skill[];
  sections?: unknown[];
  total_count?: number;
  [detail: string]: unknown;
}

/** Sent by the skills screens to `callbacksService`. */
export const SkillDataServiceEvents = {
  SKILL_ADDED: "skillAdded",
  SKILL_REMOVED: "skillRemoved",
  SKILL_EDITED: "skillEdited",
} as const;

class SkillDataService {
  /** Ratings have changed, so what shows them must be loaded again. */
  @observable accessor shouldReload = true;

  constructor() {
    clearWithUser({ clearUserData: () => this.#clear() });
    whileConsoleRuns(() => this.#clear());
  }

  /** Rejects with an `ApiError`. */
  loadSkillData(
    classId?: string,
    promptId?: string,
    itemId?: string,
    orgId?: string,
    allSkills = true,
    useClassGradeLevel = true,
    includeArchived = false,
    count?: number,
    getClassRecentSkills = false,
  ): Promise<SkillsInfo> {
    return get("/api/skills/skills_info", {
      class_id: classId,
      all_skills: allSkills,
      use_class_grade_level: useClassGradeLevel,
      include_archived: includeArchived,
      prompt_id: promptId,
      item_id: itemId,
      org_id: orgId,
      get_class_recent_skills: getClassRecentSkills,
      count,
    });
  }

  /** Rejects with an `ApiError`. */
  async updateAssessments<Reply>(
    { item_id, class_id }: { item_id: string; class_id: string },
    updates: object,
  ): Promise<Reply> {
    const update_dict = JSON.stringify(updates);
    const reply = await post<Reply>("/api/skills/update_item_assessments", {
      item_id,
      class_id,
      update_dict,
    });
    runInAction(() => (this.shouldReload = true));
    return reply;
  }

  #clear(): void {
    runInAction(() => (this.shouldReload = true));
  }
}

export const skillDataService = new SkillDataService();
