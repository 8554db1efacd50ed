/*
 * Starts the download of a journal, either as a background task or while the caller waits. Both
 * ways share schoolJournal, which does the checks at once and returns a function that makes the
 * archive only when called.
 */
import type { DownloadResult, TaskInfo } from "../../../src/core/records/tasks";
import { startTask } from "../../core/tasks";
import type { ApiRequest } from "../../http/api";
import { archiveOf } from "../../journal/exports";
import { gone } from "../../http/errors";
import { classScope, schoolScope } from "../../journal/scopes";
import { allow, type PersonSession } from "../../rights";
import { administeredSchool } from "../../people/administered_school";
import { classRow, personRow } from "../../people/rows";

/** The journal of a whole class, or of one student in all classes of the school. */
function schoolJournal(request: ApiRequest<PersonSession>): () => Promise<DownloadResult> {
  const { db, parameters } = request;
  const orgId = administeredSchool(request);
  // A class_id takes precedence; student_id is read only without one.
  const classId = parameters.optionalText("class_id");
  if (!classId) {
    const scope = schoolScope(request);
    const student = personRow(db, parameters.text("student_id"));
    if (!student) throw gone("This student no longer exists.");
    return () => archiveOf(request, scope, student.display_name);
  }
  const info = classRow(db, classId);
  // For an unknown class info?.org_id is undefined and equals no school, so it is turned down like
  // a class of another school.
  allow(info?.org_id === orgId);
  const scope = classScope(request);
  return () => archiveOf(request, scope, info.class_name);
}

export function downloadJournal(request: ApiRequest<PersonSession>): TaskInfo {
  // Called before startTask, so that a refusal answers this request instead of failing inside the
  // task.
  const work = schoolJournal(request);
  return startTask(request.service, {
    personId: request.session.personId,
    orgId: request.parameters.text("org_id"),
    work,
  });
}

/** For screens that wait for it. Without an address there is nothing to download. */
export async function downloadJournalNow(
  request: ApiRequest<PersonSession>,
): Promise<{ redirect_url?: string }> {
  const { download_url } = await schoolJournal(request)();
  return { redirect_url: download_url ?? undefined };
}
