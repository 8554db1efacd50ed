import { observable, observableRef, runInAction } from "mobx";
import { tellError } from "../../console/alerts/or_tell";
import { get } from "../../core/api/request";
import { nextChance } from "../../core/network/next_chance";
import type {
  ActivityGridReply,
  ActivityResponse,
  GridActivity,
  SkillGridReply,
  SkillProgress,
} from "../../core/records/progress";
import type { StudentGroup } from "../../core/records/class_info";
import type { SkillRecord } from "../../core/records/skill";
import { rangeParams, type DateRange } from "./date_range";

/** An activity with what has become of it, by student. */
export interface ActivityColumn {
  readonly activity: GridActivity;
  readonly cells: ReadonlyMap<string, ActivityResponse>;
}

/** A skill with the posts that show it, by student. */
export interface SkillColumn {
  readonly skill: SkillRecord;
  readonly cells: ReadonlyMap<string, SkillProgress>;
}

interface Page<Column> {
  columns: Column[];
  nextKey?: string;
  /** The service has left something out. */
  isCut?: boolean;
  /** Of the class as it is now. */
  groups?: readonly StudentGroup[];
}

export type PageRequest<Column> = (
  range: DateRange,
  classId: string,
  startKey?: string,
) => Promise<Page<Column>>;

const PAGE_LENGTH = 40;

export const requestActivities: PageRequest<ActivityColumn> = async (range, classId, startKey) => {
  const { prompts, data, last_key, student_groups } = await get<ActivityGridReply>(
    "/api/prompt/progress_grid",
    {
      class_id: classId,
      start_key: startKey,
      ...rangeParams(range),
      limit: PAGE_LENGTH,
    },
  );
  const cellsOf = byColumn(data, ({ prompt_id }) => prompt_id);
  const columns = (prompts?.objects ?? []).map((activity) => ({
    activity,
    cells: cellsOf(activity.prompt_id),
  }));
  return { columns, nextKey: last_key, groups: student_groups?.objects };
};

export const requestSkills: PageRequest<SkillColumn> = async (range, classId) => {
  const { skills, data, max_items_reached, student_groups } = await get<SkillGridReply>(
    "/api/skills/progress_dashboard",
    { class_id: classId, ...rangeParams(range) },
  );
  const cellsOf = byColumn(data, ({ skill_id }) => skill_id);
  const columns = (skills?.objects ?? []).map((skill) => ({ skill, cells: cellsOf(skill.id) }));
  return { columns, isCut: max_items_reached, groups: student_groups?.objects };
};

function byColumn<Cell extends { student_id: string }>(cells: Cell[] = [], keyOf: (cell: Cell) => string) {
  const columns = new Map<string, Map<string, Cell>>();
  for (const cell of cells) {
    const key = keyOf(cell);
    if (!columns.has(key)) columns.set(key, new Map());
    columns.get(key)!.set(cell.student_id, cell);
  }
  return (key: string): ReadonlyMap<string, Cell> => columns.get(key) ?? new Map();
}

/** What the service knows of a range of days, as far as it has come, whatever the filters show of it. */
export class RangeColumns<Column> {
  /** A new page makes a new list and leaves the columns as they are. */
  @observableRef accessor columns: readonly Column[] = [];
  @observable accessor isComplete = false;
  @observable accessor isCut = false;
  #nextKey?: string;
  #isLoading = false;
  #waiting = new AbortController();

  constructor(
    private readonly range: DateRange,
    private readonly classId: string,
    private readonly request: PageRequest<Column>,
  ) {}

  /** Page after page, as long as somebody looks. A failure is told once. */
  async load(isWanted: () => boolean): Promise<void> {
    this.#waiting.abort();
    if (this.#isLoading) return;
    this.#isLoading = true;
    let failures = 0;
    while (!this.isComplete && isWanted()) {
      try {
        this.#take(await this.request(this.range, this.classId, this.#nextKey));
        failures = 0;
      } catch (error) {
        if (isWanted() && !failures) void tellError(error);
        this.#waiting = new AbortController();
        await nextChance(++failures, this.#waiting.signal);
      }
    }
    this.#isLoading = false;
  }

  #take({ columns, nextKey, isCut = false }: Page<Column>): void {
    this.#nextKey = nextKey;
    runInAction(() => {
      this.columns = [...this.columns, ...columns];
      this.isComplete = !nextKey;
      this.isCut = isCut;
    });
  }
}
