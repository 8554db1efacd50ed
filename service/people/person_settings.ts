import type {
  CommunityStatus,
  NotificationFrequency,
  OfficeHoursRecord,
} from "../../src/core/records/account_settings";
import type { Database } from "../database/database";
import type { PersonRow } from "./rows";

export const FREQUENCIES: NotificationFrequency[] = ["ALL", "DAILY", "NEVER"];

interface OfficeHours extends OfficeHoursRecord {
  timezone: string;
}

/** What people set for themselves. Kept as JSON beside the person. */
export interface PersonSettings {
  theme_id?: string;
  email_notification_enabled: boolean;
  push_notification_enabled: boolean;
  sms_notification_enabled: boolean;
  marketing_emails_enabled: boolean;
  parent_email_notification_setting: NotificationFrequency;
  parent_push_notification_setting: NotificationFrequency;
  include_in_school_directory: boolean;
  /** Null takes them away. */
  office_hours?: OfficeHours | null;
  /** What somebody without a school does, and where. */
  work?: string;
  /** Given by Kivora. */
  community_status?: CommunityStatus;
  /** Seconds since 1970. */
  first_became_community_status?: number;
  /** Of the status that they have now. */
  became_community_status?: number;
  /** Mails to the address came back. Null once that has been put right. */
  email_undeliverable?: boolean | null;
  /** By which the service of feature flags knows them. */
  variation_id?: string;
  /** How many classes they may have at a time, where Kivora's staff have set it. */
  max_active_classes?: number;
  /** The account was moved to Google, which hasn't named it yet. Null when it has moved back. */
  awaits_google?: boolean | null;
  /** By which the password is known that they had then: it ends when they come in with Google. */
  password_before_google?: string | null;
  /** They came in as a student first, by mistake. */
  began_as_student?: boolean;
  /** How often in a row they didn't want to tell colleagues of an activity. */
  declined_invites?: number;
}

const USUAL: PersonSettings = {
  email_notification_enabled: true,
  push_notification_enabled: true,
  sms_notification_enabled: false,
  marketing_emails_enabled: true,
  parent_email_notification_setting: "ALL",
  parent_push_notification_setting: "ALL",
  include_in_school_directory: true,
};

export function personSettings({ settings }: Pick<PersonRow, "settings">): PersonSettings {
  return { ...USUAL, ...(JSON.parse(settings) as Partial<PersonSettings>) };
}

export function changePersonSettings(db: Database, personId: string, changes: Partial<PersonSettings>): void {
  db.change("person", { person_id: personId, settings: changes });
}
