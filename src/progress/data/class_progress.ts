import { autorun, compareShallow, computed, observable, observableRef, reaction, runInAction } from "mobx";
import { classDataManager } from "../../console/data/class_data_manager";
import { router } from "../../console/router/console_router";
import type { ActivityResponse } from "../../core/records/progress";
import type { StudentGroup, StudentRecord } from "../../core/records/class_info";
import { clearWithUser } from "../../core/store/user_data";
import {
  ACTIVITY_KEYS,
  FILTER_KEYS,
  readGridAddress,
  writeGridAddress,
  writePagePath,
  type GridKind,
  type ProgressFilters,
} from "./address";
import {
  RangeColumns,
  requestActivities,
  requestSkills,
  type ActivityColumn,
  type PageRequest,
  type SkillColumn,
} from "./columns";
import { toDay, weekOf, type DateRange } from "./date_range";
import { filterActivities, filterSkills, filterStudents } from "./filters";
import { KnownSkills } from "./known_skills";

/** The same entries are the same list: nothing that shows them is drawn again. */
const computedShallow = computed({ equals: compareShallow });

/**
 * What somebody has chosen, by class: a look into a cell, or a message to a family, leads away from the dashboard. It holds
 * for that day: whoever comes the next morning, in a tab that stayed open, wants to see the week that is on.
 */
const chosenRanges = new Map<string, { range: DateRange; day: string }>();
clearWithUser({ clearUserData: () => chosenRanges.clear() });

/** Ranges that have been loaded, by their days. */
type Ranges<Column> = ReadonlyMap<string, RangeColumns<Column>>;

/**
 * How far a class is, during one visit of its dashboard. The address says which grid, and what it is narrowed to. All that
 * is shown is worked out from that and from what has been loaded: other filters ask the service for nothing.
 */
export class ClassProgress {
  /** Nothing where the address names no grid. */
  @observable accessor kind: GridKind | undefined;
  /** A change of one leaves what shows the others as it is. */
  readonly filters: ProgressFilters = observable({}, {}, { deep: false });
  @observableRef accessor range: DateRange;
  /** Those with members; nothing until they have come. */
  @observableRef accessor groups: readonly StudentGroup[] | null = null;
  /** Somebody has read that the service left posts out. */
  @observable accessor isWarningClosed = false;
  @observableRef accessor #activities: Ranges<ActivityColumn> = new Map();
  @observableRef accessor #skills: Ranges<SkillColumn> = new Map();

  readonly knownSkills: KnownSkills;

  constructor(readonly classId: string) {
    this.knownSkills = new KnownSkills(classId);
    const chosen = chosenRanges.get(classId);
    this.range = chosen?.day === toDay(undefined) ? chosen.range : weekOf(undefined);
  }

  /** Answers what ends it. */
  start(): () => void {
    let isOpen = true;
    const stopReading = autorun(() => this.#readAddress());
    const stopLoading = reaction(
      () => [this.kind && this.#current, this.#wanted] as const,
      ([current]) => {
        this.isWarningClosed = false;
        void current?.load(() => isOpen && current === this.#current);
      },
      { fireImmediately: true },
    );
    const stopNaming = reaction(
      () => this.allActivities.at(-1),
      () => void this.knownSkills.need(this.#ratedSkills()),
    );
    return () => {
      isOpen = false;
      stopReading();
      stopLoading();
      stopNaming();
    };
  }

  /** Those on the answers, which know only their ids. */
  *#ratedSkills(): Generator<string> {
    for (const { cells } of this.allActivities) {
      for (const { skills = [] } of cells.values()) for (const { skill_id } of skills) yield skill_id;
    }
  }

  /* Which grid, and of what */

  /** Who leaves for another page still sees this one until that has come. */
  #readAddress(): void {
    const { path } = router.location;
    if (!path.startsWith(writePagePath(this.classId))) return;
    const address = readGridAddress(path);
    runInAction(() => {
      this.kind = address?.kind;
      for (const key of FILTER_KEYS) {
        const values = address?.filters[key];
        if (!compareShallow(values, this.filters[key])) this.filters[key] = values;
      }
    });
  }

  /** How many things it is narrowed to here. States are a matter of the activities' own box. */
  get filterCount(): number {
    const keys = FILTER_KEYS.filter(
      (key) => key !== "promptStates" && (this.kind === "activities" || !ACTIVITY_KEYS.includes(key)),
    );
    return keys.reduce((count, key) => count + (this.filters[key]?.length ?? 0), 0);
  }

  /** In the address as it is now: two quick choices both count. */
  setFilters(changes: ProgressFilters, kind = this.kind ?? "activities"): void {
    const now = readGridAddress(router.location.path)?.filters;
    router.location.setPath(writeGridAddress(this.classId, { kind, filters: { ...now, ...changes } }));
  }

  /** The activities of another range or grid are others; all else is still wanted. */
  setKind(kind: GridKind): void {
    this.setFilters({ prompts: [] }, kind);
  }

  setRange(range: DateRange): void {
    this.range = range;
    chosenRanges.set(this.classId, { range, day: toDay(undefined) });
    this.setFilters({ prompts: [] });
  }

  /** A plain copy: thousands of entries are compared with it. */
  @computed get #wanted(): ProgressFilters {
    return { ...this.filters };
  }

  /* What is there */

  get classStudents(): readonly StudentRecord[] {
    return classDataManager.get(this.classId).students?.objects ?? [];
  }

  /** The rows of both grids. */
  @computedShallow get students(): readonly StudentRecord[] {
    return filterStudents(this.classStudents, this.groups ?? [], this.#wanted);
  }

  /** Of the range, whatever the filters say. */
  get allActivities(): readonly ActivityColumn[] {
    return this.#activityRange.columns;
  }

  @computedShallow get activities(): readonly ActivityColumn[] {
    return filterActivities(this.allActivities, this.students, this.#wanted);
  }

  /** What has become of all activities on show with one student. */
  responsesOf(studentId: string): ActivityResponse[] {
    return this.activities.flatMap(({ cells }) => cells.get(studentId) ?? []);
  }

  @computed get skills(): readonly SkillColumn[] {
    const columns = this.#skillRange.columns.map(({ skill, cells }) => ({
      // As it is since somebody has edited it here.
      skill: this.knownSkills.find(skill.id) ?? skill,
      cells,
    }));
    return filterSkills(columns, this.students, this.#wanted);
  }

  /** More is on its way; what has come already can be shown. */
  get isLoading(): boolean {
    return !this.#current.isComplete || (Boolean(this.filters.groups?.length) && !this.groups);
  }

  /** Posts are missing, and nobody has read so. */
  get showsWarning(): boolean {
    return this.kind === "skills" && this.#skillRange.isCut && !this.isWarningClosed;
  }

  closeWarning(): void {
    this.isWarningClosed = true;
  }

  /** Forgets all that has come, and what is still on its way. */
  reload(): void {
    runInAction(() => {
      this.#activities = new Map();
      this.#skills = new Map();
    });
  }

  @computed get #current(): RangeColumns<ActivityColumn> | RangeColumns<SkillColumn> {
    return this.kind === "skills" ? this.#skillRange : this.#activityRange;
  }

  @computed get #activityRange(): RangeColumns<ActivityColumn> {
    return this.#find(this.#activities, requestActivities);
  }

  @computed get #skillRange(): RangeColumns<SkillColumn> {
    return this.#find(this.#skills, requestSkills);
  }

  #find<Column>(ranges: Ranges<Column>, request: PageRequest<Column>): RangeColumns<Column> {
    const key = `${this.range.start} ${this.range.end}`;
    const known = ranges.get(key);
    if (known) return known;
    const range = new RangeColumns<Column>(this.range, this.classId, async (...question) => {
      const page = await request(...question);
      const groups = page.groups?.filter(({ person_ids }) => person_ids.objects.length);
      this.groups = groups ?? this.groups ?? [];
      return page;
    });
    (ranges as Map<string, RangeColumns<Column>>).set(key, range);
    return range;
  }
}
