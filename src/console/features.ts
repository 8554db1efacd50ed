import type { ComponentType, FunctionComponent } from "react";
import type { FeatureFlagKey } from "../core/flags/feature_flags";
import type { Role, RoleName } from "../core/records/account";
import type { Activity } from "../core/records/activity";
import type { DataProtections } from "../core/records/dashboard";
import type { StudentRecord } from "../core/records/class_info";
import type { OrgSummary, SchoolRecord } from "../core/records/school";
import type { OpenDialog } from "../design/dialogs/open_dialog";
import type { TeacherSettings } from "./account/teacher_settings";

/** What callers may do with a dialog whose feature they don't know. */
type Opened<Result = unknown> = Pick<
  OpenDialog<Result>,
  "result" | "closed" | "isTakenAway" | "dismiss" | "takeAway"
>;

/**
 * What truly belongs to a feature, and is asked for by the console or by features below it, which don't know it. All else
 * is taken from the `index.ts` of a feature.
 */
interface Features {
  /* Accounts */
  /** What stands before routes. Resolves when one may open; otherwise it rejects and has moved the user on. */
  authCheckService: {
    checkAuth(requireLogin: boolean, allowedRoles?: RoleName[]): Promise<void>;
    checkActivityLibraryAuth(): Promise<void>;
    checkFeatureFlag(flag: FeatureFlagKey): Promise<unknown>;
    checkClass(classId?: string, isForFamilies?: boolean): Promise<void>;
  };
  /** Finishes a sign-in with the code that the provider gave. */
  authService: Record<"handleClasslinkAuthOnMobile" | "handleCleverAuthOnMobile", (code: string) => unknown>;
  /** Fills the window while the page becomes that of another role or account. */
  AccountRedirectScreen: ComponentType<{
    modalOpen: boolean;
    profilePhotoUrl?: string;
    displayName?: string;
    role?: Role;
    className?: string;
    classIconUrl?: string;
  }>;
  /** Its steps about classes. */
  accountSteps: Record<
    "archivedClasses" | "currentClasses" | "addClasses" | "teacherRemoved",
    FunctionComponent<{ settings: TeacherSettings }>
  >;
  /** One's own, opened at a step. */
  openAccountSettingsModal(inputs?: { page?: string }): Opened;
  openDataProtectionOnCreateAccountModal(requirements: {
    [Consent in keyof DataProtections]?: true;
  }): Opened<string>;
  openDebugSettingsModal(): Opened;
  openDevicePrintoutModal(): Opened;
  openSelectASchoolModal(inputs: {
    schools: readonly OrgSummary[];
    isAccepted: (orgId: string) => boolean;
  }): Opened<string>;
  openStudentPicker(inputs: { classId: string }): Opened<StudentRecord>;

  /* Journal */
  unfinishedPosts: {
    watchAccounts(): void;
    offer(): void;
    isAnswered(): Promise<boolean>;
  };
  /** The post that is being changed, and the feed from which that began. */
  feedStateService: { readonly editingItemId: string | null; readonly feedPath: string | null };
  openScannedPost(post: object): void;

  /* Classes */
  openManageClassModal(startState?: string, classId?: string): Opened;
  openNewClassModal(leadsToLibrary?: boolean): Opened;
  openNewFamilyModal(): Opened;
  openJoinClassModal(): Opened;
  openAddChildModal(): Opened;
  openConnectBlogModal(subdomain: string, requirePassword: boolean, blog: object): Promise<void>;

  /* Messaging */
  MessagingButton: ComponentType;
  /** Begins a message to a student or their family, where one may write to them. */
  MessagesShortcut: ComponentType<{
    classId: string;
    studentId: string;
    studentName: string;
    /** For a student without a family. */
    onInviteFamily: () => void;
    className?: string;
  }>;

  /* Schools */
  /** Somebody new at the school. Closes with them. */
  openAddTeacher(orgId: string, skipsClasses: boolean): Opened<{ person_id: string }>;
  openSchoolSelectionModal(source?: string, currentSchool?: SchoolRecord | null): Opened;

  /* Activities */
  /** What another teacher has shared, on a small card. */
  SharedActivity: ComponentType<{ activity: Activity }>;
  /** All that a class has answered. */
  openActivityResponses(inputs: { activity: Activity }): void;
  /** To read only. */
  openActivityViewModal(inputs: { activity: Activity; disableClickEvent?: boolean }): void;
  /** Opens the activity of a scanned code in the way of the current role. */
  openScannedActivity(link: object): void;

  /* Canvas and media */
  /** Says why a camera or microphone doesn't start. */
  showMediaStartErrorAlert(error: unknown, devices: { video?: boolean }): Promise<void>;
}

export const features = {} as Features;

/** Before the console starts. */
export function connectFeatures(own: Features): void {
  Object.assign(features, own);
}
