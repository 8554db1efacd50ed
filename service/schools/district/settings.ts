/*
 * Reads and writes the messaging settings that a district fixes for its schools. Both exported
 * functions first refuse any other group of settings, then find the district. MESSAGING_SETTINGS
 * is the list of known names: reading goes through it, and writing refuses a name outside it.
 */
import type { ApiRequest } from "../../http/api";
import { refused } from "../../http/errors";
import { MESSAGING_SETTINGS } from "../../messaging/start_rights";
import type { PersonSession } from "../../rights";
import { administeredDistrict } from "../../people/administered_district";
import { changeDistrictSettings, districtSettings } from "../../people/district_settings";
import { districtRow } from "../../people/rows";
import type { MessagingSettings } from "../../people/school_settings";

/**
 * Stands for a setting the district has not fixed. It fits the pattern in fixSettings, so a page
 * may send it back as a value.
 */
const SCHOOLS_DECIDE = "SCHOOLS_DECIDE";
const GROUP = "messaging";

function checkGroup({ parameters }: ApiRequest<PersonSession>): void {
  if (parameters.text("setting_group_key") !== GROUP) throw refused("There are no such settings.");
}

/** What a district has fixed for all its schools, and what it leaves to them. */
export function fixedSettings(request: ApiRequest<PersonSession>): Record<string, string> {
  checkGroup(request);
  const fixed = districtSettings(districtRow(request.db, administeredDistrict(request)));
  const names = Object.keys(MESSAGING_SETTINGS) as (keyof MessagingSettings)[];
  return Object.fromEntries(names.map((name) => [name, fixed[name] ?? SCHOOLS_DECIDE]));
}

export function fixSettings(request: ApiRequest<PersonSession>): void {
  const { db, parameters } = request;
  checkGroup(request);
  const districtId = administeredDistrict(request);
  // Without updated_settings there is nothing to check, and an empty change is passed on.
  const changes = parameters.record("updated_settings") ?? {};
  // The whole record is checked before the write, so one bad entry leaves the good ones unsaved
  // too.
  for (const [key, value] of Object.entries(changes)) {
    // Object.hasOwn, since "in" would also find inherited names such as "toString".
    if (!Object.hasOwn(MESSAGING_SETTINGS, key) || !/^[A-Z_]{1,40}$/.test(String(value))) {
      throw refused("There is no such setting.");
    }
  }
  changeDistrictSettings(db, districtId, changes);
}
