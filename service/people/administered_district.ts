import type { ApiRequest } from "../http/api";
import { gone } from "../http/errors";
import { allow, type PersonSession } from "../rights";
import { districtRow } from "./rows";
import { administersDistrict } from "./rights";

/** The district of a request, for those who administer it. */
export function administeredDistrict({
  db,
  parameters,
  session,
}: Pick<ApiRequest<PersonSession>, "db" | "parameters" | "session">): string {
  const districtId = parameters.text("district_id");
  allow(administersDistrict(db, session.personId, districtId));
  // Kivora's staff may administer any.
  if (!districtRow(db, districtId)) throw gone("This district no longer exists.");
  return districtId;
}
