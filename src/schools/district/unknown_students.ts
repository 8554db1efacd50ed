/*
 * Lists the students of one school who lack an id, page by page, and keeps what is typed for them
 * as drafts in a map keyed by student. Typing changes a draft and starts a pause, after which a
 * look-up on the server tells who holds that id already. Saving sends the drafts together, while
 * archiving and merging deal with one student. Each of these three drops the drafts it has settled
 * and then reloads the table.
 */
import { computed, observable, observableRef, reaction, runInAction } from "mobx";
import { openMergeStudents } from "../../classes";
import { orTell } from "../../console/alerts/or_tell";
import { STUDENT_LIST_PAGING } from "../../console/constants/school_tables";
import { orgDataManager } from "../../console/data/org_data_manager";
import { PagedTable, type TablePage } from "../../console/elements/paged_table";
import { askWhile, LeaveQuestion } from "../../console/navigation/leave_question";
import { ScreenController } from "../../console/screen";
import { get, post } from "../../core/api/request";
import type { SchoolStudent, SchoolStudentMatch } from "../../core/records/class_students";
import type { UnknownStudent, UnknownStudentPage } from "../../core/records/district";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import { TypingPause } from "../../core/utils/typing_pause";
import { ask, flash, tell } from "../../design/dialogs/ask";

/** What is known of an id that somebody types for a student. */
class TypedId {
  /**
   * Kept just as typed, spaces included. Whoever compares or sends it trims it first.
   */
  @observable accessor text = "";
  /**
   * On from the first keystroke, so it covers the pause before the look-up as well as the request.
   */
  @observable accessor isChecking = false;
  /** The id that the last look-up was about. */
  @observable accessor checkedText = "";
  /** Who has it already. */
  @observableRef accessor holder: SchoolStudent | undefined;
  /**
   * Each student has a pause of their own, so typing in one field doesn't put off the look-up for
   * another.
   */
  readonly typing = new TypingPause(1000);
}

interface ShownStudents extends TablePage<UnknownStudent> {
  classes: UnknownStudentPage["class_list"];
  /** The class, the page and its order. */
  part: string;
}

/** Gives ids to the students whom the school knows by none. */
export class UnknownStudents extends ScreenController {
  readonly orgId = this.route.params.orgId!;
  /**
   * The map itself watches only which students have a draft. The fields of a TypedId are
   * observable on their own.
   */
  readonly #ids = observable.map<string, TypedId>({}, { deep: false });
  readonly saving = new OneAtATime();

  readonly table = new PagedTable<UnknownStudent, ShownStudents>(
    STUDENT_LIST_PAGING,
    async (query, { classId }) => {
      const { page, count, sortDirection } = query;
      // Page 1 starts at 0, so page 3 with a count of 50 asks for start 100.
      const reply = await get<UnknownStudentPage>("/api/org/unknown_student_list", {
        org_id: this.orgId,
        class_id: classId,
        start: (page - 1) * count,
        count,
        sort_field: "display_name_sort",
        reverse: sortDirection === "desc" ? "1" : "0",
        has_max_students_limit: true,
      });
      // The total is cut to max_count: 1200 students with a max_count of 1000 are counted as 1000.
      // The part is the same string only for the same query and class, by which #dropWhoHasLeft
      // knows a reload from a turned page.
      return {
        rows: reply.students.objects,
        total: Math.min(reply.student_count, reply.max_count),
        classes: reply.class_list,
        part: JSON.stringify([query, classId]),
      };
    },
    ["classId"],
  );

  get classId(): string | undefined {
    return this.table.filters.classId;
  }

  get classes(): UnknownStudentPage["class_list"] {
    return this.table.shown?.classes ?? [];
  }

  get school() {
    return orgDataManager.get(this.orgId);
  }

  override start(): void {
    orgDataManager.bring(this.orgId);
    // Both reactions are set up before the table starts, so that they see its first page too.
    this.onLeave(reaction(() => this.table.shown, this.#dropWhoHasLeft));
    this.onLeave(reaction(() => this.table.shown, this.#leaveDoneClass));
    this.onLeave(this.table.start());
    this.onLeave(() => this.#stopTimers());
    // Turning the page or sorting would drop what was typed.
    this.onLeave(askWhile(() => this.typed.length > 0, new LeaveQuestion(() => this.#forget())));
  }

  #stopTimers(): void {
    for (const { typing } of this.#ids.values()) typing.cancel();
  }

  #forget(): void {
    // The timers have to go first, because they are found through the map that is cleared next.
    this.#stopTimers();
    this.#ids.clear();
  }

  /* Typing */

  idOf(studentId: string): TypedId | undefined {
    return this.#ids.get(studentId);
  }

  /**
   * These are the ids that a save would send. A draft of " A7 " counts as "A7", and one of nothing
   * but spaces is left out.
   */
  @computed get typed(): [studentId: string, id: string][] {
    return [...this.#ids].flatMap(([studentId, { text }]) => {
      const id = text.trim();
      return id ? [[studentId, id]] : [];
    });
  }

  isTwice(studentId: string): boolean {
    const own = this.#ids.get(studentId)?.text;
    return own !== undefined && this.#othersWith(own, studentId).length > 0;
  }

  /** Who else is to have the id. Capitals make no difference. */
  #othersWith(text: string, studentId: string): string[] {
    // Blank text matches nobody, so two emptied fields are no clash. " a7" and "A7" are one.
    const own = text.trim().toLowerCase();
    return this.typed.flatMap(([other, id]) =>
      own && other !== studentId && id.toLowerCase() === own ? other : [],
    );
  }

  type = (studentId: string, text: string): void => {
    const id = this.#ids.get(studentId) ?? new TypedId();
    // The draft must be in the map before the next two calls, as both look it up there and
    // #checkSoon counts on finding it.
    this.#ids.set(studentId, id);
    this.#change(studentId, () => (id.text = text));
    this.#checkSoon(studentId);
  };

  /** Whom a colleague has given an ID. Those whom another class has taken the place of still need theirs. */
  readonly #dropWhoHasLeft = (shown?: ShownStudents, before?: ShownStudents): void => {
    // Only two loads of the same part can show that somebody has left. After a change of page,
    // order or class a missing row proves nothing. The first load has nothing before it and ends
    // here too.
    if (!shown || shown.part !== before?.part) return;
    const listed = new Set(shown.rows.map(({ person_id }) => person_id));
    for (const { person_id } of before.rows) if (!listed.has(person_id)) this.#drop(person_id);
  };

  /** All of its students have an ID now. Others may still need theirs. */
  readonly #leaveDoneClass = (): void => {
    const { classId, classes } = this;
    if (classId && classes.every(({ class_id }) => class_id !== classId)) {
      this.table.filter({ classId: undefined }, true);
    }
  };

  /** The student needs no ID any more. */
  #drop(studentId: string): void {
    this.#ids.get(studentId)?.typing.cancel();
    // This goes through #change so that another row with the same id is looked up once this one is
    // gone.
    this.#change(studentId, () => this.#ids.delete(studentId));
  }

  /** What stood there twice, and wasn't looked up, may then be one student's. */
  #change(studentId: string, change: () => void): void {
    // The others are found before the change, while the old text still stands. If two students
    // have "A7" and one of them becomes "A8", the other is looked up now, which #check had left
    // out while the id was there twice.
    const others = this.#othersWith(this.#ids.get(studentId)?.text ?? "", studentId);
    runInAction(change);
    others.forEach((other) => this.#checkSoon(other));
  }

  #checkSoon(studentId: string): void {
    const id = this.#ids.get(studentId)!;
    // The old holder goes at once, so that nobody is named, or offered for a merge, beside a text
    // that has changed since.
    runInAction(() => {
      id.holder = undefined;
      id.isChecking = Boolean(id.text.trim());
    });
    id.typing.after((isLatest) => this.#check(studentId, id, isLatest));
  }

  async #check(studentId: string, id: TypedId, isLatest: () => boolean): Promise<void> {
    const text = id.text.trim();
    // Blank or doubled ids need no request, but they still run on to the end, where isChecking is
    // switched off.
    const isIdle = !text || this.isTwice(studentId);
    const params = { org_id: this.orgId, student_org_id: text };
    const reply = isIdle
      ? undefined
      : await orTell(get<SchoolStudentMatch>("/api/org/lookup_student", params));
    // A late answer is about an id that no longer stands there.
    if (!isLatest()) return;
    runInAction(() => {
      id.isChecking = false;
      // Without a reply checkedText stays empty, so a failed look-up can't pass for a free id. A
      // reply without a student is what marks the id as free.
      id.checkedText = reply ? text : "";
      id.holder = reply?.student;
    });
  }

  /* Saving and archiving */

  save = async (): Promise<void> => {
    // The question, the request and the comparison afterwards all use this one list, though the
    // fields may change in the meantime.
    const { typed } = this;
    if (this.saving.isBusy || !typed.length) return;
    if (typed.some(([studentId]) => this.isTwice(studentId))) {
      void tell({
        title: "ERROR",
        message:
          "The same ID has been entered for multiple students on this page. Each student must have a unique ID.",
      });
      return;
    }
    const message =
      typed.length === 1
        ? "You are updating the ID for 1 student. Is this correct?"
        : `You are updating the IDs for ${typed.length} students. Is this correct?`;
    if (!(await ask({ message }))) return;
    // The server gets one object from student to new id, such as {"s1":"A7"}.
    const student_id_data = JSON.stringify(Object.fromEntries(typed));
    const isSaved = await this.saving.run(() =>
      orTell(post("/api/org/bulk_update_student_ids", { org_id: this.orgId, student_id_data })),
    );
    if (!isSaved) return;
    // What somebody has typed meanwhile is still to be saved.
    const saved = typed.filter(([studentId, id]) => this.idOf(studentId)?.text.trim() === id);
    // If "A7" was sent and "A8" stands there by now, that draft stays for the next save.
    saved.forEach(([studentId]) => this.#drop(studentId));
    await flash("Ids Updated!", 2500);
    await this.table.reload();
  };

  archive = async ({ person_id, display_name }: UnknownStudent): Promise<void> => {
    const isSure = await ask({
      title: `Archive ${display_name}?`,
      message: `Archiving ${display_name} will mark them as inactive. Make sure ${display_name} is no longer enrolled at your school.`,
      ok: "Archive Student",
      tone: "NEUTRAL",
    });
    if (!isSure) return;
    const archiving = post("/api/org/archive_student", { org_id: this.orgId, student_id: person_id });
    if (!(await orTell(archiving))) return;
    // Until the draft is gone, its id would still count as typed and go out with a save.
    this.#drop(person_id);
    await flash("Student Archived!", 2000);
    await this.table.reload();
  };

  /** Two accounts of one child. The one with the id stays. */
  merge = async ({ person_id }: Pick<UnknownStudent, "person_id">): Promise<void> => {
    const { orgId } = this;
    // Taken before the request, since typing during it would clear the holder.
    const holder = this.#ids.get(person_id)?.holder;
    const params = { person_id, org_id: orgId };
    const reply = await orTell(get<{ student: SchoolStudent }>("/api/person/student/info_v2", params));
    if (!holder || !reply) return;
    if (!(await openMergeStudents({ students: [holder, reply.student], orgId }).result)) return;
    this.#drop(person_id);
    await flash("Students Merged!", 2000);
    await this.table.reload();
  };

  /**
   * The screen's choice for all classes has an empty id, which becomes undefined here and so lifts
   * the filter.
   */
  filter = (classId: string): void => this.table.filter({ classId: classId || undefined });
}
