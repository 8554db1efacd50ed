import type { DistrictInfo } from "../../src/core/records/school";
import type { Database } from "../database/database";
import type { MessagingSettings } from "./school_settings";

/** What a district has decided, and how it shares its roster. Kept as JSON beside the district. */
export type DistrictSettings = Pick<DistrictInfo, keyof typeof USUAL> &
  // Those that it doesn't leave to its schools: ask messagingSettings.
  Partial<MessagingSettings> & {
    clever_sync_status_timestamp?: number;
    /** Sealed. Null takes it away, as it does the next. */
    clever_auth_token?: string | null;
    classlink_tenant_id?: string | null;
    /** Its students find what is assigned in their learning platform there alone. */
    lms_activities_hidden_in_kivora?: boolean;
  };

const USUAL = {
  clever_sync_status_code: "empty",
  clever_sync_paused: false,
  is_lti_enabled: false,
  show_zendesk_chat_widget: false,
  is_test: false,
  is_combined_district: false,
  high_value: false,
} satisfies Partial<DistrictInfo>;

/** Of a district that isn't there, the usual ones. */
export function districtSettings(district: { settings: string } | undefined): DistrictSettings {
  return { ...USUAL, ...(JSON.parse(district?.settings ?? "{}") as Partial<DistrictSettings>) };
}

export function changeDistrictSettings(
  db: Database,
  districtId: string,
  changes: Partial<DistrictSettings>,
): void {
  db.change("district", { district_id: districtId, settings: changes });
}
