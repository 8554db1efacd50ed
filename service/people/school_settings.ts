import type { ClassSettings } from "../../src/core/records/class_settings";
import type { OrgInfo, OrgSummary } from "../../src/core/records/school";
import type { Database } from "../database/database";
import type { OrgRow } from "./rows";

/** Whom each role may write to first. A school and its district may decide: ask messagingSettings. */
export type MessagingSettings = Pick<
  OrgInfo,
  | "students_can_msg_enum"
  | "families_can_msg_enum"
  | "teachers_can_msg_students_enum"
  | "teachers_can_msg_families_enum"
  | "teachers_can_msg_teachers_admins_enum"
  | "admins_can_msg_enum"
>;

/** What a school has decided, and where its imports and its data are. Kept as JSON beside the school. */
export type SchoolSettings = Pick<OrgInfo, keyof typeof USUAL> &
  Partial<MessagingSettings & Pick<OrgInfo, "data_region_migration_status">> & {
    /** Kivora's staff try things out there. */
    is_test?: boolean;
    /** What its administrators have last set for all classes at once. */
    new_class_settings?: Partial<ClassSettings>;
  };

const USUAL = {
  valid_domains: [],
  trusted_ips: [],
  default_class_settings: {},
  import_status_code: "empty",
  import_status_timestamp: 0,
  skills_import_status_code: "empty",
  bulk_archive_in_progress: false,
  hidden_pending_teacher_ids: [],
  messaging_gc_enabled: true,
  messaging_gc_unavailable: false,
  migration_to_gc_requested: false,
  lesson_restriction_controls_enabled: false,
  allow_home_student_login_code_generation: true,
  teacher_historic_data_access: true,
  data_region: "us",
  data_region_pretty: "United States",
} satisfies Partial<OrgInfo>;

/** Of a school that isn't there, the usual ones. */
export function schoolSettings(org: { settings: string } | undefined): SchoolSettings {
  return { ...USUAL, ...(JSON.parse(org?.settings ?? "{}") as Partial<SchoolSettings>) };
}

export function changeSchoolSettings(db: Database, orgId: string, changes: Partial<SchoolSettings>): void {
  db.change("org", { org_id: orgId, settings: changes });
}

export function presentOrgSummary({ org_id, name, district_id, settings }: OrgRow): OrgSummary {
  const { teacher_historic_data_access } = schoolSettings({ settings });
  return { org_id, name, district_id, teacher_historic_data_access };
}
