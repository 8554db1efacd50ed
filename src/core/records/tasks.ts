/** Long work of the service, which the page asks about until it has ended. */
export interface TaskInfo {
  task_info_id: string;
  /** The same, as lists of tasks call it. */
  id?: string;
  polling_interval?: number;
  /** Absent until the work has begun. */
  status?: "WAITING" | "PROCESSING" | "SUCCEED" | "ERROR" | "ABORTED" | "SKIPPED";
  /** From 0 to 1, of work that knows how far it is. */
  progress?: number;
  result?: unknown;
  /** "EMAIL_RESULTS" sends the result by e-mail instead of keeping the person waiting. */
  task_mode?: string;
  /** JSON text of what the work was started with. */
  param?: string;
  /** What the work has left for people to look at: one entry, under any key. */
  artifact_data?: Record<string, unknown>;
}

/** The result of an export; without an address there was nothing to export. */
export interface DownloadResult {
  download_url?: string | null;
}
