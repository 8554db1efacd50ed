import { computed, observable, runInAction } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import { classDataManager } from "../../console/data/class_data_manager";
import { Loaded } from "../../console/elements/loaded";
import { get, post } from "../../core/api/request";
import type { SchoolTeacherRecord, SchoolTeachers } from "../../core/records/classes";
import type { ClassTeacher } from "../../core/records/school";
import { ask, flash } from "../../design/dialogs/ask";
import { t } from "../../strings";

export interface TeacherRow {
  person_id: string;
  fullName: string;
  email?: string;
  /** The names of the classes that they teach. */
  currentClasses: readonly string[];
  /** False for those whom a co-teacher has added. */
  isInSchool: boolean;
}

const byName = (one: TeacherRow, other: TeacherRow) => one.fullName.localeCompare(other.fullName);

/** The teachers of a class among those of its school. */
export class ClassTeachers {
  readonly school: Loaded<SchoolTeachers>;
  /** Whose request runs. */
  @observable accessor changingId: string | undefined = undefined;

  constructor(
    private readonly orgId: string,
    private readonly classId: string,
  ) {
    this.school = new Loaded(() => get("/api/org/get_all_org_teachers", { org_id: orgId }));
  }

  get #ofClass(): readonly ClassTeacher[] {
    return classDataManager.classInfo(this.classId).teachers?.objects ?? [];
  }

  @computed get inClass(): readonly TeacherRow[] {
    const { teachers = [] } = this.school.value ?? {};
    return this.#ofClass
      .map((teacher) => {
        const record = teachers.find(({ person_id }) => person_id === teacher.person_id);
        if (record) return this.#rowOf(record);
        const { person_id, display_name, email } = teacher;
        return { person_id, fullName: display_name, email, currentClasses: [], isInSchool: false };
      })
      .sort(byName);
  }

  @computed get others(): readonly TeacherRow[] {
    const ids = new Set(this.#ofClass.map(({ person_id }) => person_id));
    const { teachers = [] } = this.school.value ?? {};
    return teachers.filter(({ person_id }) => !ids.has(person_id)).map((teacher) => this.#rowOf(teacher));
  }

  #rowOf({ person_id, first_name, last_name, email, teaches_ids }: SchoolTeacherRecord): TeacherRow {
    const classes = this.school.value!.classes_map;
    return {
      ...{ person_id, email, isInSchool: true },
      fullName: `${first_name} ${last_name}`.trim(),
      currentClasses: teaches_ids.flatMap((id) => classes[id]?.class_name ?? []),
    };
  }

  add = async (teacher_id: string): Promise<void> => {
    const params = { org_id: this.orgId, class_id: this.classId, teacher_id };
    const reply = await this.#change(teacher_id, () =>
      post<{ teacher: ClassTeacher }>("/api/org/add_teacher_to_class", params),
    );
    if (!reply) return;
    classDataManager.addTeacher(this.classId, reply.teacher);
    await flash("Teacher Added Successfully", 1500);
  };

  remove = async ({ person_id, fullName, isInSchool }: TeacherRow): Promise<void> => {
    const words = [t("manageTeachers:removalDialog.removalConfirmation", { teacherName: fullName })];
    if (!isInSchool) words.push(t("manageTeachers:removalDialog.coTeacherWarning"));
    const isSure = await ask({
      title: t("manageTeachers:removalDialog.title", { teacherName: fullName }),
      message: words.join("\n\n"),
      ok: "Remove Teacher",
      tone: "DANGER",
    });
    if (!isSure) return;
    const params = { class_id: this.classId, teacher_id: person_id };
    if (!(await this.#change(person_id, () => post("/api/class/remove_teacher", params)))) return;
    classDataManager.removeTeacher(this.classId, person_id);
    await flash("Teacher Removed Successfully", 1500);
  };

  /** One at a time. */
  async #change<Reply>(personId: string, request: () => Promise<Reply>): Promise<Reply | undefined> {
    if (this.changingId) return undefined;
    runInAction(() => (this.changingId = personId));
    const reply = await orTell(request());
    runInAction(() => (this.changingId = undefined));
    return reply;
  }
}
