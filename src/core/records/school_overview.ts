import type { RecordList } from "./account";
import type { ItemRecord } from "./item";
import type { OrgInfo } from "./school";

/** GET /api/org/overview */
export interface SchoolWeek {
  overview: {
    summary: { num_classes: number };
    week_data: { num_items: number; num_comments: number; num_likes: number; num_parent_visits: number };
    /** The newest first. */
    recent_items: RecordList<{ item: ItemRecord }>;
  };
  org_obj: OrgInfo;
}

/** GET /api/org/all_time_stats */
export interface SchoolTotals {
  overview: {
    num_total_items: number;
    num_total_comments: number;
    num_total_likes: number;
    num_total_parent_visits: number;
  };
  org_obj: OrgInfo;
}

/** GET /api/org/stats: tables as CSV, each with a heading and a row for each day. */
export interface SchoolStats {
  /** By name, in the order in which they are drawn. */
  display_stats: Record<string, string>;
  all_stats: string;
}

/** Something that a school's administrators should know. */
export interface SchoolNotice {
  id: string;
  image: "TEACHER_TEACHING" | "WARNING" | "RED_ALERT";
  header: string;
  body: string;
  button_text?: string;
  action?: { action_type: "EMAIL" | "MODAL"; email_address?: string; modal_type?: string };
}
