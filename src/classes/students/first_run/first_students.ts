import { action, computed, observable, runInAction } from "mobx";
import { orTell } from "../../../console/alerts/or_tell";
import { creationLimits } from "../../../console/constants/creation_limits";
import { ADD_STUDENTS_NUX_THRESHOLDS } from "../../../console/constants/hints";
import { classDataManager, type CachedClass } from "../../../console/data/class_data_manager";
import { PagedModel } from "../../../console/paged_dialog/paged_model";
import { ClassSignInMode } from "../../../core/records/enums";
import { readNames } from "../../../core/shared/name_list";
import { tidyName } from "../../../core/shared/names";
import { tell, withSpinner } from "../../../design/dialogs/ask";
import { askToLeave } from "../../../design/dialogs/ask_to_leave";
import type { OpenDialog } from "../../../design/dialogs/open_dialog";
import { addStudents, editClassSignInMode, hasSampleStudent, isNewClass } from "../add_students";
import { partNames, tellKnown } from "../listed_names";

type Page = "loading" | "sign_up" | "class_code" | "add_students" | "bulk_students";

interface NameRow {
  id: number;
  name: string;
}

/**
 * The first students of a class: how they will sign in, and their names. Closes with the way they sign in, so that its
 * instructions can follow.
 */
export class FirstStudents extends PagedModel<Page, ClassSignInMode> {
  @observable accessor rows: NameRow[] = [];
  @observable accessor pastedNames = "";
  /** A class with students has answered the questions about their sign-in. */
  isBegun = false;
  #classInfo!: CachedClass;
  #loadedMode!: ClassSignInMode;
  #newMode: ClassSignInMode | undefined;
  #lastRowId = 0;

  constructor(
    dialog: OpenDialog<ClassSignInMode>,
    private readonly classId: string,
  ) {
    super(dialog, "loading");
    this.rows.push(this.#newRow());
  }

  override start(): void {
    void this.openAfter("loading", () => this.#load());
  }

  /** A whole class may have been typed. */
  override get holdsWork(): boolean {
    return this.names.length > 0 || (this.page === "bulk_students" && this.pastedNames.trim() !== "");
  }

  async #load(): Promise<Page | undefined> {
    const classInfo = await classDataManager.load(this.classId);
    this.#classInfo = classInfo;
    this.#loadedMode = classInfo.student_sign_in_mode_v2 as ClassSignInMode;
    const { objects } = classInfo.students;
    this.isBegun =
      objects.length > Number(hasSampleStudent(objects)) &&
      isNewClass(classInfo, ADD_STUDENTS_NUX_THRESHOLDS.skipSignInMode);
    if (!this.isBegun) return "sign_up";
    if (this.#takesNames(this.#loadedMode)) return "add_students";
    this.finish();
    return undefined;
  }

  /** The students of a school come from its directory, others with accounts by themselves. */
  #takesNames(mode: ClassSignInMode): boolean {
    return !this.#classInfo.org_id && mode !== ClassSignInMode.ACCOUNT_SIGN_IN;
  }

  /** Without an answer as long as nothing was decided. */
  override leave(): void {
    void this.#leave();
  }

  async #leave(): Promise<void> {
    if (!this.#newMode || this.isBusy) await this.dialog.leave();
    else if (await this.mayDropPage()) this.dialog.close(this.#newMode);
  }

  /** The instructions would come over whatever somebody does who has gone on meanwhile. */
  finish(): void {
    if (this.dialog.isAside) this.dialog.dismiss();
    else this.dialog.close(this.#newMode ?? this.#loadedMode);
  }

  /** The class changes only when the answer is a new one. */
  choose = async (mode: ClassSignInMode): Promise<void> => {
    if (mode !== (this.#newMode ?? this.#loadedMode)) {
      const save = () => withSpinner("Updating...", editClassSignInMode(mode, this.classId));
      if (!(await this.once(() => orTell(save())))) return;
      this.#newMode = mode;
    }
    if (this.#takesNames(mode)) this.open("add_students");
    else this.finish();
  };

  /* Names */

  @computed get names(): string[] {
    return this.rows.flatMap(({ name }) => tidyName(name) || []);
  }

  /** An empty row always waits at the end. */
  @action type(row: NameRow, name: string): void {
    row.name = name;
    if (this.rows.at(-1)!.name && this.rows.length < creationLimits.max_students_per_class) {
      this.rows.push(this.#newRow());
    }
  }

  @action leaveRow(row: NameRow): void {
    if (!row.name.trim() && row !== this.rows.at(-1)) this.rows = this.rows.filter((other) => other !== row);
  }

  #newRow(name = ""): NameRow {
    return { id: ++this.#lastRowId, name };
  }

  @action paste(names: string): void {
    this.pastedNames = names;
  }

  @action openPasting(list = ""): void {
    // Colleagues add students, too.
    classDataManager.renew(this.classId);
    this.pastedNames = [...this.names, list].join("\n");
    this.open("bulk_students");
  }

  /** The list that is left keeps the names that it had before. */
  async leavePasting(): Promise<void> {
    const isNew = this.pastedNames.trim() !== this.names.join("\n");
    if (!isNew || (await askToLeave())) this.open("add_students");
  }

  takePasted(): void {
    const { objects } = classDataManager.get(this.classId).students!;
    const { added: names, known } = partNames(readNames(this.pastedNames), objects, this.names);
    const most = creationLimits.max_students_per_class;
    if (names.length > most) {
      void tell({ title: "Error", message: `Only ${most} students are allowed in each class.` });
      return;
    }
    runInAction(() => {
      this.rows = names.map((name) => this.#newRow(name));
      if (names.length < most) this.rows.push(this.#newRow());
    });
    this.open("add_students");
    tellKnown(known);
  }

  add = async (): Promise<void> => {
    if (this.names.length) {
      const save = () => withSpinner("Adding Students...", addStudents(this.names, this.classId));
      if (!(await this.once(() => orTell(save().then(() => true))))) return;
    }
    this.finish();
  };
}
