import { mailActivationLink } from "../../accounts/passwords";
import type { Database } from "../../database/database";
import type { ApiRequest } from "../../http/api";
import { gone } from "../../http/errors";
import type { PersonSession } from "../../rights";
import { administeredSchool } from "../../people/administered_school";
import { IS_AWAITED } from "../../people/awaited";

export function awaitedTeachers(db: Database, orgId: string): string[] {
  return db.column(
    `SELECT person_id FROM person_role JOIN person USING (person_id)
     WHERE scope_id = @orgId AND role = 'teacher' AND ${IS_AWAITED}`,
    { orgId },
  );
}

export function mailActivationLinks(request: ApiRequest<PersonSession>): void {
  const { service, db } = request;
  const teachers = awaitedTeachers(db, administeredSchool(request));
  if (!teachers.length) {
    const words = "All teachers of your school have activated their accounts.";
    throw gone("There is nobody to write to.", words);
  }
  db.transaction(() => {
    for (const teacherId of teachers) mailActivationLink(service, teacherId);
  });
}
