import type { ArchivedModel } from "../../../src/core/records/school_tables";
import type { ApiRequest } from "../../http/api";
import { ServiceError } from "../../http/errors";
import { allow, type PersonSession } from "../../rights";
import { administeredSchool } from "./table_page";

const ARCHIVED: Record<ArchivedModel, string> = {
  classes: "SELECT count(*) FROM class WHERE org_id = @orgId AND archive_date IS NOT NULL",
  students: "SELECT count(*) FROM org_student WHERE org_id = @orgId AND archive_date IS NOT NULL",
  skills: "SELECT count(*) FROM skill WHERE org_id = @orgId AND is_archived",
};

export function archivedCount(request: ApiRequest<PersonSession>): { archived_count: number } {
  const model = request.parameters.text("model_name");
  if (!Object.hasOwn(ARCHIVED, model)) throw new ServiceError(400, "There are no such records.");
  const orgId = administeredSchool(request);
  return { archived_count: request.db.count(ARCHIVED[model as ArchivedModel], { orgId }) };
}

/** Who is archived attends no class of the school; the work stays. */
export function archiveStudent(request: ApiRequest<PersonSession>): void {
  const { service, db } = request;
  const values = schoolStudent(request);
  db.transaction(() => {
    db.run(
      `UPDATE class_member SET leave_date = @now
       WHERE person_id = @studentId AND role = 'student' AND leave_date IS NULL
         AND class_id IN (SELECT class_id FROM class WHERE org_id = @orgId)`,
      { ...values, now: service.now() },
    );
    db.run("UPDATE org_student SET archive_date = @now WHERE org_id = @orgId AND person_id = @studentId", {
      ...{ ...values, now: service.now() },
    });
  });
}

export function activateStudent(request: ApiRequest<PersonSession>): void {
  request.db.run(
    "UPDATE org_student SET archive_date = NULL WHERE org_id = @orgId AND person_id = @studentId",
    schoolStudent(request),
  );
}

function schoolStudent(request: ApiRequest<PersonSession>) {
  const values = { orgId: administeredSchool(request), studentId: request.parameters.text("student_id") };
  allow(request.db.has("SELECT 1 FROM org_student WHERE org_id = @orgId AND person_id = @studentId", values));
  return values;
}
