/*
 * Holds the state of the skills dialog: a list of the teacher's skills, or a form for one skill.
 * The page, the chosen skill and the input change together in edit and describeNew, and save reads
 * the chosen skill to decide between creating and updating. Results are written back into the
 * observable records, from which sections is computed anew. Opened with a start page, the dialog
 * has no list and closes with the saved record.
 */
import { action, computed, observable, observableRef, runInAction } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import { saveChanges } from "../../console/alerts/save_changes";
import { classDataManager } from "../../console/data/class_data_manager";
import { PagedModel } from "../../console/paged_dialog/paged_model";
import { router } from "../../console/router/console_router";
import { accountStore } from "../../core/account/account_store";
import { get, post } from "../../core/api/request";
import type { SkillRecord, SkillSection } from "../../core/records/skill";
import { EditedRecord } from "../../core/store/edited_record";
import { Loaded } from "../../core/store/loaded";
import { trackScreenEvent } from "../../core/tracking/analytics";
import { flash, tell } from "../../design/dialogs/ask";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { noteOutdatedScreen, refreshScreenAfter } from "../screen_refresh";
import { mayAddSkills } from "./may_add_skills";

export type SkillsPage = "manageSkills" | "createSkill" | "editSkill";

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

/** What colleagues may be writing, too, as it is called on the page. */
const WORDS = {
  name: "Name",
  code: "Quick Code",
  subject: "Subject",
  category: "Category",
  description: "Description",
} as const;

const SCREEN = "ManageSkillModal";

export interface SkillsOptions {
  /** Without one the dialog shows all of a teacher's skills. */
  startPage?: Exclude<SkillsPage, "manageSkills">;
  skill?: SkillRecord;
  /** The school's, which its administrators look after. */
  isSchools?: boolean;
}

/** A teacher's own skills, or one of the school's. Closes with the skill that was made or changed. */
export class Skills extends PagedModel<SkillsPage, SkillRecord> {
  readonly isSchools: boolean;
  readonly startPage: SkillsPage | undefined;
  readonly #orgId = router.current?.params.orgId;
  readonly list: Loaded<SkillRecord[]> | undefined;
  @observable accessor skill: SkillRecord | undefined;
  @observableRef accessor input: EditedRecord<SkillInput>;
  /** The one that has just been saved: it is brought into sight. */
  @observable accessor savedId: string | undefined = undefined;

  constructor(dialog: OpenDialog<SkillRecord>, { startPage, skill, isSchools }: SkillsOptions) {
    super(dialog, startPage ?? "manageSkills");
    this.startPage = startPage;
    // When the caller doesn't say, both a school in the route and the role of its administrator
    // are needed.
    this.isSchools = isSchools ?? Boolean(this.#orgId && accountStore.currentRole === "org_admin");
    this.skill = skill;
    this.input = new EditedRecord(inputOf(skill, this.#classGrade));
    // From here on only the dialog with a list is concerned. Later methods test this.list before
    // they call noteOutdatedScreen, which goes with the refresh arranged here.
    if (startPage) return;
    this.list = new Loaded(loadOwn, { whenNeeded: true });
    refreshScreenAfter(dialog);
  }

  override start(): void {
    const { classId } = router.current?.params ?? {};
    if (!classId || this.#classGrade) return;
    // The grade of a new skill is that of the class on show, once it is known.
    void orTell(classDataManager.load(classId)).then((info) => {
      // The skill is looked at when the answer arrives, not when the request starts: if one has
      // been picked for editing by then, its input must not be replaced by that of a new skill.
      if (info && !this.skill) this.input.take(inputOf(undefined, info.grade_level));
    });
  }

  get #classGrade(): string | undefined {
    return classDataManager.get(router.current?.params.classId ?? "").grade_level;
  }

  /**
   * Empty sections are dropped, so before the list has loaded the result is an empty array. Skills
   * without is_archived count as active.
   */
  @computed get sections(): { name: string; skills: SkillRecord[] }[] {
    const skills = this.list?.value ?? [];
    return [
      { name: "ACTIVE SKILLS", skills: skills.filter(({ is_archived }) => !is_archived) },
      { name: "ARCHIVED SKILLS", skills: skills.filter(({ is_archived }) => is_archived) },
    ].filter((section) => section.skills.length);
  }

  /** Why somebody may only read what is their school's, or a colleague's. */
  get lock(): string | undefined {
    // A new skill has no owner yet, and those who look after the school's skills may change them.
    if (!this.skill || this.isSchools) return undefined;
    const { is_org, person_id: ownerId } = this.skill;
    if (is_org) {
      return "This skill is shared across your school and can only be modified by school administrators. Please contact your school administrators for assistance.";
    }
    // A record without an owner id isn't locked, as nothing shows it to be a colleague's.
    const isOthers = ownerId !== undefined && ownerId !== accountStore.personId;
    return isOthers ? "This skill belongs to another teacher, who can modify it." : undefined;
  }

  /**
   * Keeps the very object from the list, so that save can update it in place and its row follows.
   */
  @action edit = (skill: SkillRecord): void => {
    this.skill = skill;
    this.input = new EditedRecord(inputOf(skill));
    this.open("editSkill");
  };

  @action describeNew = (): void => {
    if (!mayAddSkills()) return;
    this.skill = undefined;
    this.input = new EditedRecord(inputOf(undefined, this.#classGrade));
    this.open("createSkill");
  };

  /**
   * The list has nothing to lose, and neither has a form that may only be read.
   */
  override get holdsWork(): boolean {
    if (this.page === "manageSkills" || this.lock) return false;
    return this.input.holdsWork;
  }

  /**
   * Stays on the form with the input kept when the check or the request fails, or when saveChanges
   * returns nothing.
   */
  save = async (): Promise<void> => {
    const { input, skill } = this;
    const { name, code } = input.edited;
    // Either one is enough: a blank name with the code S.1 passes, while two fields of mere spaces
    // don't.
    if (!name.trim() && !code.trim()) {
      const words = "Skill requires name or code";
      await tell(
        skill
          ? { title: words, message: words }
          : { title: "Name or Quick Code Required", message: "Skills require either a name or quick code." },
      );
      return;
    }
    const saved = await this.once(() => orTell(skill ? this.#update(skill) : this.#create()));
    if (!saved) return;
    if (this.list) noteOutdatedScreen();
    const org_id = this.isSchools ? this.#orgId : undefined;
    if (skill) trackScreenEvent("edited_skill", SCREEN, { skill_id: saved.id, org_id });
    else trackScreenEvent("created_skill", SCREEN, { code: saved.code, org_id });
    void flash(skill ? "Skill Updated!" : "Skill Added!", 1000);
    runInAction(() => {
      // An edited skill is changed in place and keeps its position; a new one is added at the end,
      // if the list has been loaded.
      if (skill) Object.assign(skill, saved);
      else this.list?.value?.push(saved);
      this.savedId = saved.id;
    });
    // A caller who asked for one form, or works on the school's skills, gets the record; others
    // return to the list, where savedId marks it.
    if (this.startPage || this.isSchools) this.dialog.close(saved);
    else this.open("manageSkills");
  };

  /**
   * The input's grade_level travels as grade. School skills and a teacher's own are made at
   * different addresses.
   */
  #create(): Promise<SkillRecord> {
    const { grade_level: grade, ...words } = this.input.edited;
    return this.isSchools
      ? this.#post("/api/skills/create_skill", { ...words, grade })
      : this.#post("/api/skills/create_skill_v2", { ...words, grade, new_skill_only: true });
  }

  /**
   * Goes through saveChanges with the input, so that what a colleague has written meanwhile can be
   * weighed against it field by field under the names in WORDS.
   */
  #update(skill: SkillRecord): Promise<SkillRecord | undefined> {
    return saveChanges(this.input, WORDS, ({ grade_level: grade, ...words }) =>
      this.#post("/api/skills/update_skill", { ...words, grade, skill_id: skill.id }),
    );
  }

  /**
   * Serves both directions. The record is changed before the list is rebuilt, so sections sorts it
   * by its new state. With the skills a, b and c, archiving a gives b, c, a, which puts a last
   * among the archived.
   */
  archive = async (skill: SkillRecord, isArchived: boolean): Promise<void> => {
    const path = isArchived ? "/api/skills/archive_skill" : "/api/skills/unarchive_skill";
    const changed = await this.once(() => orTell(this.#post(path, { skill_id: skill.id })));
    if (!changed) return;
    if (this.list) noteOutdatedScreen();
    trackScreenEvent(
      isArchived ? "archived_skill" : "unarchived_skill",
      SCREEN,
      this.#own({ skill_id: skill.id }),
    );
    void flash(isArchived ? "Skill Archived!" : "Skill Restored!", 1000);
    const { list } = this;
    runInAction(() => {
      Object.assign(skill, changed);
      if (!list?.value) return;
      // The last change stands last in its section.
      list.value = observable([...list.value.filter(({ id }) => id !== skill.id), skill]);
    });
    if (this.isSchools) this.dialog.close(changed);
  };

  #post(path: string, params: object): Promise<SkillRecord> {
    return post(path, this.#own(params));
  }

  /**
   * Adds the school's id for school skills. Otherwise false is spread, which adds nothing.
   */
  #own(params: object): Record<string, unknown> {
    return { ...params, ...(this.isSchools && { org_id: this.#orgId }) };
  }
}

const ALL = "All";

/**
 * Defaults fill in for undefined only; a null from the record would pass through. A new skill in a
 * class of grade "3" starts with "3", and without a known grade with "All".
 */
function inputOf(skill: SkillRecord | undefined, classGrade = ALL): SkillInput {
  const {
    name = "",
    code = "",
    grade_level = classGrade,
    subject = "",
    category = "",
    description = "",
  } = skill ?? {};
  return { name, code, grade_level, subject, category, description };
}

/**
 * Flattens the sections of the reply, as the dialog forms its own from is_archived. The array and
 * its records are made observable so that a push or Object.assign is noticed by the computed
 * sections.
 */
async function loadOwn(): Promise<SkillRecord[]> {
  const { sections } = await get<{ sections: SkillSection[] }>("/api/person/skill_list");
  return observable(sections.flatMap(({ objects }) => objects));
}
