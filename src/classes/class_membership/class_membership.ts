import { action, computed, observable } from "mobx";
import { get } from "../../core/api/request";
import type { SchoolClasses } from "../../core/records/class_students";
import { Loaded } from "../../core/store/loaded";
import { Deferred } from "../../core/utils/deferred";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import { compareNames } from "../../core/shared/name_order";
import { holdsText } from "../../core/shared/search_text";
import { wholeName } from "../../core/shared/names";

export interface SchoolClass {
  id: string;
  class_name: string;
  grade_level: string;
  /** Their names. */
  currentTeachers: readonly string[];
}

interface Member {
  orgId: string;
  /** The classes that somebody is in now. Follows what `change` does. */
  ids: () => readonly string[];
  /** Asks before they leave a class, where others lose something or come into it by that. */
  mayLeave?: (left: SchoolClass) => Promise<boolean>;
  /** Asks the service, and tells people of a failure. */
  change: (classId: string, isAdded: boolean) => Promise<boolean>;
}

/** Of those who are still there. */
function namesOf(ids: string[], teachers: Partial<SchoolClasses["teachers_map"]>): string[] {
  return ids.flatMap((id) => {
    const teacher = teachers[id];
    if (!teacher) return [];
    const { first_name, last_name, display_name } = teacher;
    return first_name && last_name ? wholeName(teacher) : display_name;
  });
}

/** Which of a school's classes a teacher or student is in, and which others there are. */
export class ClassMembership {
  readonly school = new Loaded<SchoolClasses>(
    async () => {
      const params = { org_id: this.member.orgId };
      const school = await get<SchoolClasses>("/api/org/all_classes_and_teacher_names", params);
      this.#arrival.resolve(school);
      return school;
    },
    { whenNeeded: true },
  );
  readonly #arrival = new Deferred<SchoolClasses>();
  @observable accessor typed = "";
  /** Knows the id of the class. */
  readonly changing = new OneAtATime<string>();

  constructor(private readonly member: Member) {}

  @computed get #all(): readonly SchoolClass[] {
    const { classes = [], teachers_map = {} } = this.school.value ?? {};
    return classes
      .map(({ teachers, ...info }) => ({
        ...info,
        currentTeachers: namesOf(teachers, teachers_map),
      }))
      .sort((one, other) => compareNames(one.class_name, other.class_name));
  }

  @computed get #ids(): ReadonlySet<string> {
    return new Set(this.member.ids());
  }

  @computed get current(): readonly SchoolClass[] {
    return this.#all.filter(({ id }) => this.#ids.has(id));
  }

  @computed get others(): readonly SchoolClass[] {
    return this.#all.filter(({ id }) => !this.#ids.has(id));
  }

  @computed get found(): readonly SchoolClass[] {
    return this.others.filter(({ class_name }) => holdsText(class_name, this.typed));
  }

  /** Once the classes are there: whether the school has none at all. */
  async isEmpty(): Promise<boolean> {
    void this.school.ensure();
    return !(await this.#arrival.promise).classes.length;
  }

  @action search = (text: string): void => {
    this.typed = text;
  };

  /** True when it is done. */
  async change(classId: string, isAdded: boolean): Promise<boolean> {
    const left = this.current.find(({ id }) => id === classId);
    if (left && (await this.member.mayLeave?.(left)) === false) return false;
    const isDone = await this.changing.run(() => this.member.change(classId, isAdded), classId);
    if (isDone && isAdded) this.search("");
    return isDone ?? false;
  }
}
