import { action, observable } from "mobx";
import { accountStore } from "../../core/account/account_store";
import type { ClassSummary } from "../../core/records/account";
import type { AccountSettingsPermissions } from "../../core/records/dashboard";
import type { SchoolRecord, TaughtSchool } from "../../core/records/school";
import { badgeCountsService } from "../navigation/badge_counts_service";

/** What the console learns about an account while it is signed in, mostly from the dashboard of its role. */
export interface AccountSession {
  /** Whose dashboard the fields come from: they tell nothing about another role or student. */
  dashboardOwner: string | null;

  accountSettingsPermissions: AccountSettingsPermissions | null;
  /** How the students of the class sign in. */
  signInMode: string | undefined;

  teacherOnboardingInfo: { video_src: string; poster_src: string } | null;
  canGenerateHomeStudentLoginCodes: boolean;
  currentSchool: SchoolRecord | null;
  teachesOrgs: readonly TaughtSchool[];
  /** Where the teacher may publish activities; null before their dashboard has come. */
  writableLibraryAudiences: readonly string[] | null;

  /** Hints that the service knows to be seen. */
  seenFeatureNux: readonly string[] | null;
  /** Hints that were put away since the sign-in. */
  hiddenHints: readonly string[] | null;

  loggedInWithClever: boolean;
  loggedInWithClasslink: boolean;
  /** Set by the screens for sign-up: a new account needs no guide through what is new. */
  isNewTeacherAccount: boolean;
  /** The activity that they have signed up with is in their library now. */
  hasSavedSignupActivity: boolean;

  /** The class on show, which the side menu marks. */
  currentMenuItem: ClassSummary | null;
}

const NOTHING_YET: AccountSession = {
  dashboardOwner: null,
  accountSettingsPermissions: null,
  signInMode: undefined,
  teacherOnboardingInfo: null,
  canGenerateHomeStudentLoginCodes: false,
  currentSchool: null,
  teachesOrgs: [],
  writableLibraryAudiences: null,
  seenFeatureNux: null,
  hiddenHints: null,
  loggedInWithClever: false,
  loggedInWithClasslink: false,
  isNewTeacherAccount: false,
  hasSavedSignupActivity: false,
  currentMenuItem: null,
};

/** To be read; `changeSession` writes it. It begins anew with each account. */
export const accountSession: Readonly<AccountSession> = observable({ ...NOTHING_YET }, undefined, {
  deep: false,
});

export const changeSession = action((changes: Partial<AccountSession>): void => {
  Object.assign(accountSession, changes);
});

export const forgetSession = (): void => changeSession(NOTHING_YET);

/** Teachers without a school find a badge where they choose one. */
export function setCurrentSchool(currentSchool: SchoolRecord | null): void {
  changeSession({ currentSchool });
  badgeCountsService.setSchoolBadge(!currentSchool);
}

/** Signed in with a class code, on a device of their own. */
export function isOneToOneCodeSignInStudent(): boolean {
  return accountStore.currentRole === "student" && accountSession.signInMode === "class_code_single_student";
}
