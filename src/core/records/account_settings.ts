import type { AuthUser, ChildSummary, RecordList } from "./account";
import type { AccountSettingsPermissions } from "./dashboard";

/** How often a family member hears of new posts. */
export type NotificationFrequency = "ALL" | "DAILY" | "NEVER";

/** When somebody wants to be told of messages. Times are like "08:30", days count from Monday as 0. */
export interface OfficeHoursRecord {
  start_time: string;
  end_time: string;
  active_days: number[];
}

/** Teachers who help others with Kivora. */
export type CommunityStatus = "pioneer" | "ambassador" | "certified_educator";

/** What the account settings show of a person: GET /api/person/info_v2 for oneself. */
export interface AccountInfo extends AuthUser {
  mobile_number?: string;
  /** "clever" or "classlink" for people from a school's roster. */
  integration_type?: string;
  clever_ids?: string[];
  classlink_ids?: string[];
  email_notification_enabled?: boolean;
  sms_notification_enabled?: boolean;
  marketing_emails_enabled?: boolean;
  include_in_school_directory?: boolean;
  parent_email_notification_setting?: NotificationFrequency;
  parent_push_notification_setting?: NotificationFrequency;
  office_hours?: OfficeHoursRecord | null;
  community_status?: CommunityStatus;
  readable_community_status?: string;
  /** Seconds since 1970. */
  first_became_community_status?: number;
  /** Opens the pages that the status brings along. */
  community_toolkit_password?: string;
}

/** A teacher as the dashboard of their school knows them. */
export interface SchoolTeacher {
  teacher_info: AccountInfo & { last_seen_time?: number };
  account_settings_config: AccountSettingsPermissions;
  /** Their address also opens what the administrator has no part in, so only they change it. */
  keeps_address?: boolean;
}

export interface SchoolFamilyMember {
  family_info: AccountInfo & { children?: RecordList<ChildSummary> };
  account_settings_config: AccountSettingsPermissions;
}

/** GET /api/person/2fa_settings */
export interface TwoFactorInfo {
  is_app_two_factor_authentication_enabled?: boolean;
  is_email_two_factor_authentication_enabled?: boolean;
  is_email_two_factor_authentication_required_by_org?: boolean;
}
