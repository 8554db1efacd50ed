/*
 * Gives each CSV upload a key, and lets staff fetch its input or output file again by that key.
 * fetchKeptFile checks the type and the key while the request waits. The job then looks up the row
 * anew and makes sure that the file is still on disk before it gives out a link.
 */
import { access } from "node:fs/promises";
import type { DataToolReply } from "../../../../../src/core/records/staff_data";
import type { Database } from "../../../../database/database";
import type { Tables } from "../../../../database/tables";
import { fileUrl, pathOf } from "../../../../files/stored_files";
import { gone, refused } from "../../../../http/errors";
import type { Service } from "../../../../service";
import { noteDeed } from "../../../../core/deeds";
import type { StaffRequest } from "../../../rights";
import { staffJob } from "../../jobs";
import { orRefusal } from "./exports";

/** Who has uploaded it, and when in seconds. */
const KEY = /^csv_bulk_updater-[a-z]+\.[\w-]+-\d+\.csv$/;

type KeptFiles = Tables["staff_csv"];

export function keptFiles(db: Database, csvKey: string): KeptFiles | undefined {
  return db.get<KeptFiles>("SELECT * FROM staff_csv WHERE csv_key = @csvKey", { csvKey });
}

/** Nobody uploads twice in a second, but two may share an account. */
export function newCsvKey({ db, now }: Service, personId: string): string {
  let seconds = Math.floor(now());
  const key = () => `csv_bulk_updater-${personId}-${seconds}.csv`;
  // If the keys for seconds 100 and 101 are taken, this one ends in 102. The key isn't reserved
  // here, so the caller has to store its row without awaiting anything in between, or two uploads
  // could get the same one.
  while (keptFiles(db, key())) seconds += 1;
  return key();
}

const mailing = staffJob<{ csvKey: string; type: "input" | "output" }>({
  name: "csv_kept_file",
  subject: "Your CSV download is ready",
  async work(job) {
    const { service, db, param } = job;
    const { csvKey, type } = param;
    // The output has no name until the import has stored its report.
    const name = keptFiles(db, csvKey)?.[type];
    // access rejects if the file can't be reached, which counts as gone here.
    const isThere =
      name &&
      (await access(pathOf(service, name))
        .then(() => true)
        .catch(() => false));
    if (!isThere) throw gone("This file isn't there any more.", csvKey);
    noteDeed(job, csvKey, `${type} file fetched`);
    return { text: `The ${type} file of ${csvKey}.`, link: `${fileUrl(service, name)}?save_as=${type}` };
  },
});

export function fetchKeptFile(request: StaffRequest): DataToolReply {
  const { db, parameters } = request;
  return orRefusal(() => {
    const csvKey = parameters.text("csv_key").trim();
    const type = parameters.text("troubleshoot_file_type");
    if (type !== "input" && type !== "output") throw refused("There is no such file type.");
    if (!KEY.test(csvKey) || !keptFiles(db, csvKey)) throw gone("There is no upload with this key.");
    mailing(request, { csvKey, type });
  });
}
