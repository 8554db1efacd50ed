/*
 * Puts together what is shown of a district: its settings, administrators and schools.
 * `districtInfo` takes the district from the request by way of `administeredDistrict`, while
 * `presentDistrict` takes any id and checks no rights, which is left to its caller.
 */
import type { DistrictInfo } from "../../src/core/records/school";
import type { Database } from "../database/database";
import type { ApiRequest } from "../http/api";
import { gone } from "../http/errors";
import { platformsOf } from "../lms/districts";
import { type PersonSession } from "../rights";
import { administeredDistrict } from "../people/administered_district";
import { districtSettings } from "../people/district_settings";
import { list } from "../http/record_list";
import { districtRow, type PersonRow } from "../people/rows";

/** Whose roster fills the district's schools. */
export function rosterProvider(db: Database, districtId: string): "clever" | "classlink" | undefined {
  // The order decides where both are set up: a Clever token wins over a ClassLink tenant. With
  // neither, the district has no roster provider.
  const settings = districtSettings(districtRow(db, districtId));
  if (settings.clever_auth_token) return "clever";
  return settings.classlink_tenant_id ? "classlink" : undefined;
}

export function districtInfo(request: ApiRequest<PersonSession>): DistrictInfo {
  return presentDistrict(request.db, administeredDistrict(request));
}

export function presentDistrict(db: Database, district_id: string): DistrictInfo {
  const district = districtRow(db, district_id);
  // This has to come before the settings are read and before `rosterProvider`, which fetches the
  // row again without checking it.
  if (!district) throw gone("This district no longer exists.");
  // The token is taken out of `settings` here, and the reply says only whether there is one.
  const { clever_auth_token, classlink_tenant_id = null, ...settings } = districtSettings(district);
  const admins = db.all<PersonRow>(
    `SELECT person.* FROM person_role JOIN person USING (person_id)
     WHERE scope_id = @district_id AND role = 'district_admin' ORDER BY display_name`,
    { district_id },
  );
  // The settings are named one by one, so a new one stays out of the reply until it is added here.
  // `admins` and `admin_ids` come from the same rows and have the same order.
  return {
    district_id,
    name: district.name,
    has_token: Boolean(clever_auth_token),
    classlink_tenant_id,
    integration_type: rosterProvider(db, district_id),
    clever_sync_status_code: settings.clever_sync_status_code,
    clever_sync_paused: settings.clever_sync_paused,
    clever_sync_status_timestamp: settings.clever_sync_status_timestamp,
    is_lti_enabled: settings.is_lti_enabled,
    lms_issuer_client_ids: platformsOf(db, district_id),
    show_zendesk_chat_widget: settings.show_zendesk_chat_widget,
    admins: list(
      admins.map(({ person_id, first_name, last_name, email }) => ({
        person_id,
        first_name,
        last_name,
        email: email ?? "",
      })),
    ),
    admin_ids: admins.map(({ person_id }) => person_id),
    schools: list(
      db
        .all<{ org_id: string; name: string }>(
          "SELECT org_id, name FROM org WHERE district_id = @district_id ORDER BY name",
          { district_id },
        )
        .map((school) => ({ ...school, is_active: true })),
    ),
    is_test: settings.is_test,
    is_combined_district: settings.is_combined_district,
    high_value: settings.high_value,
  };
}
