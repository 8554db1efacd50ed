/*
 * Saves the dashboard's summary and three flags in the tab's storage, and reads them back when the
 * dashboard starts anew. A save stamps the signed-in person on the summary; a read answers
 * `undefined` unless both the district and that person match. The keys are fixed, so one district
 * fits at a time and the next save replaces it.
 */
import { accountStore } from "../../core/account/account_store";
import type { SyncedDistrict, SyncedSchool } from "../../core/records/roster_sync";
import type { DistrictInfo } from "../../core/records/school";
import { tabStorage } from "../../core/store/tab_storage";
import { clearWithUser } from "../../core/store/user_data";

/** What a reload of the dashboard begins with: large districts take a while to load. */
interface KeptSummary {
  /** Whoever signs in next finds nothing here. */
  personId?: string;
  district: Partial<DistrictInfo> & { districtHasErrors: boolean };
  districtSummaryResults: { district: SyncedDistrict; orgs: readonly SyncedSchool[] };
}

interface KeptStates {
  isStaff: boolean;
  isFullSyncOff: boolean;
  /** The first, quick summary is all that has come. */
  lacksCounts: boolean;
}

/**
 * `satisfies` makes the compiler ask for a storage key whenever a state is added to `KeptStates`.
 */
const FLAGS = {
  isStaff: "isKivoraAdmin",
  isFullSyncOff: "showDisableFullSyncBanner",
  lacksCounts: "loadSchoolCounts",
} satisfies Record<keyof KeptStates, string>;

/**
 * Derived from `FLAGS`, so that a new flag is also removed when the user's data is cleared.
 */
const KEYS = ["districtId", "districtData", ...Object.values(FLAGS)];

export function keepSummary(districtId: string, summary: KeptSummary, states: KeptStates): void {
  tabStorage.set("districtId", districtId);
  // The person comes after the spread and so wins over one that the summary already carries.
  tabStorage.set("districtData", JSON.stringify({ ...summary, personId: accountStore.personId }));
  for (const name of Object.keys(FLAGS) as (keyof KeptStates)[]) {
    tabStorage.set(FLAGS[name], String(states[name]));
  }
}

export function findKeptSummary(districtId: string): (KeptSummary & KeptStates) | undefined {
  if (tabStorage.get("districtId") !== districtId) return undefined;
  // Flags are stored as text; anything but "true", a missing entry included, reads as false.
  const isSet = (name: keyof KeptStates) => tabStorage.get(FLAGS[name]) === "true";
  try {
    const summary = JSON.parse(tabStorage.get("districtData") ?? "") as KeptSummary;
    if (summary.personId !== accountStore.personId) return undefined;
    return {
      ...summary,
      isStaff: isSet("isStaff"),
      isFullSyncOff: isSet("isFullSyncOff"),
      lacksCounts: isSet("lacksCounts"),
    };
  } catch {
    // Cut short, or of another version.
    return undefined;
  }
}

clearWithUser({ clearUserData: () => KEYS.forEach((key) => tabStorage.remove(key)) });
