/*
 * Takes a class roster from a chosen file to a started import, as the state behind a dialog of
 * several pages. addFile reads and checks the file in the browser, and #check writes it anew as
 * CSV and sends it as a dry run, whose report #show turns into errors, warnings and a sorted
 * preview. create works later with what that run left behind: the held file, the report's key, the
 * confirmations and the choices. The file is held only while it may still be imported; faults, a
 * failed request and the start of the import all let go of it.
 */
import { observable, observableRef, runInAction } from "mobx";
import type { ReactNode } from "react";
import { tellError } from "../../console/alerts/or_tell";
import { locationService } from "../../console/data/location_service";
import { orgDataManager } from "../../console/data/org_data_manager";
import { PagedModel } from "../../console/paged_dialog/paged_model";
import { accountStore } from "../../core/account/account_store";
import { BackendError } from "../../core/api/api_error";
import { post } from "../../core/api/request";
import { matrixToString, type ImportTable } from "../../core/shared/csv/import_table";
import { openRoster, rosterFaults } from "../../core/shared/csv/roster";
import { IMPORT_RUNS } from "../../core/records/bulk_update";
import type { ImportStarted, RosterClass, RosterDryRunReport } from "../../core/records/school_imports";
import { ask, choose, tell } from "../../design/dialogs/ask";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { needsParentalConsent } from "../people/parental_consent";
import { readImportFile } from "./read_file";
import { classWarning, dataErrors, dataWarnings, repeatedStudents } from "./roster_messages";

export type RosterPage =
  | "import"
  | "processing"
  | "issues"
  | "preview"
  | "final_confirmation"
  | "default_class_settings";

/**
 * Each key but dont_change goes to the service as student_sign_in_mode just as it is written here,
 * so renaming one changes the request.
 */
export const SIGN_IN_MODES = {
  dont_change: "Use Default",
  class_code: "Class Code - Shared Devices",
  class_code_single_student: "Class Code - 1:1 Devices",
  google: "Email / Google",
} as const;

/**
 * #create compares these strings literally to decide what it sends.
 */
export const STUDENT_EDITING = ["Use Default", "Disabled", "Enabled"] as const;

interface ClassChoices {
  student_sign_in_mode: keyof typeof SIGN_IN_MODES;
  student_editing_enabled: (typeof STUDENT_EDITING)[number];
}

const NO_CHOICES: ClassChoices = {
  student_sign_in_mode: "dont_change",
  student_editing_enabled: "Use Default",
};
/**
 * One object serves each round of confirming, so it must not be changed in place; confirm copies
 * it.
 */
const NOT_CONFIRMED = { validation: false, create: false, parental_consent: false, email: false };

export type Confirmation = keyof typeof NOT_CONFIRMED;

interface PreviewClass extends RosterClass {
  /**
   * The key of the class in the report's class_data. #show stores the warning about a class under
   * the same id.
   */
  class_id: string;
}

export interface RosterOptions {
  orgId: string;
  /** New classes join those that are there. */
  addsClasses: boolean;
  /** Of an earlier visit. */
  file?: File;
  /** Keeps the checked file for the next visit, however this one ends; nothing once it is imported or no use. */
  keepFile(file: File | undefined): void;
}

/** Sets up new classes with their teachers and students: choose a file, look at what it would do, and let it happen. */
export class RosterImport extends PagedModel<RosterPage, void> {
  /** What is wrong with the file, and with what stands in it. */
  @observableRef accessor csvErrors: readonly string[] = [];
  @observableRef accessor dataErrors: readonly ReactNode[] = [];
  @observableRef accessor warnings: ReadonlyMap<string, ReactNode> = new Map();
  @observableRef accessor report: RosterDryRunReport | undefined = undefined;
  /** By name. */
  @observableRef accessor classes: readonly PreviewClass[] = [];
  /** The place of the class on show. */
  @observable accessor shown = 0;
  @observableRef accessor confirmed = NOT_CONFIRMED;
  @observableRef accessor choices = NO_CHOICES;
  /** Those on show, until they are saved. */
  @observableRef accessor draft = NO_CHOICES;
  /** Checked, and not yet imported. */
  @observableRef accessor file: File | undefined = undefined;

  constructor(
    dialog: OpenDialog,
    readonly options: RosterOptions,
  ) {
    // A file from an earlier visit is checked at once by start, so the page that asks for a file
    // is skipped.
    super(dialog, options.file ? "processing" : "import");
  }

  override start(): void {
    locationService.updateLocationData();
    // A kept file goes through all checks and the dry run again, since no report was kept with it.
    // Once a file is held, another start does not check it a second time.
    if (this.options.file && !this.file) void this.addFile(this.options.file);
  }

  get hasErrors(): boolean {
    return this.csvErrors.length + this.dataErrors.length > 0;
  }

  get needsParentalConsent(): boolean {
    return needsParentalConsent(this.options.orgId);
  }

  restart(): void {
    this.#hold(undefined);
    this.open("import");
  }

  /**
   * Changes both places together: holdsWork reads the field, while keepFile tells the opener what
   * a later visit may begin with. Setting the field alone would let the two drift apart.
   */
  #hold(file: File | undefined): void {
    this.file = file;
    this.options.keepFile(file);
  }

  addFile = async (chosen: File): Promise<void> => {
    // Results of the file before must be gone before the first await, and one action keeps
    // observers from seeing only some of them cleared.
    runInAction(() => {
      this.csvErrors = [];
      this.dataErrors = [];
      this.warnings = new Map();
      this.report = undefined;
    });
    this.open("processing");
    const rows = await readImportFile(chosen);
    const opened = rows && openRoster(rows);
    // Without a result there is nothing to show, so the choice of a file comes back. Without a
    // table the reasons are shown, and a table without rows is refused before anything is sent.
    if (!opened) this.restart();
    else if (!opened.table) this.#showFaults(opened.errors);
    else if (!opened.table.rows.length) await this.#refuseEmpty();
    else await this.#check(opened.table);
  };

  async #refuseEmpty(): Promise<void> {
    this.restart();
    await tell({ title: "Error", message: "No data read in from file" });
  }

  async #check(table: ImportTable): Promise<void> {
    const faults = [...rosterFaults(table)].flat();
    if (faults.length) {
      this.#showFaults(faults);
      return;
    }
    // Written from the parsed table, so the dry run, the import and a later visit all work on the
    // same text and not on the chosen file itself. It is held before the request, so leaving
    // during the dry run keeps it.
    const text = matrixToString([table.columns, ...table.rows]);
    const file = new File([text], "roster.csv", { type: "text/csv" });
    this.#hold(file);
    const reply = await this.#upload<{ result: RosterDryRunReport }>(file, { dry_run: "1" });
    if (!reply) return;
    const { errors, new_classes } = reply.result;
    // All of its rows may be blank.
    if (!new_classes && !Object.keys(errors).length) await this.#refuseEmpty();
    else this.#show(reply.result);
  }

  #showFaults(faults: string[]): void {
    this.#hold(undefined);
    this.csvErrors = faults;
    this.open("issues");
  }

  #show(report: RosterDryRunReport): void {
    const classes: PreviewClass[] = [];
    const errors = dataErrors(report);
    const warnings = dataWarnings(report, this.options.orgId);
    // With errors from the service the list of classes stays empty. Otherwise each class is
    // searched for repeated students, and one that has them gets those errors in place of its
    // warning.
    if (!errors.length) {
      for (const [class_id, row] of Object.entries(report.class_data)) {
        classes.push({ ...row, class_id });
        const repeated = repeatedStudents(row);
        errors.push(...repeated);
        const warning = repeated.length ? undefined : classWarning(row);
        if (warning) warnings.set(class_id, warning);
      }
    }
    // Repeated students count here too: a single one, in one class of twenty, is enough to make
    // the file unfit for import.
    if (errors.length) this.#hold(undefined);
    // Compares by character code, so "Zoo" comes before "apple". Equal names give 0 and keep the
    // order of the report.
    const order = ({ class_name: one }: PreviewClass, { class_name: other }: PreviewClass) =>
      one < other ? -1 : Number(one > other);
    // Object.assign goes through the accessors' setters, so observers are told, and the action
    // lets them see report, classes and position change as one.
    runInAction(() => {
      Object.assign(this, { report, warnings, dataErrors: errors, classes: classes.sort(order), shown: 0 });
      this.choices = NO_CHOICES;
    });
    this.open("issues");
  }

  turn(steps: 1 | -1): void {
    const { length } = this.classes;
    // Goes round at both ends: with 3 classes, a step back from 0 gives (0 - 1 + 3) % 3 = 2, and a
    // step on from 2 gives 0. Adding the length keeps the result from being negative. There must
    // be at least one class.
    this.shown = (this.shown + steps + length) % length;
  }

  showClasses(): void {
    this.shown = 0;
    this.open("preview");
  }

  /** What was confirmed belonged to what was seen before. */
  askToConfirm(): void {
    this.confirmed = NOT_CONFIRMED;
    this.open("final_confirmation");
  }

  confirm(what: Confirmation, isOn: boolean): void {
    // Only the reference is observed, so a new object is needed for mayCreate to be worked out
    // again.
    this.confirmed = { ...this.confirmed, [what]: isOn };
  }

  get mayCreate(): boolean {
    const { validation, create, parental_consent } = this.confirmed;
    // The tick for e-mail is a wish and not a condition, so it is left out here; consent counts
    // only where the organization needs it.
    return validation && create && (parental_consent || !this.needsParentalConsent);
  }

  customize(): void {
    // Starting from the saved choices also throws away a draft that was left without saving.
    this.draft = this.choices;
    this.open("default_class_settings");
  }

  choose(choice: Partial<ClassChoices>): void {
    this.draft = { ...this.draft, ...choice };
  }

  saveChoices(): void {
    this.choices = this.draft;
    this.returnTo("final_confirmation");
  }

  override get holdsWork(): boolean {
    return this.file !== undefined;
  }

  get #hasNewChoices(): boolean {
    // Compared field by field, as choose makes a new object each time: picking "google" and then
    // "dont_change" again counts as no change.
    const { draft, choices } = this;
    return (
      draft.student_sign_in_mode !== choices.student_sign_in_mode ||
      draft.student_editing_enabled !== choices.student_editing_enabled
    );
  }

  leaveChoices = async (): Promise<void> => {
    const message =
      "Your school wide settings have changed. Are you sure you want to go back without saving?";
    if (this.#hasNewChoices && !(await ask({ message }))) return;
    // The page may have changed while the question was open, so it is looked at again before going
    // back.
    if (this.page === "default_class_settings") this.returnTo("final_confirmation");
  };

  create = (): Promise<void> | undefined => (this.mayCreate ? this.once(this.#create) : undefined);

  #create = async (): Promise<void> => {
    const { file } = this;
    if (!file) return;
    // Asked while the file is still held, so when no answer comes, nothing has been sent or given
    // up.
    const archives = await this.#archivesOthers();
    if (archives === undefined) return;
    // From here on it is imported, or chosen anew: a later visit must not offer the same classes again.
    this.#hold(undefined);
    this.open("processing");
    // The two defaults become undefined rather than a value of their own. "Disabled" becomes 0 and
    // "Enabled" 1, so 0 is a real choice and must not be taken for a missing one.
    const { student_sign_in_mode: mode, student_editing_enabled: editing } = this.choices;
    const reply = await this.#upload<ImportStarted>(file, {
      student_sign_in_mode: mode === "dont_change" ? undefined : mode,
      student_editing_enabled: editing === "Use Default" ? undefined : Number(editing === "Enabled"),
      email_teachers: this.confirmed.email ? "1" : undefined,
      archive_students: archives ? "1" : undefined,
      report_key: this.report!.report_key,
    });
    if (!reply) return;
    orgDataManager.updateOrgInfo(this.options.orgId, reply.org);
    this.dialog.dismiss();
    await tell({
      title: "Success",
      message: "Your import has started, you will receive an email once it is complete.",
    });
  };

  /** Either answer starts the import. Nothing when the page took the question away. */
  async #archivesOthers(): Promise<boolean | undefined> {
    // Needs the report of the dry run. With a count of 0 there is nothing to ask, and false lets
    // the import go on.
    const count = this.report!.warnings.num_students_to_archive;
    if (!count) return false;
    const students = count === 1 ? "1 active student" : `${count} active students`;
    const answer = await choose(
      {
        message: `You have ${students} not included in this import and in 0 active classes. Would you like to set them to inactive?`,
        onEscape: "cancel",
      },
      {
        cancel: { text: { i18nKey: "common:cancelButtonTitle" }, tone: "CANCEL" },
        ok: { text: { i18nKey: "common:okButtonTitle" }, tone: "NEUTRAL" },
      },
    );
    // Passes undefined through instead of turning it into false, since #create stops on the one
    // and goes on with the other.
    return answer && answer === "ok";
  }

  /** Back at the beginning when it fails, which has been told then. */
  async #upload<Reply>(file: File, params: object): Promise<Reply | undefined> {
    const body = new FormData();
    body.set("file", file);
    // Is false where no consent is needed; the query below turns that into undefined, so the word
    // "false" is not sent as an id.
    const consent = this.needsParentalConsent && accountStore.currentUser?.person_id;
    const query = {
      org_id: this.options.orgId,
      ...params,
      data_protection_org_admin_id: consent || undefined,
    };
    try {
      return await post<Reply>("/api/org/upload_org", null, { query, body });
    } catch (error) {
      // Goes back first, so the dialog already stands at the beginning, with no file held, while
      // the error is being told.
      this.restart();
      await tellError(error);
      // While another import runs, a new file would not help, so the dialog closes after the
      // message.
      if (error instanceof BackendError && error.code === IMPORT_RUNS) this.dialog.dismiss();
      return undefined;
    }
  }

  override leave(): void {
    // Leaving does not let go of the file: what was last given to keepFile stays for the next
    // visit.
    void this.#askToLeave();
  }

  async #askToLeave(): Promise<void> {
    const question = { title: "Exit Import?", message: "Are you sure you want to exit your import?" };
    if (await ask({ ...question, ok: "Exit", tone: "NEUTRAL" })) this.dialog.dismiss();
  }
}
