import { observable, observableRef, runInAction } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import { classDataManager } from "../../console/data/class_data_manager";
import type { StudentGroup } from "../../core/records/school";
import { FolderChoice, SkillChoice } from "../../journal";
import { chosenAmong, type ClassAssignment } from "./class_assignment";

type PickerTab = "students" | "folders" | "skills";

/** Who of one class gets an activity, and where their answers are filed. It counts once it is done. */
export class ClassPicker {
  @observable accessor tab: PickerTab = "students";
  readonly students = observable.set<string>();
  readonly folders: FolderChoice;
  readonly skills: SkillChoice;
  @observableRef accessor groups: readonly StudentGroup[] = [];
  @observable accessor isLoading = true;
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
    void this.#load();
  }

  get classInfo() {
    return classDataManager.get(this.choice.classId);
  }

  get #everybody(): string[] {
    return this.classInfo.students?.objects.map(({ person_id }) => person_id) ?? [];
  }

  async #load(): Promise<void> {
    const { classId, students } = this.choice;
    const [, groups = []] = await Promise.all([
      orTell(classDataManager.load(classId)),
      orTell(classDataManager.getStudentGroups(classId)),
    ]);
    runInAction(() => {
      this.groups = groups;
      this.students.replace(students === true ? this.#everybody : students);
      this.isLoading = false;
    });
  }

  /** What was ticked on the other tabs stays. */
  open(tab: PickerTab): void {
    runInAction(() => (this.tab = tab));
    if (tab === "students" || this.#loaded.has(tab)) return;
    this.#loaded.add(tab);
    void this[tab].load();
  }

  done(): void {
    runInAction(() =>
      Object.assign(this.choice, {
        students: chosenAmong(this.#everybody, this.students),
        folders: [...this.folders.checkedFolderIds],
        skills: [...this.skills.checkedSkills.keys()],
      }),
    );
  }
}
