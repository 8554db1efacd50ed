import type { Database } from "../database/database";
import { classSettings } from "../people/class_settings";
import { districtSettings } from "../people/district_settings";
import { districtRow, orgRow } from "../people/rows";
import { schoolSettings, type MessagingSettings } from "../people/school_settings";
import { isStaffPlace, type Place } from "./places";

/** Who may start a conversation with whom. Everybody may answer in one that they are part of. */

export const MESSAGING_SETTINGS: MessagingSettings = {
  students_can_msg_enum: "CLASS_TEACHERS",
  families_can_msg_enum: "CLASS_TEACHERS",
  teachers_can_msg_students_enum: "CLASS_STUDENTS",
  teachers_can_msg_families_enum: "CLASS_FAMILIES",
  teachers_can_msg_teachers_admins_enum: "ALL_TEACHERS_ADMINS",
  admins_can_msg_enum: "ALL",
};

const FOR_ADMINS: Record<string, Place["role"][] | undefined> = {
  ALL_TEACHERS_ADMINS: ["TEACHER", "ADMIN"],
  ALL_FAMILIES_TEACHERS_ADMINS: ["TEACHER", "ADMIN", "FAMILY"],
  ALL: ["TEACHER", "ADMIN", "FAMILY", "STUDENT"],
};

/** What a school has chosen. Its district can decide for all its schools. */
export function messagingSettings(db: Database, orgId: string | null): Partial<MessagingSettings> {
  const { school, district } = chosenSettings(db, orgId);
  return { ...school, ...district };
}

/** Those that the district has fixed. */
export function lockedMessagingSettings(db: Database, orgId: string): string[] {
  return Object.keys(chosenSettings(db, orgId).district);
}

function chosenSettings(db: Database, orgId: string | null) {
  const school = orgRow(db, orgId);
  const chosenIn = (all: Partial<MessagingSettings>): Partial<MessagingSettings> => {
    const names = Object.keys(MESSAGING_SETTINGS) as (keyof MessagingSettings)[];
    const chosen = names.filter((name) => all[name] && all[name] !== "SCHOOLS_DECIDE");
    return Object.fromEntries(chosen.map((name) => [name, all[name]]));
  };
  return {
    school: chosenIn(schoolSettings(school)),
    district: chosenIn(districtSettings(districtRow(db, school?.district_id))),
  };
}

/** How far a setting reaches from one place: to the same class, to the whole school, or to nobody. */
function reachOf(
  mine: Place,
  theirs: Place["role"],
  chosen: Partial<MessagingSettings>,
): "CLASS" | "ALL" | undefined {
  const settings = { ...MESSAGING_SETTINGS, ...chosen };
  const isStaff = theirs === "TEACHER" || theirs === "ADMIN";
  let value: string;
  if (mine.role === "ADMIN")
    return FOR_ADMINS[settings.admins_can_msg_enum]?.includes(theirs) ? "ALL" : undefined;
  if (mine.role === "TEACHER" && theirs === "STUDENT") value = settings.teachers_can_msg_students_enum;
  else if (mine.role === "TEACHER" && theirs === "FAMILY") value = settings.teachers_can_msg_families_enum;
  else if (mine.role === "TEACHER") value = settings.teachers_can_msg_teachers_admins_enum;
  else if (!isStaff) return undefined;
  else if (mine.role === "STUDENT") value = settings.students_can_msg_enum;
  // Outside of schools the class decides. One that has come to a school has no switch for it any more.
  else if (mine.org_id === null) value = classSettings(mine.class_settings!).families_can_msg_enum;
  else value = settings.families_can_msg_enum;
  return value === "NONE" ? undefined : value.startsWith("ALL") ? "ALL" : "CLASS";
}

export function mayStartWith(
  mine: Place,
  theirs: Pick<Place, "role" | "class_id" | "org_id">,
  settings: Partial<MessagingSettings>,
): boolean {
  const isSameClass = mine.class_id !== null && mine.class_id === theirs.class_id;
  const isSameSchool = mine.org_id !== null && mine.org_id === theirs.org_id;
  if (!isSameClass && !isSameSchool) return false;
  const reach = reachOf(mine, theirs.role, settings);
  const isAnywhere = reach === "ALL" && !(mine.is_invited && !isStaffPlace(theirs));
  return isAnywhere || (reach !== undefined && isSameClass);
}

/** One's own classes, and for administrators all of the school, can always be told something. */
export function mayAnnounceTo(mine: Place, theirs: Pick<Place, "class_id" | "org_id">): boolean {
  return mine.role === "ADMIN"
    ? mine.org_id !== null && mine.org_id === theirs.org_id
    : mine.role === "TEACHER" && mine.class_id !== null && mine.class_id === theirs.class_id;
}
