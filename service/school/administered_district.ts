import type { ApiRequest } from "../http/api";
import { allow, type PersonSession } from "../rights";
import { administersDistrict } from "./rights";

/** The district of a request, for those who administer it. */
export function administeredDistrict({
  db,
  parameters,
  session,
}: Pick<ApiRequest<PersonSession>, "db" | "parameters" | "session">): string {
  const districtId = parameters.text("district_id");
  allow(administersDistrict(db, session.personId, districtId));
  return districtId;
}
