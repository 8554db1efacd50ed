import type { ApiRequest } from "../http/api";
import { gone } from "../http/errors";
import { allow, type PersonSession } from "../rights";
import { orgRow } from "./rows";
import { administersSchool, isStaff } from "./rights";

/** The school of a request, for those who administer it. */
export function administeredSchool({
  db,
  parameters,
  session,
}: Pick<ApiRequest<PersonSession>, "db" | "parameters" | "session">): string {
  const orgId = parameters.text("org_id");
  // Kivora's staff may administer any, and are told of one that has gone.
  if (isStaff(db, session.personId) && !orgRow(db, orgId)) throw gone("This school no longer exists.");
  allow(administersSchool(db, session.personId, orgId));
  return orgId;
}
