import { runInAction } from "mobx";
import { CalendarKeeper, type CalendarState } from "./calendar_keeper";
import { RecordCache } from "./record_cache";

/** What the screens of one student's work can be narrowed to, and what was chosen. */
interface StudentFilters extends CalendarState {
  tag_filters?: object[];
  class_filters?: object[];
  activeFilters?: object;
}

/** How the screens of each student's work were left, by the student's id. */
class StudentWorkFilters extends CalendarKeeper {
  readonly #students = new RecordCache<StudentFilters>();

  setStudentInfo(studentId: string, info: object): void {
    runInAction(() => Object.assign(this.#students.ensure(studentId), info));
  }

  setStudentFilterInfo(studentId: string, info: Pick<StudentFilters, "tag_filters" | "class_filters">): void {
    this.setStudentInfo(studentId, info);
  }

  updateActiveFilters(studentId: string, info: Pick<StudentFilters, "activeFilters">): void {
    this.setStudentInfo(studentId, info);
  }

  getTagFilterArray = (studentId: string) => this.#students.peek(studentId)?.tag_filters;
  getClassFilterArray = (studentId: string) => this.#students.peek(studentId)?.class_filters;
  getActiveFilters = (studentId: string) => this.#students.peek(studentId)?.activeFilters;

  protected calendarOf(studentId: string): CalendarState | null {
    return this.#students.peek(studentId);
  }
}

export const studentWorkFilters = new StudentWorkFilters();
