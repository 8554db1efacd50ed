/*
 * Turns a query or a list of ids into a CSV file with a link to fetch it. exportData runs find
 * while the request waits, so that a wrong query is refused in the tool itself, and then hands the
 * same texts to the job. The job runs find again and exports what it gets then.
 */
import { Readable } from "node:stream";
import type { DataToolReply } from "../../../../../src/core/records/staff_data";
import { ServiceError } from "../../../../http/errors";
import { offerFile } from "../../../../files/unused_files";
import { recordTable } from "../../../../schools/bulk_update/download";
import { noteDeed } from "../../../../core/deeds";
import type { StaffRequest } from "../../../rights";
import { staffJob } from "../../jobs";
import { KINDS } from "./kinds";
import { findByList, findByQuery, type Found } from "./queries";

const OF_LIST = "bulk_download_objects";

const writing = staffJob<{ query: string; list: string }>({
  name: "csv_export",
  subject: "Your CSV download is ready",
  async work(job) {
    const { service, param } = job;
    const { kind, ids } = find(job, param);
    const { columns, cells } = KINDS[kind]!;
    const table = recordTable(columns, ids, (id) => cells(job, id));
    const link = await offerFile({ service }, "csv", Readable.from(table));
    noteDeed(job, param.query, `exported, ${ids.length} of kind ${kind}`);
    return {
      text: `Records: ${ids.length}. The file can be fetched for a day.`,
      link: `${link}?save_as=${kind}`,
    };
  },
});

const find = ({ db }: Pick<StaffRequest, "db">, { query, list }: { query: string; list: string }): Found =>
  query === OF_LIST ? findByList(db, list) : findByQuery(db, query);

/** The tool shows refusals itself. */
export function orRefusal(work: () => void): DataToolReply {
  try {
    // Nothing is awaited here: a promise that is rejected later would get past the catch, so work
    // has to throw before it returns.
    work();
    return { success: true };
  } catch (error) {
    // Other errors are faults of the program and go on to the caller.
    if (!(error instanceof ServiceError)) throw error;
    const { error_title, error_message } = error.errorDict;
    // A missing message is dropped, so a title alone gets no trailing space.
    return { success: false, error: [error_title, error_message].filter(Boolean).join(" ") };
  }
}

export function exportData(request: StaffRequest): DataToolReply {
  const { parameters } = request;
  return orRefusal(() => {
    const wanted = {
      query: parameters.text("query"),
      list: parameters.optionalText("identifier_list") ?? "",
    };
    find(request, wanted);
    writing(request, wanted);
  });
}
