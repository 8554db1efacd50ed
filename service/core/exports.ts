import type { TaskInfo } from "../../src/core/records/tasks";
import type { ApiRequest } from "../http/api";
import { journalArchive } from "../journal/exports";
import type { PersonSession } from "../rights";
import { startTask } from "./tasks";

/** Milliseconds, as the download dialog reads it. */
const POLLING_INTERVAL = 1000;

/** One student's journal of one class as a zip, for their teachers, their family and themselves. */
export function exportJournal(request: ApiRequest<PersonSession>): TaskInfo {
  const { service, parameters, session } = request;
  return startTask(service, {
    personId: session.personId,
    param: { class_id: parameters.text("class_id"), student_id: parameters.text("student_id") },
    pollingInterval: POLLING_INTERVAL,
    work: journalArchive(request),
  });
}
