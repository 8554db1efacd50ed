import type { ApiRequest } from "../http/api";
import { allow, type PersonSession } from "../rights";
import { administersSchool } from "./rights";

/** The school of a request, for those who administer it. */
export function administeredSchool({
  db,
  parameters,
  session,
}: Pick<ApiRequest<PersonSession>, "db" | "parameters" | "session">): string {
  const orgId = parameters.text("org_id");
  allow(administersSchool(db, session.personId, orgId));
  return orgId;
}
