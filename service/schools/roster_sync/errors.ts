/*
 * Turns the faults that syncs have recorded in roster_sync_error into words for people. A row
 * holds only a kind and the record concerned; the wording comes from KINDS when it is read, so a
 * changed text also shows on old faults. syncErrors sums up one scope by kind, while errorTable
 * gives a line to each record. Both take create_date as seconds and write it as an ISO date.
 */
import type { RosterSyncError } from "../../../src/core/records/roster_sync";
import { SCHOOL_LINKS } from "../../core/school_links";
import type { Service } from "../../service";

type Kind = Pick<RosterSyncError, "error_message" | "impact" | "severity"> & { remedy: string };

/**
 * The keys are what the kind column stores. Renaming one leaves older rows without an entry here,
 * and both readers would throw on the lookup. With satisfies each entry is checked as a Kind, yet
 * the keys stay literal for SyncErrorKind.
 */
const KINDS = {
  roster_shrunk: {
    error_message: "Far fewer students are shared than before",
    impact: "Nothing was changed, so that nobody loses their class by mistake.",
    remedy: "Share all students again. If so many have left, ask Kivora Support to let the sync through.",
    severity: 5,
  },
  school_without_name: {
    error_message: "A school has no name",
    impact: "The school was not added.",
    remedy: "Give the school a name in your roster.",
    severity: 4,
  },
  email_in_use: {
    error_message: "Somebody else at Kivora has this email address",
    impact: "These people were not added, and their classes may lack a teacher.",
    remedy: "Correct the address in your roster, or ask its owner to change theirs at Kivora.",
    severity: 3,
  },
  class_without_teacher: {
    error_message: "A class has no teacher",
    impact: "The class was not added.",
    remedy: "Name a teacher for each class in your roster.",
    severity: 2,
  },
  student_number_twice: {
    error_message: "Two students have the same student number",
    impact: "Only the first of them was added.",
    remedy: "Give each student a number of their own in your roster.",
    severity: 1,
  },
} satisfies Record<string, Kind>;

export type SyncErrorKind = keyof typeof KINDS;

interface ErrorRow {
  scope: string;
  kind: SyncErrorKind;
  record_id: string;
  record_name: string;
  create_date: number;
}

export function syncErrors({ db, pageOrigin }: Service, scopeId: string): RosterSyncError[] {
  const rows = db.all<{ kind: SyncErrorKind; count: number; create_date: number }>(
    `SELECT kind, count(*) AS count, max(create_date) AS create_date FROM roster_sync_error
     WHERE scope_id = @scopeId GROUP BY kind`,
    { scopeId },
  );
  // The remedy is split off because it goes out within resolution, which is HTML with a link to
  // the help page. The other words pass on as they are.
  return rows.map(({ kind, count, create_date }) => {
    const { remedy, ...words } = KINDS[kind];
    return {
      ...words,
      roster_error_type: kind,
      roster_instances_affected_count: count,
      resolution: `${remedy} <a href="${pageOrigin}${SCHOOL_LINKS.cleverHelpLink}">How to sync a roster</a>`,
      error_create_date: new Date(create_date * 1000).toISOString(),
    };
  });
}

interface Wanted {
  districtId: string;
  /** One school, or the district's own data. Without it all. */
  scopeId?: string;
  kind?: string;
}

/** A line for each record, under its headings. */
export function errorTable({ db }: Service, wanted: Wanted): string[][] {
  // A filter that isn't given has to arrive as NULL: coalesce then compares the column with
  // itself, and each row passes. Faults of the district itself have no org, so LEFT JOIN keeps
  // them, their scope falls back to the district's name, and with a NULL org.name they sort first.
  const rows = db.all<ErrorRow>(
    `SELECT coalesce(org.name, district.name) AS scope, kind, record_id, record_name, roster_sync_error.create_date
     FROM roster_sync_error JOIN roster_sync USING (scope_id) JOIN district USING (district_id)
     LEFT JOIN org ON org_id = scope_id
     WHERE roster_sync.district_id = @districtId AND scope_id = coalesce(@scopeId, scope_id)
       AND kind = coalesce(@kind, kind)
     ORDER BY org.name, kind, record_name, record_id`,
    { scopeId: undefined, kind: undefined, ...wanted },
  );
  return [
    ["School or District", "Error", "Name", "Roster ID", "Impact", "Date"],
    ...rows.map(({ scope, kind, record_name, record_id, create_date }) => [
      ...[scope, KINDS[kind].error_message, record_name, record_id, KINDS[kind].impact],
      new Date(create_date * 1000).toISOString(),
    ]),
  ];
}
