import type { DownloadResult, TaskInfo } from "../../src/core/records/tasks";
import type { ApiRequest } from "../http/api";
import { allow, type PersonSession } from "../rights";
import { isFamilyOf, managesClass } from "../school/rights";
import { startTask } from "./tasks";

/** Milliseconds, as the download dialog reads it. */
const POLLING_INTERVAL = 1000;

/** One student's journal of one class as a zip, for their teachers, their family and themselves. */
export function exportJournal({ service, db, parameters, session }: ApiRequest<PersonSession>): TaskInfo {
  const [classId, studentId] = [parameters.text("class_id"), parameters.text("student_id")];
  const { personId } = session;
  allow(managesClass(db, personId, classId) || isFamilyOf(db, personId, studentId) || personId === studentId);
  return startTask(service, {
    personId,
    param: { class_id: classId, student_id: studentId },
    pollingInterval: POLLING_INTERVAL,
    // Journals are still empty: without an address the page says so.
    work: () => Promise.resolve<DownloadResult>({ download_url: null }),
  });
}
