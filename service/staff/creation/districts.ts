/*
 * Lets staff search for districts, make them and change them. Making and changing share save,
 * which gets a prepare step that either puts an empty row or checks that the district exists.
 * Within one transaction save then writes the fields, checks the result, connects the rosters and
 * adds administrators; invitations are mailed only after it has ended.
 */
import type { DistrictInfo } from "../../../src/core/records/school";
import type { FoundDistrict } from "../../../src/core/records/staff_creation";
import { presentDistrict } from "../../schools/present_district";
import { noteDeed } from "../../core/deeds";
import { gone, refused } from "../../http/errors";
import { newId } from "../../ids";
import type { DistrictSettings } from "../../people/district_settings";
import { districtRow } from "../../people/rows";
import { connectRosters } from "../../schools/roster_sync/connections";
import { searchPattern } from "../../schools/tables/table_page";
import type { StaffRequest } from "../rights";
import { addAdmins, inviteAdmins, readAdmins } from "./new_admins";

const MOST_FOUND = 20;
/**
 * Each is at once the name of a form parameter and of a setting, so a new switch needs the same
 * name in both.
 */
const SWITCHES = ["high_value", "is_lti_enabled", "is_combined_district", "is_test"];

export function searchDistricts(request: StaffRequest): FoundDistrict[] {
  // A name matches by pattern, an id only when typed in full. The id as second sort key keeps
  // districts of the same name in a steady order.
  return request.db.all(
    `SELECT district_id AS id, name FROM district
     WHERE folded(name) LIKE @pattern ESCAPE '\\' OR district_id = @typed
     ORDER BY folded(name), district_id LIMIT ${MOST_FOUND}`,
    { pattern: searchPattern(request), typed: request.parameters.typed("search_term") },
  );
}

interface DistrictReply {
  district: DistrictInfo;
}

export function createDistrict(request: StaffRequest): DistrictReply {
  const { db, service } = request;
  const district_id = newId("district");
  // The row starts without a name because save only changes a row that is there; the real name
  // follows in the same transaction.
  return save(request, district_id, "district created", () => {
    db.put("district", { district_id, name: "", settings: "{}", create_date: service.now() });
  });
}

export function editDistrict(request: StaffRequest): DistrictReply {
  const { db, parameters } = request;
  const district_id = parameters.text("district_id");
  return save(request, district_id, "district changed", () => {
    if (!districtRow(db, district_id)) throw gone("This district no longer exists.");
  });
}

/**
 * The prepare step runs inside the transaction, so a refusal further down also undoes the row that
 * it put.
 */
function save(request: StaffRequest, district_id: string, deed: string, prepare: () => void): DistrictReply {
  const { service, db, parameters } = request;
  const name = parameters.text("name").trim();
  if (!name) throw refused("District name required");
  const waiting = db.transaction(() => {
    prepare();
    db.change("district", { district_id, name, settings: changesOf(request) });
    // Checked after the change, since only the stored district shows what results from old and new
    // values. A token from last year and a tenant sent today are caught here, though the form held
    // just one of them.
    const { has_token, classlink_tenant_id } = presentDistrict(db, district_id);
    if (has_token && classlink_tenant_id) {
      throw refused("A District can only be rostered through Clever or ClassLink.");
    }
    connectRosters(service, district_id);
    noteDeed(request, district_id, deed);
    return addAdmins(service, readAdmins(parameters), "district_admin", district_id);
  });
  // A mail can't be called back, so it waits until the transaction can no longer fail.
  inviteAdmins(service, waiting, "district_admin");
  return { district: presentDistrict(db, district_id) };
}

/** What isn't sent stays; what is sent empty goes. */
function changesOf({ service, parameters }: StaffRequest): Partial<DistrictSettings> {
  // Three cases: a text is sealed and replaces the token, an empty text becomes null and removes
  // it, and a missing parameter gives undefined, which leaves it alone.
  const token = parameters.typed("clever_auth_token");
  const tenant = parameters.typed("classlink_tenant_id");
  return {
    ...Object.fromEntries(SWITCHES.map((name) => [name, parameters.optionalFlag(name)])),
    // Whoever has it reads the whole district's roster.
    clever_auth_token: token ? service.secrets.seal(token) : token === "" ? null : undefined,
    classlink_tenant_id: tenant === "" ? null : tenant,
  };
}
