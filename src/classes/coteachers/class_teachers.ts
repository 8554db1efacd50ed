import { computed } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import { classDataManager } from "../../console/data/class_data_manager";
import { features } from "../../console/features";
import { get, post } from "../../core/api/request";
import type { ClassTeacherChange, SchoolTeachers } from "../../core/records/classes";
import type { ClassTeacher } from "../../core/records/class_info";
import { Loaded } from "../../core/store/loaded";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import { wholeName } from "../../core/shared/names";
import { ask, flash, withSpinner } from "../../design/dialogs/ask";
import { isolated, t } from "../../strings";

export interface TeacherRow {
  person_id: string;
  fullName: string;
  email?: string;
  /** The names of the classes that they teach. */
  currentClasses: readonly string[];
  /** False for those whom a co-teacher has added. An administrator who stood in is no teacher on the school's list. */
  isInSchool: boolean;
}

/** The teachers of a school, with the names of the classes that they teach there. */
export function teacherRows({ teachers, classes_map }: SchoolTeachers): TeacherRow[] {
  return teachers.map(({ person_id, first_name, last_name, email, teaches_ids }) => ({
    person_id,
    email,
    isInSchool: true,
    fullName: wholeName({ first_name, last_name }),
    currentClasses: teaches_ids.flatMap((id) => classes_map[id]?.class_name ?? []),
  }));
}

/** What a class loses with a helper whom somebody takes out. */
export function lostWith(className = ""): string {
  return `All codes and family invitations that they have given out in ${isolated(className)} will end. Devices that came in by them are signed out, and the students and families of this class need new ones from you.`;
}

const byName = (one: TeacherRow, other: TeacherRow) => one.fullName.localeCompare(other.fullName);

/** The teachers of a class among those of its school. */
export class ClassTeachers {
  readonly school = new Loaded<SchoolTeachers>(
    () => get("/api/org/get_all_org_teachers", { org_id: this.orgId }),
    { whenNeeded: true },
  );
  /** Knows the id of the teacher. */
  readonly changing = new OneAtATime<string>();

  constructor(
    private readonly orgId: string,
    private readonly classId: string,
  ) {}

  get #ofClass(): readonly ClassTeacher[] {
    return classDataManager.get(this.classId).teachers?.objects ?? [];
  }

  @computed get #ofSchool(): readonly TeacherRow[] {
    return this.school.value ? teacherRows(this.school.value) : [];
  }

  @computed get inClass(): readonly TeacherRow[] {
    // Of those who came from outside the school knows no others.
    const { class_name } = this.school.value?.classes_map[this.classId] ?? {};
    const currentClasses = class_name ? [class_name] : [];
    return this.#ofClass
      .map(({ person_id, display_name, email, is_helper }) => {
        const listed = this.#ofSchool.find((row) => row.person_id === person_id);
        return listed ?? { person_id, fullName: display_name, email, currentClasses, isInSchool: !is_helper };
      })
      .sort(byName);
  }

  @computed get others(): readonly TeacherRow[] {
    const ids = new Set(this.#ofClass.map(({ person_id }) => person_id));
    return this.#ofSchool.filter(({ person_id }) => !ids.has(person_id));
  }

  add = async (teacher_id: string): Promise<void> => {
    const params = { org_id: this.orgId, class_id: this.classId, teacher_id };
    const reply = await this.changing.run(
      () => orTell(post<ClassTeacherChange>("/api/org/add_teacher_to_class", params)),
      teacher_id,
    );
    if (!reply) return;
    this.#take(reply);
    await flash("Teacher Added Successfully", 1500);
  };

  /** For the school. Answers their name once they can be added. */
  create = async (): Promise<string | undefined> => {
    const made = await features.openAddTeacher(this.orgId, true).result;
    if (!made) return undefined;
    await withSpinner(undefined, this.school.load());
    return this.#ofSchool.find(({ person_id }) => person_id === made.person_id)?.fullName;
  };

  remove = async ({ person_id, fullName, isInSchool }: TeacherRow): Promise<void> => {
    const words = [t("manageTeachers:removalDialog.removalConfirmation", { teacherName: fullName })];
    if (!isInSchool) {
      const { name } = classDataManager.get(this.classId);
      words.push(t("manageTeachers:removalDialog.coTeacherWarning"), lostWith(name));
    }
    const isSure = await ask({
      title: t("manageTeachers:removalDialog.title", { teacherName: fullName }),
      message: words.join("\n\n"),
      ok: "Remove Teacher",
      tone: "DANGER",
    });
    if (!isSure) return;
    const params = { class_id: this.classId, teacher_id: person_id };
    const reply = await this.changing.run(
      () => orTell(post<ClassTeacherChange>("/api/class/remove_teacher", params)),
      person_id,
    );
    if (!reply) return;
    this.#take(reply);
    await flash("Teacher Removed Successfully", 1500);
  };

  /** All of them: an administrator takes over from the last one. */
  #take({ class: { teachers } }: ClassTeacherChange): void {
    classDataManager.updateClassInfo(this.classId, { teachers });
  }
}
