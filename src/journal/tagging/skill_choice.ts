import { observable, observableRef, runInAction } from "mobx";
import { mayAddSkills, openManageSkillsModal } from "../../classes";
import { orTell } from "../../console/alerts/or_tell";
import { creationLimits } from "../../console/constants/creation_limits";
import { get } from "../../core/api/request";
import type { SkillAssessment } from "../../core/records/item";
import type { SkillRecord, SkillSection, SkillsInfo } from "../../core/records/skill";
import { trackScreenEvent } from "../../core/tracking/analytics";
import { LatestOnly } from "../../core/utils/latest_only";
import { tell } from "../../design/dialogs/ask";

const PAGE_SIZE = 10;

/** Whose skills are offered, and what they are chosen for. */
interface SkillPlace {
  classId?: string;
  itemId?: string;
  promptId?: string;
  orgId?: string;
  /** Only skills of the class's grade. */
  useClassGradeLevel?: boolean;
}

/** The skills of a class or a school, page by page, with ticks and scores. */
export class SkillChoice {
  /** Nothing until the first page has come. */
  @observable accessor skillSections: SkillSection[] | null = null;
  /** By the skills' ids. The score 0 means: tagged, not rated. */
  readonly checkedSkills = observable.map<string, SkillAssessment>();
  @observableRef accessor scoreColors: readonly string[] = [];
  @observable accessor skillsRatingScale = 0;
  @observable accessor totalSkillsCount = 0;
  @observable accessor currentPage = 1;
  @observable accessor isLoadingItems = false;
  @observable accessor hasFailed = false;
  /** What is typed, and for what the list on show was searched. */
  @observable accessor searchText = "";
  @observable accessor searchedText = "";
  /** For what it was last asked. That reply may still be on its way, or never come. */
  #askedText = "";
  /** Taken away here, though the post still has them. */
  readonly #skillIdsToRemove = new Set<string>();
  readonly #loads = new LatestOnly();

  constructor(
    private readonly place: SkillPlace,
    /** Activities may ask for more skills than a post can have. */
    private readonly most = creationLimits.max_num_assessments_per_item,
  ) {}

  get pageCount(): number {
    return Math.ceil(this.totalSkillsCount / PAGE_SIZE);
  }

  /** Resolves to what the post is tagged with, or to nothing when the page didn't come. */
  async load(page = 1, text = this.searchedText): Promise<readonly SkillAssessment[] | null> {
    const { classId, itemId, promptId, orgId, useClassGradeLevel } = this.place;
    const isLatest = this.#loads.start();
    this.#askedText = text;
    runInAction(() => Object.assign(this, { isLoadingItems: true, hasFailed: false }));
    const reply = await orTell(
      get<SkillsInfo>("/api/skills/skills_info", {
        class_id: classId,
        item_id: itemId,
        prompt_id: promptId,
        org_id: orgId,
        all_skills: true,
        include_archived: false,
        use_class_grade_level: useClassGradeLevel,
        count: PAGE_SIZE,
        start: (page - 1) * PAGE_SIZE,
        search_term: text || undefined,
      }),
    );
    if (!isLatest()) return null;
    runInAction(() => {
      this.isLoadingItems = false;
      this.hasFailed = !reply;
      if (!reply) return;
      this.currentPage = page;
      this.searchedText = text;
      this.skillSections = reply.sections;
      this.scoreColors = reply.score_colors;
      this.skillsRatingScale = reply.skills_rating_scale;
      this.totalSkillsCount = reply.total_count;
      // What was chosen here and isn't saved yet stays as it is.
      for (const assessment of reply.assessments ?? []) {
        const { skill_id } = assessment;
        if (this.checkedSkills.has(skill_id) || this.#skillIdsToRemove.has(skill_id)) continue;
        this.checkedSkills.set(skill_id, { ...assessment });
      }
    });
    return reply ? (reply.assessments ?? []) : null;
  }

  readonly type = (text: string): void => {
    this.searchText = text;
    if (!text) this.clearSkillSearch();
  };

  readonly searchData = (): void => {
    const search_term = this.searchText.trim();
    if (!search_term) return;
    const { classId, itemId, promptId, orgId } = this.place;
    trackScreenEvent("SearchSkill", "TagSkillModal", {
      class_id: classId,
      item_id: itemId,
      search_term,
      ...(promptId && { prompt_id: promptId }),
      ...(orgId && { org_id: orgId }),
    });
    void this.load(1, search_term);
  };

  readonly clearSkillSearch = (): void => {
    this.searchText = "";
    if (this.searchedText || this.#askedText) void this.load(1, "");
  };

  readonly toggle = (skillId: string): void => {
    if (!this.checkedSkills.has(skillId)) {
      this.#tag(skillId, 0);
      return;
    }
    this.#skillIdsToRemove.add(skillId);
    this.checkedSkills.delete(skillId);
  };

  /** Stars tag a skill, too. */
  readonly rate = (skillId: string, score: number): void => {
    const assessment = this.checkedSkills.get(skillId);
    const scale = this.skillsRatingScale;
    if (assessment) runInAction(() => Object.assign(assessment, { score, scale }));
    else this.#tag(skillId, score);
  };

  #tag(skill_id: string, score: number): void {
    if (this.checkedSkills.size >= this.most) {
      const message = `An item may have a maximum of ${this.most} skills.`;
      void tell({ title: "Max Skills Reached", message });
      return;
    }
    this.#skillIdsToRemove.delete(skill_id);
    this.checkedSkills.set(skill_id, { skill_id, score, scale: this.skillsRatingScale });
  }

  readonly editSkill = async (skill: SkillRecord): Promise<void> => {
    const edited = await openManageSkillsModal({ startPage: "editSkill", skill }).result;
    if (!edited) return;
    runInAction(() => {
      for (const { objects } of this.skillSections ?? []) {
        for (const listed of objects) if (listed.id === edited.id) Object.assign(listed, edited);
      }
    });
  };

  /** The new one stands first, to be seen at once. */
  readonly addSkill = async (): Promise<void> => {
    if (!mayAddSkills()) return;
    const skill = await openManageSkillsModal({ startPage: "createSkill" }).result;
    if (!skill) return;
    runInAction(() => {
      this.skillSections ??= [];
      if (!this.skillSections.some(({ name }) => name === OWN_SKILLS)) {
        this.skillSections.unshift({ name: OWN_SKILLS, objects: [] });
      }
      this.skillSections.find(({ name }) => name === OWN_SKILLS)!.objects.unshift(skill);
      this.totalSkillsCount++;
    });
  };
}

/** As the service calls the section of a teacher's own ones. */
const OWN_SKILLS = "YOUR SKILLS";
