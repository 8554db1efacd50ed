import type { ApiRequest } from "../../http/api";
import { ServiceError } from "../../http/errors";
import { MESSAGING_SETTINGS } from "../../messaging/start_rights";
import type { PersonSession } from "../../rights";
import { administeredDistrict } from "../../school/administered_district";

const SCHOOLS_DECIDE = "SCHOOLS_DECIDE";
const GROUP = "messaging";

function checkGroup({ parameters }: ApiRequest<PersonSession>): void {
  if (parameters.text("setting_group_key") !== GROUP)
    throw new ServiceError(400, "There are no such settings.");
}

/** What a district has fixed for all its schools, and what it leaves to them. */
export function districtSettings(request: ApiRequest<PersonSession>): Record<string, string> {
  checkGroup(request);
  const { settings } = request.db.get<{ settings: string }>(
    "SELECT settings FROM district WHERE district_id = @districtId",
    { districtId: administeredDistrict(request) },
  )!;
  const stored = JSON.parse(settings) as Record<string, string | undefined>;
  return Object.fromEntries(
    Object.keys(MESSAGING_SETTINGS).map((key) => [key, stored[key] ?? SCHOOLS_DECIDE]),
  );
}

export function changeDistrictSettings(request: ApiRequest<PersonSession>): void {
  const { db, parameters } = request;
  checkGroup(request);
  const districtId = administeredDistrict(request);
  const changes = parameters.record("updated_settings") ?? {};
  for (const [key, value] of Object.entries(changes)) {
    if (!Object.hasOwn(MESSAGING_SETTINGS, key) || !/^[A-Z_]{1,40}$/.test(String(value))) {
      throw new ServiceError(400, "There is no such setting.");
    }
  }
  db.change("district", { district_id: districtId, settings: changes });
}
