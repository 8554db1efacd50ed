import type { FeatureFlags } from "../../core/flags/feature_flags";
import { flagStore } from "../../core/flags/flag_store";
import { runInAction } from "mobx";
import { callbacksService } from "../../core/callbacks/callbacks_service";
import type { Role } from "../../core/records/account";
import type {
  ClassDashboard,
  OrgAdminDashboard,
  ParentDashboard,
  StudentDashboard,
  TeacherDashboard,
} from "../../core/records/dashboard";
import { setObjectCreationLimits } from "../constants/creation_limits";
import { badgeCountsService } from "../navigation/badge_counts_service";
import { AccountServiceEvents } from "./account_events";
import { accountService } from "./account_service";
import type { AccountSession } from "./account_session";
import { requireDataProtectionConsent } from "./data_protection";

/** The reply of any role's dashboard: each has only some of the fields. */
export type DashboardInfo = Partial<
  ParentDashboard & TeacherDashboard & StudentDashboard & ClassDashboard & OrgAdminDashboard
>;

/** A device that a whole class shares has a dashboard of its own. */
export type DashboardKind = Role | "class";

type Step = (reply: DashboardInfo, session: AccountSession) => void;

const userInfo: Step = (reply) => {
  const user = reply.parent ?? reply.teacher ?? reply.student ?? reply.org_admin ?? reply.class;
  callbacksService.notify(AccountServiceEvents.USER_INFO_CHANGED, user);
};
const singleUse: Step = ({ is_single_use }, session) => {
  session.singleUse = is_single_use ?? false;
};
const permissions: Step = (reply, session) => {
  session.permissions = reply.permissions ?? null;
  session.accountSettingsPermissions = reply.account_settings_config ?? null;
};
const urls: Step = ({ server_urls }, session) => {
  session.serverUrls = server_urls ?? {};
};
const limits: Step = ({ object_creation_limits }, session) => {
  session.accountCreationLimits = object_creation_limits ?? null;
  setObjectCreationLimits(object_creation_limits);
};
const flags: Step = ({ feature_flags }) => {
  flagStore.take(feature_flags as FeatureFlags);
};
const hints: Step = ({ nux_flags }, session) => {
  if (nux_flags) session.seenFeatureNux = nux_flags;
};
const signInMode: Step = ({ student_sign_in_mode_v2 }, session) => {
  session.signInMode = student_sign_in_mode_v2;
};
const onboarding: Step = ({ teacher_onboarding_info }, session) => {
  session.teacherOnboardingInfo = teacher_onboarding_info ?? null;
};
const homeCodes: Step = ({ can_generate_home_student_login_codes }, session) => {
  session.canGenerateHomeStudentLoginCodes = can_generate_home_student_login_codes ?? false;
};
const school: Step = ({ current_school }) => accountService.setCurrentSchool(current_school ?? null);
const taughtSchools: Step = ({ teaches_orgs }, session) => {
  if (teaches_orgs) session.teachesOrgs = teaches_orgs.objects;
};
const audiences: Step = ({ writable_prompt_library_audiences }, session) => {
  session.writableLibraryAudiences = writable_prompt_library_audiences?.objects ?? null;
};
const badges: Step = (reply) => {
  const { currentRole } = accountService;
  const counts =
    reply.parent_notification_count ?? reply.teacher_notification_count ?? reply.student_notification_count;
  if (counts && currentRole) badgeCountsService.setBadgeCounts(counts, currentRole);
};
/** Rarely offered, so it comes in a script of its own. */
const invitation: Step = ({ teacher }) => {
  const offer = flagStore.value("teacher-invite-banner-in-school-selection");
  if (!teacher || teacher.has_sent_invites || !offer || offer === "OFF") return;
  void import("../navigation/invite_badge").then(({ showInviteBadge }) => showInviteBadge(teacher.person_id));
};
/** The person is asked while the rest goes on. */
const consent =
  (role: "teacher" | "org_admin"): Step =>
  ({ data_protections }) => {
    if (data_protections?.tos_and_privacy_policy) void requireDataProtectionConsent(data_protections, role);
  };

/** Whoever is told on the way finds what stands before. */
const STEPS: Record<DashboardKind, Step[]> = {
  parent: [singleUse, userInfo, permissions, urls, limits, hints, flags, badges],
  teacher: [
    ...[singleUse, userInfo, permissions, onboarding, homeCodes, urls, limits, school, taughtSchools, flags],
    ...[audiences, consent("teacher"), hints, badges, invitation],
  ],
  student: [signInMode, singleUse, userInfo, permissions, urls, limits, flags, hints, badges],
  class: [userInfo, urls, limits, flags],
  org_admin: [
    ...[consent("org_admin"), singleUse, userInfo, permissions, homeCodes, urls, limits, hints, flags],
  ],
};

export function applyDashboard(kind: DashboardKind, reply: DashboardInfo, session: AccountSession): void {
  runInAction(() => {
    for (const step of STEPS[kind]) step(reply, session);
  });
}
