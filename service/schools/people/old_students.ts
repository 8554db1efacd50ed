import type { ApiRequest } from "../../http/api";
import type { PersonSession } from "../../rights";
import { administeredSchool } from "../../people/administered_school";

/** Active students in no class, for a query of `org_student`. Those of a roster come and go with its sync. */
export const ARE_OLD = `org_id = @orgId AND archive_date IS NULL
  AND person_id NOT IN (
    SELECT person_id FROM class JOIN class_student USING (class_id)
    WHERE org_id = @orgId AND archive_date IS NULL)
  AND person_id NOT IN (SELECT owner_id FROM outside_id WHERE provider IN ('clever', 'classlink'))`;

/** Archives the students who are in no class of the school any more. */
export function archiveOldStudents(request: ApiRequest<PersonSession>): { num_students: number } {
  const { service, db, parameters } = request;
  const orgId = administeredSchool(request);
  // Only whoever says that it is no question means the deed.
  const isQuestion = parameters.optionalFlag("count_only") !== false;
  return {
    num_students: isQuestion
      ? db.count(`SELECT count(*) FROM org_student WHERE ${ARE_OLD}`, { orgId })
      : db.run(`UPDATE org_student SET archive_date = @now WHERE ${ARE_OLD}`, { orgId, now: service.now() }),
  };
}
