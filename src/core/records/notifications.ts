import type { ParentCounts, TeacherClassCounts } from "./dashboard";

/** A line of the notification centre. */
export interface NotificationRecord {
  /** "GENERAL_MESSAGE" for what Kivora tells everybody. */
  display_type: string;
  /** With the marks that `serviceText` knows. */
  html: string;
  image_url?: string;
  /** Of what holds now; what has happened has none. */
  background_color?: string;
  /** Seconds since 1970. */
  timestamp: number;
  action:
    | { action_type: "ALERT_ACTION"; alert_content: { title: string; message: string } }
    | { action_type: "URL_ACTION"; url_content: { url: string; url_type: string } };
}

export interface NotificationSection {
  /** A heading such as a day. What holds now stands in a section without one. */
  name?: string;
  objects: NotificationRecord[];
}

/** GET /api/class/teacher_notifications, /api/class/student_notifications and /api/person/parent/notifications */
export interface NotificationPage {
  /** Of the class, or of the family. */
  counts: ParentCounts | Partial<TeacherClassCounts>;
  /** Where the next page begins; absent on the last one. */
  last_key?: string;
  sections: NotificationSection[];
}
