/*
 * Turns a previewed upload into changes in the database, in two stages. The request checks that
 * the upload belongs to the caller and has a recent preview, then marks it as imported and starts
 * a background task. The task compares the file with the school afresh and writes its rows in
 * slices. Counts and takeovers are stored with each slice, so a restarted task goes on from them,
 * while problems are gathered anew in each run. The mail is put together from the stored result.
 */
import { SqliteError } from "better-sqlite3";
import type { OrgInfo } from "../../../src/core/records/school";
import { orgInfo } from "../present_school";
import { inSlices } from "../../core/slices";
import { noteResult, startTask, taskKind, WAITS_FOR } from "../../core/tasks";
import type { ApiRequest } from "../../http/api";
import { gone, overtaken, ServiceError } from "../../http/errors";
import type { PersonSession } from "../../rights";
import { administeredSchool } from "../../people/administered_school";
import type { Service } from "../../service";
import { refuseSecondImport, runImport, setImportStatus } from "../import_status";
import { compareFile, type SeenChanges } from "./compare";
import { modelType } from "./download";
import type { FileRow } from "./file_row";
import { MODELS } from "./models";
import { dashboardLink, textOf, uploadRow, type UploadRow } from "./uploads";

/**
 * The mail quotes at most this many problems but still gives the full number: of 25 it says 25 and
 * lists the first 20.
 */
const MOST_PROBLEMS = 20;

/**
 * Kept with the task as JSON, from which the work and the mail both read it back.
 */
interface ImportParam {
  csv_s3_id: string;
  mails_teachers: boolean;
}

/**
 * While the import runs, only counts and taken_over are stored. The problems join them when the
 * work returns.
 */
interface ImportResult {
  counts: Record<"created" | "updated" | "deleted", number>;
  /** By an administrator, as their only teacher has left. */
  taken_over: string[];
  /** Rows that were fine in the preview, and no longer, and what was left out of others. */
  problems: string[];
}

/** Makes the changes that the administrator has seen. The same file again changes nothing, and gets the same answer. */
export function importFile(request: ApiRequest<PersonSession>): { org: OrgInfo } {
  const { service, parameters, session } = request;
  const orgId = administeredSchool(request);
  const upload = uploadRow(service, parameters.text("csv_s3_id"));
  // School, uploader and model type must all match. Another administrator of the same school gets
  // the same answer as for an upload that doesn't exist.
  const isTheirs =
    upload?.org_id === orgId &&
    upload.person_id === session.personId &&
    upload.model_type === modelType(parameters.text("model_type"));
  if (!isTheirs) throw gone("This file isn't there any more.", "Please upload it again.");
  // An upload with an import date goes straight to the answer, so a repeated request starts no
  // second task.
  if (upload.import_date === null) {
    if (upload.seen_changes === null) {
      throw overtaken("There is no preview of this file.", "Please upload it again.");
    }
    // The age counts from the upload's create_date, not from the end of the preview.
    if (upload.create_date < service.now() - WAITS_FOR) {
      throw new ServiceError(
        410,
        "This preview is too old.",
        "Your school may have changed. Please upload the file again.",
      );
    }
    begin(service, upload, parameters.flag("send_teacher_activation_emails"));
  }
  return { org: orgInfo(request) };
}

function begin(service: Service, upload: UploadRow, mailsTeachers: boolean): void {
  const { db, now } = service;
  const { csv_s3_id, org_id, person_id, model_type } = upload;
  const { status } = MODELS[model_type];
  // Status, import date and task belong together. If a step throws, the import date isn't kept
  // either, and the file can still be imported.
  db.transaction(() => {
    if (status) {
      refuseSecondImport(db, org_id, status.field);
      setImportStatus(service, org_id, status.field, status.code);
    }
    db.change("bulk_upload", { csv_s3_id, import_date: now() });
    // Finds tasks that carry this upload's ID as raw_csv_s3_key. The task started below has it as
    // csv_s3_id, so this condition doesn't fit it.
    db.run(
      `UPDATE task SET task_mode = 'RESULTS_VIEWED'
       WHERE org_id = @org_id AND json_extract(param, '$.raw_csv_s3_key') = @csv_s3_id`,
      { org_id, csv_s3_id },
    );
    const param: ImportParam = { csv_s3_id, mails_teachers: mailsTeachers };
    startTask(service, {
      personId: person_id,
      param: { ...param },
      isMailed: true,
      work: makeChanges,
    });
  });
}

/**
 * Writes a few rows at a time, each whole or not at all. After a restart it goes through the file once more: what is
 * done already is no change any more, and stays counted, so it ends as if nothing had happened.
 */
const makeChanges = taskKind({
  name: "bulk_update_import",

  async work(service, task): Promise<ImportResult> {
    const { db } = service;
    const { csv_s3_id, mails_teachers: mailsTeachers } = JSON.parse(task.param) as ImportParam;
    const upload = uploadRow(service, csv_s3_id)!;
    const { org_id: orgId, person_id: adminId, model_type } = upload;
    const { status } = MODELS[model_type];
    const done = JSON.parse(task.result ?? "{}") as Partial<ImportResult>;
    // A first run starts from zero. If the last stored slice had brought "created" to 40, a
    // restarted run goes on from 40. These same objects are changed by write and stored after each
    // slice.
    const { counts = { created: 0, updated: 0, deleted: 0 }, taken_over = [] } = done;
    const result: ImportResult = { counts, taken_over, problems: [] };
    const seen = JSON.parse(upload.seen_changes!) as SeenChanges;
    // A row with errors isn't written: problemOf, which does the writing, is asked only when there
    // are none. A failed row reports one problem, a written one whatever it has left out.
    const write = (row: FileRow) => {
      const problem = row.errors[0]?.message ?? problemOf(service, row);
      const missing = problem ? [problem] : row.leftOut;
      result.problems.push(...missing.map((message) => `Row ${row.row}: ${message}`));
      if (problem) row.giveUp();
      else if (row.outcome) counts[row.outcome] += 1;
      // Read last, when apply or giveUp has run, so that it includes what they add.
      taken_over.push(...row.takenOver);
    };
    const importRows = async () => {
      const school = { service, orgId, adminId, mailsTeachers };
      const file = { id: csv_s3_id, text: await textOf(service, upload), seen };
      const rows = compareFile(school, model_type, file);
      await inSlices(rows, write, (slice) =>
        db.transaction(() => {
          // Rows and counts are committed together. Otherwise a stop between the two would leave
          // rows written but not counted, and the next run would find no change in them to count.
          slice();
          noteResult(service, task.task_info_id, { counts, taken_over });
        }),
      );
      return result;
    };
    // A model without a status, such as lessons, has no field in the school to look after and runs
    // directly.
    return status ? runImport(service, { orgId, field: status.field }, importRows) : importRows();
  },

  mail(service, { status, param, result }) {
    const upload = uploadRow(service, (JSON.parse(param) as ImportParam).csv_s3_id)!;
    const { noun } = MODELS[upload.model_type];
    const link = dashboardLink(service, upload);
    // The result is parsed only after success: a failed task may have none, or one that lacks the
    // problems.
    if (status !== "SUCCEED") {
      return {
        subject: `Your ${noun} import has failed`,
        text: "Please upload the same file again: its preview shows what is still to be done.",
        link,
      };
    }
    const { counts, taken_over, problems } = JSON.parse(result!) as ImportResult;
    const shown = problems.slice(0, MOST_PROBLEMS);
    // These were counted on the upload, the problems in this run. Either is enough for the subject
    // to speak of rows left out.
    const { refused_rows } = upload;
    return {
      subject: `Your ${noun} import ${problems.length || refused_rows ? "has left out some rows" : "is complete"}`,
      text: [
        `Updated: ${counts.updated}. Created: ${counts.created}. Archived: ${counts.deleted}.`,
        ...(taken_over.length
          ? [
              `These classes had no other teacher, so an administrator has taken them over: ${taken_over.join(", ")}.`,
            ]
          : []),
        ...(refused_rows ? [`Rows with errors in the preview, not imported: ${refused_rows}.`] : []),
        ...(problems.length ? [`Not imported, ${problems.length} of the changes:`, ...shown] : []),
      ].join("\n"),
      link,
    };
  },
});

/** Writes the row, or tells why not: somebody may have taken an address since the file was compared. */
export function problemOf({ db }: Pick<Service, "db">, row: FileRow): string | undefined {
  // No noted update means nothing to write, so a model has to note something for each row that it
  // wants applied.
  if (!row.outcome) return undefined;
  try {
    // The import calls this within the transaction of a slice. As the error is caught here, it
    // doesn't end the slice, and the other rows go on.
    db.transaction(row.apply);
    return undefined;
  } catch (error) {
    if (error instanceof ServiceError) return error.errorDict.error_title;
    // On a full disk no other row can be written either.
    if (error instanceof SqliteError && !error.code.startsWith("SQLITE_CONSTRAINT")) throw error;
    // A broken constraint or an unexpected error costs only this row. The details go to the log,
    // and the administrator reads a general sentence.
    console.error(`Row ${row.row} could not be imported:`, error);
    return "Something went wrong.";
  }
}
