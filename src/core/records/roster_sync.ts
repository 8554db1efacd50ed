import type { DistrictInfo } from "./school";

/** How a school stands with the service that fills it from the district's roster. */
export type SyncStatus = "not_connected" | "connected" | "in_progress" | "paused" | "on_hold" | "error";

export const syncStatusLabels: Record<SyncStatus, string> = {
  not_connected: "Not set up",
  connected: "Syncing nightly",
  in_progress: "In progress...",
  paused: "Nightly sync paused",
  on_hold: "On hold",
  error: "On hold",
};

/** The steps of every run, in their order. */
export const RUN_STEPS = [
  "pending",
  "processing",
  "sync_schools",
  "sync_school_admins",
  "sync_teachers",
  "sync_students",
  "sync_families",
  "sync_classes",
  "add_school_admins_to_schools",
  "add_teachers_and_students_to_classes",
] as const;

/** The step that a school's run has reached; a district's code is one of them, too. */
export type RosterSyncStep =
  | (typeof RUN_STEPS)[number]
  | "empty"
  | "error"
  | "sync_events"
  | "creating_new_school"
  | "complete"
  | "sync_object"
  /** Of a district: only nightly syncs run. */
  | "disable_full_sync";

export const rosterSyncStepLabels: Record<RosterSyncStep, string> = {
  empty: "Not set up",
  error: "Internal Error",
  pending: "Pending sync (1/10)",
  processing: "Processing data (2/10)",
  sync_schools: "Syncing school data (3/10)",
  sync_school_admins: "Syncing school admin data (4/10)",
  sync_teachers: "Syncing teacher data (5/10)",
  sync_students: "Syncing student data (6/10)",
  sync_families: "Syncing Family Data (7/10)",
  sync_classes: "Syncing class data (8/10)",
  add_school_admins_to_schools: "Adding admins to school (9/10)",
  add_teachers_and_students_to_classes: "Adding people to classes (10/10)",
  sync_events: "Syncing Clever Data",
  creating_new_school: "Creating a new school",
  complete: "Finalizing!",
  sync_object: "Syncing Clever Data",
  disable_full_sync: "Full sync is disabled",
};

/** All data anew, or what has changed since the last sync. */
export type SyncType = "full_sync" | "delta_sync";

/** What changes while syncs run. */
export interface SyncState {
  type: "district" | "org";
  sync_status: SyncStatus;
  rostering_sync_status: RosterSyncStep;
  /** The school's own pause, apart from the district's. */
  is_school_roster_sync_paused: boolean;
  error_count: number;
  /** Seconds; null before the first one. */
  last_successful_sync: number | null;
}

/** How many the roster has brought. The first, quick summary leaves them out. */
export interface SyncCounts {
  class_count?: number;
  teacher_count?: number;
  student_count?: number;
  /** Only of districts that share families. */
  family_count?: number;
}

export interface SyncedSchool extends SyncState, SyncCounts {
  org_id: string;
  name: string;
  /** What the provider calls the school. */
  roster_id: string;
}

export interface SyncedDistrict extends SyncCounts {
  type: "district";
  district_id: string;
  name: string;
  sync_status: SyncStatus;
  error_count: number;
}

/** GET /api/district/sync_district_dashboard */
export interface SyncDashboardReply {
  summary: { district: SyncedDistrict; orgs: SyncedSchool[] };
  district_obj: DistrictInfo;
  is_kivora_admin: boolean;
}

/** GET /api/district/all_org_sync_statuses: by the ids of the schools and of the district itself. */
export interface SyncStatusesReply {
  sync_statuses: Record<string, SyncState | SyncedDistrict>;
  district_sync_status: RosterSyncStep;
}

/** All errors of one kind, at a school or with the district's own data. */
export interface RosterSyncError {
  roster_error_type: string;
  error_message: string | null;
  roster_instances_affected_count: number;
  /** What it prevents. */
  impact: string;
  /** Marked up, with links. */
  resolution: string;
  error_create_date: string;
  /** The highest come first. */
  severity: number;
}

/** GET /api/district/get_roster_sync_errors */
export interface SyncErrorsReply {
  sync_errors: RosterSyncError[];
  entity: { name: string };
}
