/*
 * Takes a CSV upload from staff, keeps it, and changes the records it names in a job. importData
 * checks that the file can be decoded and which kind it holds, stores it under a new key, and
 * starts the job with that key alone. The job reads the stored file again, goes through it once
 * without writing, then writes the rows in slices and collects a report of their outcomes.
 */
import { readFile } from "node:fs/promises";
import type { DataToolReply } from "../../../../../src/core/records/staff_data";
import { decodeCsv, UnreadableFile } from "../../../../../src/core/shared/csv/read_csv";
import { inSlices, writeInSlices } from "../../../../core/slices";
import { csvLine } from "../../../../files/csv";
import { pathOf } from "../../../../files/stored_files";
import { refused } from "../../../../http/errors";
import { fileIn, readForm } from "../../../../http/form_file";
import { keepBytes } from "../../../../files/unused_files";
import { columnIn, compareRows, readRows } from "../../../../schools/bulk_update/compare";
import type { FileRow } from "../../../../schools/bulk_update/file_row";
import { problemOf } from "../../../../schools/bulk_update/imports";
import { noteDeed } from "../../../../core/deeds";
import type { StaffRequest } from "../../../rights";
import { staffJob, type Job } from "../../jobs";
import { orRefusal } from "./exports";
import { keptFiles, newCsvKey } from "./kept_files";
import { KINDS } from "./kinds";
import { subjectOf } from "./kinds/kind";

const MOST_BYTES = 30_000_000;
/**
 * This limits the reply alone; the report file has the problem of each row that was refused.
 */
const MOST_PROBLEMS = 20;

export async function importData(request: StaffRequest): Promise<DataToolReply> {
  const { service, db, session, context } = request;
  const bytes = await fileIn(await readForm(context, MOST_BYTES), "file");
  if (!bytes) return { success: false, error: "This file is empty." };
  const refusal = orRefusal(() => kindOf(readable(() => decodeCsv(bytes))));
  if (!refusal.success) return refusal;
  const input = await keepBytes(request, "csv", bytes);
  const csvKey = newCsvKey(service, session.personId);
  // The row has to be there before the job starts, as the job finds the input by its key.
  db.put("staff_csv", { csv_key: csvKey, input });
  changing(request, { csvKey });
  return { success: true };
}

/**
 * Rewords an UnreadableFile as a refusal, since orRefusal would otherwise pass it on as a fault of
 * the program.
 */
function readable<Result>(read: () => Result): Result {
  try {
    return read();
  } catch (error) {
    if (!(error instanceof UnreadableFile)) throw error;
    throw refused("This file can't be read.", error.message);
  }
}

/** Told by the column of ids, which every file has. */
function kindOf(text: string) {
  const idColumns = Object.values(KINDS).map(({ columns }) => columns[0]);
  const column = readable(() => columnIn(text, idColumns));
  // A first row with org_id, for instance, leads to the kind whose first column is org_id.
  const kind = Object.values(KINDS).find(({ columns }) => columns[0] === column);
  if (kind) return kind;
  throw refused(
    "This file can't be read.",
    `Its first row needs one of these columns: ${idColumns.join(", ")}.`,
  );
}

const changing = staffJob<{ csvKey: string }>({
  name: "csv_import",
  subject: "Your CSV import is complete",
  async work(job) {
    const { service, db, param } = job;
    const { csvKey } = param;
    const { input } = keptFiles(db, csvKey)!;
    const text = decodeCsv(await readFile(pathOf(service, input)));
    const counts = { created: 0, updated: 0, deleted: 0 };
    const [created, problems]: [string[], string[]] = [[], []];
    const output = [csvLine(["Row", "ID", "Outcome"])];
    const write = (row: FileRow) => {
      // The row's own first error wins, and problemOf is asked only if there is none. If row 7 has
      // the error "Please enter a name.", the reply says "Row 7: Please enter a name.", the report
      // has the same message as its outcome, and no count goes up.
      const problem = row.errors[0]?.message ?? problemOf(service, row);
      if (problem) problems.push(`Row ${row.row}: ${problem}`);
      else if (row.outcome) {
        counts[row.outcome] += 1;
        noteDeed(
          job,
          row.id,
          `${row.outcome} by file: ${row.updates.map(({ message }) => message).join("; ")}`,
        );
        created.push(...newIds(job, row));
      }
      output.push(csvLine([String(row.row), row.id, problem ?? row.outcome ?? "unchanged"]));
    };
    const rows = compareRows(subjectOf(kindOf(text), job), { id: csvKey, text });
    try {
      // Nothing is written of a file that breaks off further down.
      await inSlices(readRows(text), () => {});
      await writeInSlices(db, rows, write);
    } catch (error) {
      if (!(error instanceof UnreadableFile)) throw error;
      // The key goes into the message because the staff_csv row still leads from it to the upload.
      throw refused("This file can't be read.", `${error.message}\nRaw csv key: ${csvKey}`);
    }
    const report = await keepBytes({ service }, "csv", Buffer.from(output.join("")));
    // The same key now leads to the report as well as to the upload.
    db.put("staff_csv", { csv_key: csvKey, input, output: report });
    // An upload with refused rows isn't listed for removal here.
    if (!problems.length) {
      db.put("unused_file", { name: input, remove_date: 0 });
    }
    return [
      `Updated: ${counts.updated}. Created: ${counts.created}. Archived: ${counts.deleted}.`,
      ...created,
      ...(problems.length ? [`Not imported, ${problems.length} of the rows:`] : []),
      ...problems.slice(0, MOST_PROBLEMS),
      `Raw csv key: ${csvKey}`,
    ].join("\n");
  },
});

/** Of a district or school that the row has made, and of the administrator whom it names. */
function newIds({ db }: Pick<Job<unknown>, "db">, row: FileRow): string[] {
  const email = row.value("Admin Email");
  const admin = db.get<{ id: string }>("SELECT person_id AS id FROM person WHERE email = @email", { email });
  // A changed row is listed only if its address belongs to an account, a created one in either
  // case. A new school Oak with the id X gives "New: Oak, X", followed by its administrator's id
  // if there is one.
  if (row.outcome !== "created" && !admin) return [];
  const record = `${row.outcome === "created" ? "New: " : ""}${row.name}, ${row.id}`;
  return [admin ? `${record}, its administrator ${admin.id}` : record];
}
