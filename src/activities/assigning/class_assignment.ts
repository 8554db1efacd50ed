import type { Dayjs } from "dayjs";
import { observable, observableRef, runInAction } from "mobx";
import type { Activity } from "../../core/records/activity";
import { dayjs } from "../../strings";

const NONE: readonly string[] = [];

/** What one class gets of an activity, and when. As it begins: everybody, at once, for ever. */
export class ClassAssignment {
  /** True for the whole class, also for those who join later. */
  @observableRef accessor students: true | readonly string[] = true;
  @observableRef accessor folders: readonly string[] = NONE;
  /** Nothing until the teacher chooses: the class gets those of the activity. */
  @observableRef accessor ownSkills: readonly string[] | undefined;
  @observableRef accessor start: Dayjs | undefined;
  @observableRef accessor due: Dayjs | undefined;
  @observable accessor archivesWhenDue = false;

  constructor(
    readonly classId: string,
    private readonly skillsOfActivity: () => readonly string[] = () => NONE,
  ) {}

  get skills(): readonly string[] {
    return this.ownSkills ?? this.skillsOfActivity();
  }

  set skills(skills: readonly string[]) {
    this.ownSkills = skills;
  }

  /** The teacher has chosen something for it. */
  get isChosen(): boolean {
    const { students, folders, ownSkills, start, due } = this;
    return Boolean(students !== true || folders.length || ownSkills || start || due);
  }

  /** The class was taken off the list. Its dates are there again when it comes back. */
  forgetPeopleAndTags(): void {
    runInAction(() => {
      this.students = true;
      this.folders = NONE;
      this.ownSkills = undefined;
    });
  }

  /** It stands in the place of another class, for which they were chosen: children would get the activity at once. */
  takeDates({ start, due, archivesWhenDue }: ClassAssignment): void {
    if (!this.start && !this.due) runInAction(() => Object.assign(this, { start, due, archivesWhenDue }));
  }

  /** Students get a day at least: a due date that the new start leaves no room for goes. */
  startAt(start: Dayjs | undefined): void {
    this.start = start;
    if (start && this.due && this.due.diff(start, "hour") < 24) this.dueAt(undefined);
  }

  dueAt(due: Dayjs | undefined, archivesWhenDue = false): void {
    runInAction(() => Object.assign(this, { due, archivesWhenDue }));
  }
}

/** What ticks in a list of students mean: everybody and nobody both stand for the whole class. */
export function chosenAmong(
  everybody: readonly string[],
  ticked: ReadonlySet<string>,
): true | readonly string[] {
  return ticked.size === 0 || everybody.every((id) => ticked.has(id)) || [...ticked];
}

export const skillsOf = ({ skills }: Pick<Activity, "skills">): readonly string[] =>
  skills?.objects.filter(({ is_of_colleague }) => !is_of_colleague).map(({ id }) => id) ?? NONE;

/** The service takes one map for each kind of choice, by the ids of the classes; without any entry it is left out. */
export function toClassMaps(choices: readonly ClassAssignment[]) {
  const mapOf = (read: (choice: ClassAssignment) => unknown) => {
    const chosen = choices.filter((choice) => read(choice) !== undefined);
    const entries = chosen.map((choice) => [choice.classId, read(choice)]);
    return entries.length ? JSON.stringify(Object.fromEntries(entries)) : undefined;
  };
  return {
    assignee_ids_map: mapOf(({ students }) => students),
    tag_ids_map: mapOf(({ folders }) => (folders.length ? folders : undefined)),
    skill_ids_map: mapOf(({ ownSkills }) => ownSkills),
    schedule_date_map: mapOf(({ start }) => start?.unix()),
    due_date_map: mapOf(({ due }) => due?.unix()),
    auto_archive_map: mapOf(({ due, archivesWhenDue }) => (due ? archivesWhenDue : undefined)),
  };
}

/** The next quarter of an hour, for a time that has passed. */
export function roundToQuarter(time: Dayjs, now = dayjs()): Dayjs {
  return time.isAfter(now) ? time : time.add(15 - (time.minute() % 15), "minute").startOf("minute");
}
