/*
 * Takes a school's CSV file and prepares a preview of its changes in a background task. uploadFile
 * stores the bytes, records them in bulk_upload and starts the task, whose parameter carries the
 * id of the file. makePreview finds the record by that id, compares the file with the school row
 * by row and keeps the resulting JSON as the task's artifact. What the preview has shown and how
 * many rows it refused go back into bulk_upload.
 */
import { readFile } from "node:fs/promises";
import type {
  BulkUpdateModelType,
  BulkUpdateParam,
  BulkUpdateUpload,
} from "../../../src/core/records/bulk_update";
import { decodeCsv, UnreadableFile } from "../../../src/core/shared/csv/read_csv";
import { inSlices } from "../../core/slices";
import { keepArtifact, startTask, taskKind, WAITS_FOR } from "../../core/tasks";
import type { Tables } from "../../database/tables";
import { DAY } from "../../days";
import { holdFile, pathOf } from "../../files/stored_files";
import type { ApiRequest } from "../../http/api";
import { refused } from "../../http/errors";
import { fileIn, readForm } from "../../http/form_file";
import { keepBytes } from "../../files/unused_files";
import type { PersonSession } from "../../rights";
import { administeredSchool } from "../../people/administered_school";
import { personRow } from "../../people/rows";
import type { Service } from "../../service";
import { compareFile } from "./compare";
import { modelType } from "./download";
import { MODELS } from "./models";
import { PreviewText, unreadable } from "./preview_text";

const MOST_BYTES = 30_000_000;

export type UploadRow = Tables["bulk_upload"] & { model_type: BulkUpdateModelType };

/** Takes the file, and begins to compare it with the school. */
export async function uploadFile(request: ApiRequest<PersonSession>): Promise<BulkUpdateUpload> {
  const { service, db, parameters, session, context } = request;
  const { personId } = session;
  const orgId = administeredSchool(request);
  const type = modelType(parameters.text("model_type"));
  const bytes = await fileIn(await readForm(context, MOST_BYTES), "file");
  if (!bytes) throw refused("This file is empty.", "Please choose another one.");
  const csvId = await keepBytes(request, "csv", bytes);
  holdFile(db, csvId);
  // The file is due for removal a day after the waiting time has passed, so it is still there
  // while the preview can be confirmed.
  db.put("unused_file", { name: csvId, remove_date: service.now() + WAITS_FOR + DAY });
  db.put("bulk_upload", {
    csv_s3_id: csvId,
    org_id: orgId,
    person_id: personId,
    model_type: type,
    create_date: service.now(),
  });
  // Who tries again has seen what went wrong before, and wants no more of a preview that they have closed.
  db.run(
    `UPDATE task SET task_mode = 'RESULTS_VIEWED'
     WHERE org_id = @orgId AND person_id = @personId
       AND (status = 'ERROR' OR task_mode IS NULL AND json_extract(param, '$.csv_type') = @csvType)`,
    { orgId, personId, csvType: MODELS[type].csvType },
  );
  const param: BulkUpdateParam = {
    raw_csv_s3_key: csvId,
    csv_type: MODELS[type].csvType,
    auth_user_id: personId,
    auth_user_email: personRow(db, personId)!.email ?? "",
  };
  // Has to come after the update above, which could otherwise mark the new task as viewed, too.
  // That update closes failed tasks of any kind, but others only if they have the same csv_type
  // and no mode yet.
  const { task_info_id, polling_interval = 0 } = startTask(service, {
    personId,
    orgId,
    param: { ...param },
    work: makePreview,
  });
  return { result: { task_info_id, polling_interval, csv_s3_id: csvId } };
}

/**
 * Undefined for an unknown id. The task and its mail rely on the record that uploadFile writes
 * before it starts the task.
 */
export function uploadRow({ db }: Pick<Service, "db">, csvId: string): UploadRow | undefined {
  return db.get<UploadRow>("SELECT * FROM bulk_upload WHERE csv_s3_id = @csvId", { csvId });
}

export async function textOf(service: Service, { csv_s3_id }: UploadRow): Promise<string> {
  return decodeCsv(await readFile(pathOf(service, csv_s3_id)));
}

export function dashboardLink({ pageOrigin }: Service, { org_id, model_type }: UploadRow): string {
  return `${pageOrigin}/#/org/${org_id}/${MODELS[model_type].view}`;
}

export const makePreview = taskKind({
  name: "bulk_update_preview",

  async work(service, task) {
    const upload = uploadRow(service, paramOf(task.param).raw_csv_s3_key)!;
    const { csv_s3_id, org_id: orgId, person_id: adminId, model_type } = upload;
    const preview = new PreviewText();
    let artifact: Iterable<string>;
    // Reading the text belongs inside, so that a file which can't be decoded is caught below like
    // one that can't be compared.
    try {
      const file = { id: csv_s3_id, text: await textOf(service, upload) };
      const rows = compareFile({ service, orgId, adminId }, model_type, file);
      // Must be finished before the lines below, which read the counts and marks that add
      // collects.
      await inSlices(rows, (row) => preview.add(row));
      // A generator: no text is put together until keepArtifact asks for it, so `preview` must not
      // change in between.
      artifact = preview.pieces();
      const { seenChanges: seen_changes, refusedRows: refused_rows } = preview;
      service.db.change("bulk_upload", { csv_s3_id, seen_changes, refused_rows });
    } catch (error) {
      // An unreadable file is a result for the administrator to see: its artifact holds one error,
      // and the task ends normally. Any other error is thrown on.
      if (!(error instanceof UnreadableFile)) throw error;
      // In an array, because a bare string is iterable as well and would be handed over character
      // by character.
      artifact = [unreadable(error.message)];
    }
    await keepArtifact(service, task.task_info_id, artifact);
    return {};
  },

  // Any status but "SUCCEED" gets the second text, which asks for a new upload.
  mail(service, { status, param }) {
    const upload = uploadRow(service, paramOf(param).raw_csv_s3_key)!;
    const { noun } = MODELS[upload.model_type];
    const link = dashboardLink(service, upload);
    return status === "SUCCEED"
      ? {
          subject: `Your ${noun} bulk update preview is ready`,
          text: "Please look at the changes and confirm them. Until then nothing changes at your school.\nThe preview waits for three days.",
          link,
        }
      : {
          subject: `Your ${noun} bulk update could not be prepared`,
          text: "Nothing has changed at your school. Please upload your file again.",
          link,
        };
  },
});

/**
 * The cast checks nothing, so the fields read here must stay in step with the object that
 * uploadFile builds.
 */
function paramOf(param: string): BulkUpdateParam {
  return JSON.parse(param) as BulkUpdateParam;
}
