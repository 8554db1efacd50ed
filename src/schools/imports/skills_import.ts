/*
 * Brings a school's skills from a chosen file to a started import, with two requests. addFile
 * checks the file in the browser and uploads it as newly written CSV; the service answers with
 * errors, counts and an id for what it stored. perform then sends only that id, so it depends on
 * an upload that went through without errors. The errors and the upload are replaced together, and
 * at most one of them is filled.
 */
import { observableRef, runInAction } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import { GRADE_LEVELS } from "../../console/constants/grades";
import { orgDataManager } from "../../console/data/org_data_manager";
import { PagedModel } from "../../console/paged_dialog/paged_model";
import { post } from "../../core/api/request";
import { matrixToString, type ImportTable } from "../../core/shared/csv/import_table";
import { openSkills, skillFaults } from "../../core/shared/csv/skills";
import type { ImportStarted, SkillsUpload } from "../../core/records/school_imports";
import { tell } from "../../design/dialogs/ask";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { readImportFile } from "./read_file";

export type SkillsPage = "import" | "processing" | "issues";

/** Sets up the skills of a school from a file. */
export class SkillsImport extends PagedModel<SkillsPage, void> {
  @observableRef accessor errors: readonly string[] = [];
  /** Nothing while the service has no file, or none without errors. */
  @observableRef accessor upload: SkillsUpload | undefined = undefined;

  constructor(
    dialog: OpenDialog,
    private readonly orgId: string,
  ) {
    super(dialog, "import");
  }

  addFile = async (chosen: File): Promise<void> => {
    // Clears both results before the first await, so nothing of an earlier file can be shown or
    // performed with the new one.
    runInAction(() => Object.assign(this, { errors: [], upload: undefined }));
    this.open("processing");
    const rows = await readImportFile(chosen);
    const opened = rows && openSkills(rows);
    if (!opened) this.open("import");
    else if (!opened.table) this.#show(opened.errors);
    else if (!opened.table.rows.length) await this.#refuseEmpty();
    else await this.#check(opened.table);
  };

  async #refuseEmpty(): Promise<void> {
    this.open("import");
    await tell({ title: "Error", message: "No data read in from file" });
  }

  async #check(table: ImportTable): Promise<void> {
    // Faults found here stop the file before it is sent; GRADE_LEVELS is handed in as the grades
    // to check against.
    const faults = [...skillFaults(table, GRADE_LEVELS)].flat();
    if (faults.length) {
      this.#show(faults);
      return;
    }
    const body = new FormData();
    body.set(
      "file",
      new File([matrixToString([table.columns, ...table.rows])], "data.csv", { type: "text/csv" }),
    );
    const query = { org_id: this.orgId, use_legacy_flow: "true" };
    const reply = await orTell(
      post<{ result: SkillsUpload }>("/api/org/upload_skills_csv", null, { query, body }),
    );
    // Without a reply there is neither a list of errors nor an id to go on with, so a file has to
    // be chosen again.
    if (!reply) {
      this.open("import");
      return;
    }
    const { errors, counts } = reply.result;
    // All of its rows may be blank.
    if (!errors.length && !counts.num_new_skills && !counts.num_updated_skills) await this.#refuseEmpty();
    else this.#show(errors, reply.result);
  }

  #show(errors: string[], upload?: SkillsUpload): void {
    // Drops the upload as soon as there is one error, even if the service sent an id with it; this
    // is what keeps perform from importing a faulty file.
    runInAction(() => Object.assign(this, { errors, upload: errors.length ? undefined : upload }));
    this.open("issues");
  }

  perform = (): Promise<void> =>
    this.once(async () => {
      // Relies on #show having stored an upload, which is why the button for this appears only
      // when there are no errors.
      const { csv_s3_id } = this.upload!;
      const reply = await orTell(
        post<ImportStarted>("/api/org/import_skills", {
          org_id: this.orgId,
          csv_s3_id,
          use_legacy_flow: "true",
        }),
      );
      // The page and the upload stay as they are after a failure, so the import can be started
      // again without choosing the file anew.
      if (!reply) return;
      orgDataManager.updateOrgInfo(this.orgId, reply.org);
      this.dialog.dismiss();
      await tell({
        title: "Success",
        message: "Your skills import has started, you will receive an email once it is complete.",
      });
    });
}
