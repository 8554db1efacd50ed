/*
 * Holds the ticks of one class for students, folders and skills while an activity is being
 * assigned. They start from the ClassAssignment and stay apart from it until done() writes all
 * three back in one action. Students are ticked when the roster loads, folders and skills in the
 * constructor, though the lists of those two load when their tab is first opened.
 */
import { observable, runInAction } from "mobx";
import { classDataManager } from "../../console/data/class_data_manager";
import { Loaded } from "../../core/store/loaded";
import { FolderChoice, SkillChoice } from "../../journal";
import { chosenAmong, type ClassAssignment } from "./class_assignment";

type PickerTab = "students" | "folders" | "skills";

/** Who of one class gets an activity, and where their answers are filed. It counts once it is done. */
export class ClassPicker {
  @observable accessor tab: PickerTab = "students";
  readonly students = observable.set<string>();
  readonly folders: FolderChoice;
  readonly skills: SkillChoice;
  /** The groups of the class, once its students are there, too. */
  readonly roster = new Loaded(async () => {
    const { classId, students } = this.choice;
    const [, groups] = await Promise.all([
      classDataManager.load(classId),
      classDataManager.getStudentGroups(classId),
    ]);
    // Has to follow the load, since #everybody reads the students it brings. Saved ids are taken
    // as they are, also those of people no longer in the class.
    this.students.replace(students === true ? this.#everybody : students);
    return groups;
  });
  readonly #loaded = new Set<PickerTab>();

  constructor(
    readonly choice: ClassAssignment,
    promptId: string,
  ) {
    const { classId } = choice;
    this.folders = new FolderChoice(classId, true);
    this.skills = new SkillChoice({ classId, promptId, useClassGradeLevel: false }, Infinity);
    runInAction(() => {
      this.folders.checkedFolderIds.replace(choice.folders);
      for (const skill_id of choice.skills) this.skills.checkedSkills.set(skill_id, { skill_id, score: 0 });
    });
  }

  get classInfo() {
    return classDataManager.get(this.choice.classId);
  }

  get #everybody(): string[] {
    return this.classInfo.students?.objects.map(({ person_id }) => person_id) ?? [];
  }

  /** What was ticked on the other tabs stays. */
  open(tab: PickerTab): void {
    this.tab = tab;
    // Students are left out because roster loads them. The other tabs are marked before their load
    // ends, so that coming back to one does not start a second load.
    if (tab === "students" || this.#loaded.has(tab)) return;
    this.#loaded.add(tab);
    // Works because the names of these two tabs are also the names of the fields that hold their
    // choices.
    void this[tab].load();
  }

  done(): void {
    // Call it once the roster has loaded, which fills the student ticks read here. No ticks count
    // as the whole class, and the skills become the class's own even when they are unchanged.
    runInAction(() =>
      Object.assign(this.choice, {
        students: chosenAmong(this.#everybody, this.students),
        folders: [...this.folders.checkedFolderIds],
        skills: [...this.skills.checkedSkills.keys()],
      }),
    );
  }
}
