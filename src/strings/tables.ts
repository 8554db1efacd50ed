import common from "./en/common.json";
import nativeError from "./en/nativeError.json";
import signIn from "./en/signIn.json";

/**
 * What a first screen needs comes with the first script. The tables of `en/index.ts` follow in one more, and those of
 * `en/schools.ts`, half of all texts, when somebody writes messages or runs a school.
 */
export const firstTables = { common, nativeError, signIn };

type SchoolTables = typeof import("./en/schools");
type Tables = typeof firstTables & typeof import("./en") & SchoolTables;

export const schoolTables: Readonly<Record<keyof SchoolTables, true>> = {
  addStudentsSchoolDirectory: true,
  adminBulkEditAmbassador: true,
  bulkArchiveClasses: true,
  bulkArchiveStudents: true,
  bulkFamilyInvites: true,
  bulkUpdate: true,
  countries: true,
  districtDashboard: true,
  districtUserLookup: true,
  districtWideSettings: true,
  ltiIntegration: true,
  manageOrg: true,
  manageTeachers: true,
  messaging: true,
  rosterSyncDashboard: true,
  schoolMessagingSettings: true,
  teacherOfficeHours: true,
};

/** The name of a string table. */
export type I18nNamespace = keyof Tables;

/** `count` chooses among the forms of a plural, so their endings are no part of the key. */
type WithoutPluralForm<K extends string> = K extends `${infer Base}_${"zero" | "one" | "other"}` ? Base : K;

type KeysOf<T> = {
  [K in keyof T & string]: T[K] extends string | string[] ? WithoutPluralForm<K> : `${K}.${KeysOf<T[K]>}`;
}[keyof T & string];

/** The address of a text: "table:group.name". */
export type TextKey = { [N in I18nNamespace]: `${N}:${KeysOf<Tables[N]>}` }[I18nNamespace];
