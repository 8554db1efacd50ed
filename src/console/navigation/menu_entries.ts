/*
 * Builds the entries of the side menu from the account: classes for teachers and students,
 * districts and schools for administrators. `getMenuEntries` starts from the role's own entries
 * and adds a class that is being visited, as long as the path still leads there. Nothing is stored
 * here; the lists are computed anew from the stores at each call.
 */
import { accountStore } from "../../core/account/account_store";
import type { ClassSummary } from "../../core/records/account";
import { accountSession } from "../account/account_session";
import { router } from "../router/console_router";
import { decode } from "../../core/routing/match_path";
import { badgeCountsService } from "./badge_counts_service";

/** A class, school or district in the side menu. */
export interface MenuEntry {
  label: string;
  class_id?: string;
  org_id?: string;
  district_id?: string;
  image?: string;
  theme_color?: string;
  /** Students know their classes by the teachers. */
  teachers?: string[];
  /** For teachers of several schools. */
  org_name?: string;
  badge_count: number;
}

export function getEntryId({ class_id, org_id, district_id }: MenuEntry): string {
  return class_id ?? org_id ?? district_id ?? "";
}

/** Whether the screen on show belongs to it. */
export function isOnPath(id: string): boolean {
  // Compares whole decoded parts, so "class.1" isn't found in "/class/class.12".
  return router.location.path.split("/").some((part) => decode(part) === id);
}

export function getMenuEntries(): MenuEntry[] {
  if (!accountStore.isLoggedIn()) return [];
  const entries = getOwnEntries();
  // Administrators and staff also look into classes that are not their own, and leave them again.
  const last = accountSession.currentMenuItem;
  // The remembered class counts only while its id is in the path; after leaving it, the entry
  // disappears.
  const shown = last && isOnPath(last.class_id) ? last : null;
  const isGuest =
    accountStore.currentRole === "org_admin" ||
    (accountStore.isAdmin() && !accountStore.canAccessToClass(router.current?.params.classId ?? ""));
  // Prevents a second row for a class that is already in the list. Without a `shown` the result
  // doesn't matter, as the next line tests that first.
  const isListed = entries.some(({ class_id }) => class_id === shown?.class_id);
  return shown && isGuest && !isListed ? [...entries, toEntry(shown)] : entries;
}

function getOwnEntries(): MenuEntry[] {
  // The count stands after the spread, because `toEntry` sets it to 0.
  const withCount = (summary: ClassSummary) => ({
    ...toEntry(summary),
    badge_count: badgeCountsService.getTotalUnreadForClass(summary.class_id),
  });
  switch (accountStore.currentRole) {
    case "teacher": {
      // For a teacher of one school the list is empty, so the search below finds nothing and
      // `org_name` stays undefined.
      const schools = accountStore.isOrgTeacherInMultipleOrgs() ? accountSession.teachesOrgs : [];
      return accountStore.teachesSummaryList.filter(hasName).map((summary) => ({
        ...withCount(summary),
        org_name: schools.find(({ org_id }) => org_id === summary.org_id)?.name,
      }));
    }
    case "student": {
      const { authClass } = accountStore;
      const hasPerson = accountStore.isAuthedUser() || accountStore.currentStudentId;
      // Without a person there is just the class of the session: `flat` turns a missing one into
      // an empty list and a present one into a list of one.
      const classes = hasPerson ? accountStore.attendsSummaryList.filter(hasName) : [authClass ?? []].flat();
      // Teachers without a `display_name` become an empty list, which `flatMap` drops.
      return classes.map((summary) => ({
        ...withCount(summary),
        teachers: summary.teachers?.objects.flatMap(({ display_name }) => display_name ?? []),
      }));
    }
    case "org_admin": {
      const districts = accountStore.isDistrictAdmin() ? accountStore.districtSummaryList : [];
      return [
        ...districts
          .filter(hasName)
          .map(({ name, district_id }) => ({ label: name, district_id, badge_count: 0 })),
        ...accountStore.adminOrgSummaryList
          .filter(hasName)
          .map(({ name, org_id }) => ({ label: name, org_id, badge_count: 0 })),
      ];
    }
    default:
      return [];
  }
}

function toEntry({ name = "", class_id, icon_url, theme }: ClassSummary): MenuEntry {
  return { label: name, class_id, image: icon_url, theme_color: theme?.color, badge_count: 0 };
}

/**
 * An empty name counts as none. As a type guard it also lets `label` take the name as a plain
 * string.
 */
function hasName<Summary extends { name?: string }>(summary: Summary): summary is Summary & { name: string } {
  return Boolean(summary.name);
}
