import type { RecordList } from "./account";
import type { NotificationRecord } from "./notifications";

export type NotificationChannel = "PUSH" | "SMS" | "EMAIL";
export type NotifiedRole = "teacher" | "student" | "parent";

interface NamedPerson {
  person_id: string;
  display_name: string;
}

/** One thing that happened, as everybody with a role has heard of it. */
export interface StaffNotification extends Pick<
  NotificationRecord,
  "display_type" | "html" | "image_url" | "action"
> {
  id: string;
  type: string;
  channels: NotificationChannel[];
  /** Seconds since 1970, both. */
  create_date: number;
  timestamp: number;
  has_clicked: boolean;
  user_role: NotifiedRole;
  /** False for what was hidden or taken back since. */
  visible_to_user: boolean;
  category: string;
  related_class?: { class_id: string; name: string };
  related_info?: Record<string, string>;
  related_organization?: { org_id: string; name: string };
  notify_people: NamedPerson[];
  related_actors: NamedPerson[];
  related_items: { item_id: string }[];
  related_comments: { item_id: string; author: { display_name: string }; text: string }[];
}

/** GET /api/admin/search_notifications, /api/admin/class_notifications */
export interface NotificationList {
  notifications: StaffNotification[];
}

/** GET /api/admin/person_notifications, /api/admin/org_notifications, /api/admin/item_notifications */
export interface StaffNotificationPage extends NotificationList {
  /** Of all pages. */
  count: number;
  /** What they are about. */
  person?: NamedPerson;
  org?: { org_id: string; name: string };
  item?: { item_id: string; main_image_url?: string };
}

/** GET /api/admin/util/notification_stats */
export interface NotificationStats {
  result_total: {
    num_notifications: number;
    count_by_type: { key: string; doc_count: number }[];
  };
  count_table_rows: { type: string; total_count: number; day_count: number; weekly_count: number }[];
}

/** GET /api/admin/util/get_person_info */
export interface PersonInfo extends NamedPerson {
  parents: RecordList<NamedPerson>;
}

/** POST /api/admin/util/send_notification */
export interface SendingReport {
  /** What has become of it, person by person. */
  results: string | string[];
}

/** What that sends. */
export type SendingType = "push" | "sms" | "email" | "parent_silent_push";
