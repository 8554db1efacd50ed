/*
 * Holds the input of the skill form, sends it to create or update a skill, and tells other screens
 * of the result. start() takes the class's grade, which later decides whether a saved skill counts
 * as one of that class. save() checks the input, posts it, notifies listeners and then closes the
 * dialog with the skill from the reply. A save without a reply leaves the dialog open with the
 * input as it was.
 */
import { observable, runInAction } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import { classDataManager } from "../../console/data/class_data_manager";
import { skillDataService } from "../../console/data/skill_data_service";
import { router } from "../../console/router/console_router";
import { post } from "../../core/api/request";
import { callbacksService } from "../../core/callbacks/callbacks_service";
import type { SkillRecord } from "../../core/records/skill";
import { trackScreenEvent } from "../../core/tracking/analytics";
import { flash, tell } from "../../design/dialogs/ask";
import type { OpenDialog } from "../../design/dialogs/open_dialog";

/** What teachers write about a skill. */
export interface SkillInput {
  name: string;
  /** The quick code. */
  code: string;
  grade_level: string;
  subject: string;
  category: string;
  description: string;
}

const EMPTY: SkillInput = {
  name: "",
  code: "",
  grade_level: "All",
  subject: "",
  category: "",
  description: "",
};

/** The form for a new skill of a teacher, or for one that is there. Closes with the skill. */
export class ManageSkillsController {
  readonly inputData: SkillInput;
  @observable accessor isSaving = false;
  /** Of the class on show. */
  #classGrade?: string;

  constructor(
    private readonly dialog: OpenDialog<SkillRecord>,
    readonly skillObj?: SkillRecord,
  ) {
    // The input is a copy, so typing doesn't touch skillObj, whose old grade #announce still
    // needs. Without a skillObj the spread adds nothing and the blank values remain.
    this.inputData = observable({ ...EMPTY, ...(skillObj && pickInput(skillObj)) });
  }

  /** The school's own skills are only to be read here. */
  get isLocked(): boolean {
    return this.skillObj?.is_org ?? false;
  }

  /** A new skill is for the grade of the class on show. */
  async start(): Promise<void> {
    const { classId } = router.current?.params ?? {};
    if (!classId) return;
    const info = await orTell(classDataManager.asyncClassInfo(classId));
    this.#classGrade = info?.grade_level;
    const { inputData } = this;
    // The grade is compared again after the wait, so one picked in the meantime stays. For a class
    // of grade "3", a form still at "All" changes to "3", while one already set to "5" is left
    // alone.
    if (!this.skillObj && info?.grade_level && inputData.grade_level === EMPTY.grade_level) {
      runInAction(() => (inputData.grade_level = info.grade_level));
    }
  }

  save = async (): Promise<void> => {
    const { inputData, skillObj } = this;
    // Spaces alone count as empty here, but what is sent is the text as typed, untrimmed.
    if (!inputData.name.trim() && !inputData.code.trim()) {
      const [title, message] = skillObj
        ? ["Skill requires name or code", "Skill requires name or code"]
        : ["Name or Quick Code Required", "Skills require either a name or quick code."];
      void tell({ title, message });
      return;
    }
    // The requests call this field grade. Taking grade_level out of the spread keeps it from being
    // sent under both names.
    const { grade_level: grade, ...fields } = inputData;
    runInAction(() => (this.isSaving = true));
    const skill = await orTell(
      skillObj
        ? post<SkillRecord>("/api/skills/update_skill", { ...fields, grade, skill_id: skillObj.id })
        : post<SkillRecord>("/api/skills/create_skill_v2", { ...fields, grade, new_skill_only: true }),
    );
    runInAction(() => (this.isSaving = false));
    if (!skill) return;
    // Comes before the close, so that skillObj still carries its old grade. Once the dialog has
    // its result, SkillChoice.editSkill copies the answer over the listed skill.
    this.#announce(skill);
    this.dialog.close(skill);
    void flash(skillObj ? "Skill Updated!" : "Skill Added!", 1000);
  };

  /** Screens that show only the skills of the class's grade get or lose one. */
  #announce({ grade_level, id, code }: SkillRecord): void {
    const { SKILL_ADDED, SKILL_REMOVED, SKILL_EDITED } = skillDataService.EVENTS;
    const gradeMatches = this.#matchesClass(grade_level);
    if (!this.skillObj) {
      callbacksService.notify(SKILL_ADDED, { gradeMatches });
      trackScreenEvent("created_skill", "ManageSkillModal", { code });
      return;
    }
    // Compares the grade before and after the edit. In a class of grade "3", a skill moved from
    // "3" to "5" is announced as removed, from "5" to "3" as added, and from "3" to "All" as
    // edited, since it matches both times.
    const didMatch = this.#matchesClass(this.skillObj.grade_level);
    if (didMatch === gradeMatches) callbacksService.notify(SKILL_EDITED);
    else callbacksService.notify(gradeMatches ? SKILL_ADDED : SKILL_REMOVED, { gradeMatches: true });
    trackScreenEvent("edited_skill", "ManageSkillModal", { skill_id: id });
  }

  #matchesClass(grade: string): boolean {
    // Until start() has learned the class's grade, or when there is no class, nothing matches, and
    // an edit is then announced as SKILL_EDITED.
    if (!this.#classGrade) return false;
    return ["other", "all", this.#classGrade.toLowerCase()].includes(grade.toLowerCase());
  }
}

function pickInput(skill: SkillRecord): SkillInput {
  // Picks just the fields of the form, so that save() doesn't send the rest of the record back.
  // The defaults replace undefined, not null.
  const { name, code = "", grade_level, subject = "", category = "", description = "" } = skill;
  return { name, code, grade_level, subject, category, description };
}
