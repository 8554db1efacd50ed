import { observable, observableRef } from "mobx";
import type { ClassSummary } from "../../core/records/account";
import type { AccountSettingsPermissions, ObjectCreationLimits } from "../../core/records/dashboard";
import type { OrgSummary, SchoolRecord } from "../../core/records/school";

/** An activity that somebody was shown before they had an account: their first class offers it. */
export interface SignupPromptInfo {
  promptId?: string;
  shareToken?: string;
  showPromptBanner?: boolean;
}

/**
 * What the console learns about an account while it is signed in, mostly from the dashboard of its role. The next
 * account gets a new one, so that replies which come late change nothing for it.
 */
export class AccountSession {
  /** Whose dashboard the fields come from: they tell nothing about another role or student. */
  @observable accessor dashboardOwner: string | null = null;

  @observableRef accessor permissions: Record<string, unknown> | null = null;
  @observableRef accessor accountSettingsPermissions: AccountSettingsPermissions | null = null;
  @observableRef accessor accountCreationLimits: ObjectCreationLimits | null = null;
  @observableRef accessor serverUrls: { temp_video_url?: string } = {};
  /** The sign-in ends with the visit. */
  @observable accessor singleUse = false;
  /** How the students of the class sign in. */
  @observable accessor signInMode: string | undefined;

  @observableRef accessor teacherOnboardingInfo: { video_src: string; poster_src: string } | null = null;
  @observable accessor canGenerateHomeStudentLoginCodes = false;
  @observableRef accessor currentSchool: SchoolRecord | null = null;
  @observableRef accessor teachesOrgs: readonly OrgSummary[] = [];
  @observableRef accessor writableLibraryAudiences: readonly string[] | null = null;

  /** Hints that the service knows to be seen. */
  @observableRef accessor seenFeatureNux: readonly string[] | null = null;
  /** Hints that were put away since the sign-in. */
  @observableRef accessor hiddenHints: readonly string[] | null = null;

  @observable accessor loggedInWithClever = false;
  @observable accessor loggedInWithClasslink = false;
  @observable accessor loggedInWithLTI = false;
  @observable accessor isNewTeacherAccount = false;
  @observable accessor isNewFamilyAccount = false;
  readonly signupPromptInfo: SignupPromptInfo = observable({});

  /** The class on show, which the side menu marks. */
  @observableRef accessor currentMenuItem: ClassSummary | null = null;
  /** Whom a family member is looking at. */
  @observableRef accessor currentChild: { person_id?: string } = {};
}
