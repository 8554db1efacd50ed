import { observable, observableRef, runInAction } from "mobx";
import { get, post } from "../../core/api/request";
import { clearWithUser } from "../../core/store/user_data";
import { whileConsoleRuns } from "../lifetime";

/** What students are rated on. */
export interface Skill {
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

export interface SkillFilterGroup {
  values: { filter_val: string; [detail: string]: unknown }[];
  [detail: string]: unknown;
}

/** GET /api/skills/skills_info */
export interface SkillsInfo {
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

/** What the skills screens of a class share. Lists are copied on the way in and out. */
export class SkillDataService {
  readonly EVENTS = SkillDataServiceEvents;
  @observableRef accessor #skillList: readonly Skill[] = [];
  @observableRef accessor #studentList: readonly object[] = [];
  @observableRef accessor #gridData: readonly object[] = [];
  @observableRef accessor #filterList: readonly SkillFilterGroup[] = [];
  @observable accessor #skillCount: number | undefined;
  @observable accessor currentFilter: string | null = null;
  /** Ratings have changed, so the grid and its filters must be loaded again. */
  @observable accessor shouldReload = true;
  @observable accessor shouldReloadFilters = true;

  constructor() {
    clearWithUser({ clearUserData: () => this.clearCache() });
    whileConsoleRuns(() => this.clearCache());
  }

  getSkillList = (): Skill[] => [...this.#skillList];
  setSkillList = (skills: readonly Skill[]): void => runInAction(() => void (this.#skillList = [...skills]));

  getStudentList = (): object[] => [...this.#studentList];
  setStudentList = (students: readonly object[]): void =>
    runInAction(() => void (this.#studentList = [...students]));

  getGridData = (): object[] => [...this.#gridData];
  setGridData = (rows: readonly object[]): void => runInAction(() => void (this.#gridData = [...rows]));

  getFilterList = (): SkillFilterGroup[] => [...this.#filterList];
  setFilterList = (groups: readonly SkillFilterGroup[]): void =>
    runInAction(() => void (this.#filterList = [...groups]));

  getSkillCount = (): number | undefined => this.#skillCount;
  setSkillCount = (count: number): void => runInAction(() => void (this.#skillCount = count));

  getSkill(skillId: string): Skill | null {
    return this.#skillList.find(({ id }) => id === skillId) ?? null;
  }

  getFilter(value: string): SkillFilterGroup["values"][number] | null {
    const values = this.#filterList.flatMap((group) => group.values);
    return values.find(({ filter_val }) => filter_val === value) ?? null;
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
    runInAction(() => {
      this.shouldReload = true;
      this.shouldReloadFilters = true;
    });
    return reply;
  }

  clearCache(): void {
    runInAction(() => {
      this.#skillList = [];
      this.#studentList = [];
      this.#gridData = [];
      this.#filterList = [];
      this.currentFilter = null;
      this.shouldReload = true;
      this.shouldReloadFilters = true;
    });
  }
}

export const skillDataService = new SkillDataService();
