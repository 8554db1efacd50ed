/*
 * Holds the state of a screen on which students of a school are looked up, gathered and added to
 * one class. Two paged lists ask the server through the same page loader: one for the whole
 * directory, one for the current search, and query decides which of them is on show. Choosing
 * changes chosen in memory, and the choice reaches the server when add posts the ids; the reply
 * then closes the dialog. The owner calls start once the object exists, which loads the first page
 * and ties Escape to leave, and calls the function it returns when the screen goes.
 */
import { action, computed, observable, observableRef } from "mobx";
import { orTell } from "../../../console/alerts/or_tell";
import { get, post } from "../../../core/api/request";
import {
  STUDENT_SEPARATOR,
  type AddedStudents,
  type SchoolStudent,
} from "../../../core/records/class_students";
import type { ClassInfo } from "../../../core/records/class_info";
import type { SchoolStudentPage } from "../../../core/records/school_tables";
import { trackScreenEvent } from "../../../core/tracking/analytics";
import { OneAtATime } from "../../../core/utils/one_at_a_time";
import { choose, tell, withSpinner } from "../../../design/dialogs/ask";
import type { OpenDialog } from "../../../design/dialogs/open_dialog";
import { PagedList, type ListState } from "../../../console/data/paged_list";
import { t } from "../../../strings";

export const SCREEN = "addStudentsSchoolDirectory";

/**
 * Also the measure by which a search page counts as full, so the request and the test for more
 * have to use the same number.
 */
const PAGE_LENGTH = 10;

/** The students of a school, from whom a teacher chooses some for a class. */
export class SchoolDirectory {
  @observable accessor typed = "";
  /** Of the search on show; empty for the whole directory. */
  @observable accessor query = "";
  /** In the order in which they were chosen. */
  @observableRef accessor chosen: readonly SchoolStudent[] = [];
  @observable accessor studentCount = 0;
  /**
   * Kept here as well as handed to the whole list, so that takeFromForm can put a student into it.
   * The properties are observed by reference only: replace items with a new array, as a push into
   * the old one would not be noticed.
   */
  readonly #state: ListState<SchoolStudent> = observable(
    { items: [], lastPagingKey: null, finishedLoading: false },
    {},
    { deep: false },
  );
  readonly #all = new PagedList<SchoolStudent>({
    ...this.#source(),
    state: this.#state,
  });
  readonly #found = new PagedList<SchoolStudent>(this.#source());
  readonly #adding = new OneAtATime();

  constructor(
    private readonly dialog: OpenDialog<AddedStudents>,
    readonly classInfo: Pick<ClassInfo, "class_id" | "org_id" | "name" | "student_sign_in_mode_v2">,
  ) {}

  start(): () => void {
    trackScreenEvent("enteredSchoolDirectory", SCREEN);
    this.#all.loadMoreItems();
    this.dialog.onEscape = () => void this.leave();
    const stopAsking = this.dialog.askWhile(() => this.chosen.length > 0);
    return () => {
      stopAsking();
      this.#all.stop();
      this.#found.stop();
    };
  }

  #source() {
    return {
      idOf: ({ person_id }: SchoolStudent) => person_id,
      isListed: () => true,
      request: (startKey: string | null, signal: AbortSignal) =>
        this.#loadPage(Number(startKey ?? 0), signal),
    };
  }

  /**
   * The paging key is the offset as text: null starts at 0, "10" at the eleventh student. The
   * search term is read before the first await, so typing or clearing during the request doesn't
   * change how its reply is treated.
   */
  async #loadPage(start: number, signal: AbortSignal) {
    const search_term = this.query || undefined;
    const { students, student_count } = await get<SchoolStudentPage>(
      "/api/org/student_list_v2",
      {
        org_id: this.classInfo.org_id,
        start,
        count: PAGE_LENGTH,
        search_term,
        hide_archived_students: false,
        has_max_students_limit: false,
        load_and_trim_extra_info_if_not_admin: true,
      },
      { signal },
    );
    // A search leaves the total of the whole directory alone.
    if (!search_term) this.studentCount = student_count;
    // With 23 students, the page from 20 brings 3, and 20 + 3 is not below 23, so the list ends. A
    // search goes by the page's length instead: 10 matches fill a page and cause one more request,
    // whose empty reply ends it.
    const hasMore = search_term ? students.length === PAGE_LENGTH : start + students.length < student_count;
    return { entries: students, nextKey: hasMore ? String(start + PAGE_LENGTH) : null };
  }

  /** What is on show. */
  @computed get list(): PagedList<SchoolStudent> {
    // The whole list keeps its loaded pages during a search, so clearing the search brings them
    // back.
    return this.query ? this.#found : this.#all;
  }

  get isEmpty(): boolean {
    return this.#all.isEmpty;
  }

  /* Searching */

  @action type(text: string): void {
    this.typed = text;
    if (!text) this.clearSearch();
  }

  /** The same search again only helps after a failure. */
  search = (): void => {
    trackScreenEvent("clickedSearch", SCREEN);
    const query = this.typed.trim();
    // Blanks alone trim to nothing and leave the results on show as they are.
    if (!query || (query === this.query && !this.list.hasFailed)) return;
    // Has to come before the refresh, because the page loader takes its search term from here.
    this.query = query;
    this.#found.refresh();
  };

  @action clearSearch = (): void => {
    if (this.query) trackScreenEvent("clickedClearSearch", SCREEN);
    this.#found.stop();
    this.query = this.typed = "";
  };

  /* Choosing */

  isChosen({ person_id }: SchoolStudent): boolean {
    return this.chosen.some((student) => student.person_id === person_id);
  }

  isInClass({ attends_ids = [] }: SchoolStudent): boolean {
    return attends_ids.includes(this.classInfo.class_id);
  }

  @action choose = (student: SchoolStudent): void => {
    if (!this.isChosen(student)) this.chosen = [...this.chosen, student];
  };

  /**
   * Compares the objects themselves, not their ids, so pass the very one held in chosen.
   */
  @action leaveOut = (student: SchoolStudent): void => {
    this.chosen = this.chosen.filter((other) => other !== student);
  };

  /** Somebody whom the school's list didn't have, or had under another name. */
  @action takeFromForm = (student: SchoolStudent, isNew: boolean): void => {
    if (isNew) {
      const { items } = this.#state;
      // Reads query before clearSearch empties it: during a search the student goes to the head of
      // the whole list, otherwise to its end.
      this.#state.items = this.query ? [student, ...items] : [...items, student];
      this.studentCount++;
      this.clearSearch();
    }
    this.choose(student);
  };

  /* Adding */

  add = async (): Promise<void> => {
    // Taken once, so that the ids sent and the count in the success message agree even if the
    // choice changes meanwhile.
    const { chosen, classInfo } = this;
    if (!chosen.length) return;
    const count = chosen.length;
    const params = {
      class_id: classInfo.class_id,
      org_id: classInfo.org_id,
      student_ids: chosen.map(({ person_id }) => person_id).join(STUDENT_SEPARATOR),
      allow_all_class_signup_methods: true,
    };
    const reply = await this.#adding.run(() => {
      const work = post<AddedStudents>("/api/class/bulk_add_students", params);
      return orTell(withSpinner(t("common:loadingEllipses"), work));
    });
    // Without a reply the dialog stays open and the choice is kept for another try.
    if (!reply) return;
    await tell({
      title: t("addStudentsSchoolDirectory:addStudentSuccessHeader", { count }),
      message: t("addStudentsSchoolDirectory:addStudentSuccessBody", { count, nameOfClass: classInfo.name }),
    });
    this.dialog.close(reply);
  };

  leave = async (): Promise<void> => {
    const count = this.chosen.length;
    trackScreenEvent("clickedExitSchoolDirectory", SCREEN, { studentsPending: count });
    if (!count) {
      this.dialog.dismiss();
      return;
    }
    const answer = await choose(
      { message: t("addStudentsSchoolDirectory:addCountedStudentsToClassOnExit", { count }) },
      {
        leave: { text: t("addStudentsSchoolDirectory:dontAddStudent", { count }), tone: "CANCEL" },
        add: {
          text: t("addStudentsSchoolDirectory:addCountedStudentsToClass", { count }),
          tone: "SUCCESS",
        },
      },
    );
    // Any other answer falls through both branches and leaves the dialog open. Here add closes the
    // dialog itself, and only if it gets a reply.
    if (answer === "add") {
      trackScreenEvent("exitedAndAddedStudents", SCREEN, { studentsAdded: count });
      await this.add();
    } else if (answer === "leave") {
      trackScreenEvent("exitedWithoutAddingStudents", SCREEN, { studentsPending: count });
      this.dialog.dismiss();
    }
  };
}
