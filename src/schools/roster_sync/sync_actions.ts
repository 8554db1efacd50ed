/*
 * Holds one ordered table of roster sync actions and picks from it what a school or the district
 * may be offered. An entry names its place, the statuses it suits and the operation to run, and
 * may add a staff limit or a check of its own. offeredActions applies these conditions together,
 * while isActionDisabled decides separately whether what is offered can be chosen. An action can
 * therefore be listed and still be disabled.
 */
import type { SyncedDistrict, SyncedSchool, SyncStatus } from "../../core/records/roster_sync";
import {
  bypassHoldsSync,
  downloadAllSchoolsErrors,
  downloadErrorsCsv,
  downloadSyncLogFile,
  resetOrgSyncStatus,
  startDeltaSchoolSync,
  startDeltaSyncAllSchools,
  startSingleSchoolSync,
  togglePauseSyncOnSchool,
} from "./operations";
import type { RosterSync } from "./roster_sync";

/** What decides, besides the state of a school, what one can do with it. */
export interface SyncSituation {
  isStaff: boolean;
  /**
   * Takes the manual sync away from connected schools only; in the other statuses it stays, as a
   * paused school with this set still shows it.
   */
  isFullSyncOff: boolean;
  /**
   * Needed for resuming, not for pausing: a paused school gets no "Resume nightly sync" while this
   * is false.
   */
  isNightlySyncOn: boolean;
  /** Of the district or any of its schools. */
  hasErrors: boolean;
}

type Entity = SyncedSchool | SyncedDistrict;

interface Action {
  title: string;
  /**
   * The entity's status must be in this list before isOffered is asked, so isOffered can narrow
   * the list but never widen it.
   */
  statuses: readonly SyncStatus[];
  /**
   * Left out, the action is open to everyone.
   */
  isForStaff?: boolean;
  isOffered?: (entity: Entity, situation: SyncSituation) => boolean;
}

/**
 * place tells the two kinds of action apart for the compiler: once it is checked, run is known to
 * take a school or to take none.
 */
interface SchoolAction extends Action {
  place: "school";
  run: (sync: RosterSync, school: SyncedSchool) => unknown;
}

interface DistrictAction extends Action {
  place: "header";
  run: (sync: RosterSync) => unknown;
}

export type SyncAction = SchoolAction | DistrictAction;

/** All that the menus offer, in their order. */
export const SYNC_ACTIONS: readonly SyncAction[] = [
  {
    place: "school",
    title: "Run manual sync",
    run: startSingleSchoolSync,
    statuses: ["not_connected", "connected", "on_hold", "paused", "error", "in_progress"],
    // It also is the way out where something has gone wrong.
    isOffered: ({ sync_status }, { isFullSyncOff }) => sync_status !== "connected" || !isFullSyncOff,
  },
  {
    place: "school",
    title: "Run sync & bypass holds",
    run: bypassHoldsSync,
    isForStaff: true,
    statuses: ["on_hold"],
  },
  {
    place: "school",
    title: "Run nightly sync",
    run: startDeltaSchoolSync,
    statuses: ["connected", "error"],
  },
  {
    place: "school",
    title: "Download errors CSV",
    run: downloadErrorsCsv,
    statuses: ["connected", "on_hold", "error", "in_progress"],
    // A school on hold gets the file even with error_count 0; a connected one needs at least 1. A
    // paused one never gets it, whatever its count, as its status isn't listed.
    isOffered: ({ sync_status, error_count }) => sync_status === "on_hold" || error_count > 0,
  },
  {
    place: "school",
    title: "Download most recent log file",
    run: downloadSyncLogFile,
    isForStaff: true,
    statuses: ["connected", "on_hold", "error"],
  },
  {
    place: "school",
    title: "Pause nightly sync",
    run: togglePauseSyncOnSchool,
    statuses: ["connected", "error"],
  },
  {
    place: "school",
    title: "Resume nightly sync",
    run: togglePauseSyncOnSchool,
    statuses: ["paused"],
    isOffered: (_, { isNightlySyncOn }) => isNightlySyncOn,
  },
  {
    place: "school",
    title: "Reset sync status",
    run: resetOrgSyncStatus,
    isForStaff: true,
    statuses: ["error"],
  },
  {
    place: "header",
    title: "Run district nightly sync",
    run: startDeltaSyncAllSchools,
    statuses: ["connected"],
  },
  {
    place: "header",
    title: "Download all errors CSV",
    run: downloadAllSchoolsErrors,
    statuses: ["connected", "error", "in_progress"],
    // The district's own error_count isn't asked, since the errors may be those of its schools.
    isOffered: (_, { hasErrors }) => hasErrors,
  },
];

/** For a row of the table, or for the district in the table's header. */
export function offeredActions(entity: Entity, situation: SyncSituation): SyncAction[] {
  const place = entity.type === "district" ? "header" : "school";
  // filter keeps the table's order and returns the very same objects, which lets the menu find an
  // action's index in SYNC_ACTIONS again.
  return SYNC_ACTIONS.filter(
    (action) =>
      action.place === place &&
      action.statuses.includes(entity.sync_status) &&
      (!action.isForStaff || situation.isStaff) &&
      (action.isOffered?.(entity, situation) ?? true),
  );
}

/** What is offered then shows what will be possible. */
export function isActionDisabled({ sync_status }: Entity): boolean {
  return sync_status === "in_progress" || sync_status === "not_connected";
}
