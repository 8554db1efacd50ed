/*
 * Turns one dashboard reply into changes of the stores: session fields, creation limits, feature
 * flags and badge counts. Each small step reads its own fields of the reply and writes them to one
 * place, and a table lists the steps for each kind of dashboard in the order they run.
 * `loadDashboard` hands over a reply only after checking that the same account and role are still
 * current, so the steps don't check that again.
 */
import { runInAction } from "mobx";
import { accountStore } from "../../core/account/account_store";
import type { FeatureFlags } from "../../core/flags/feature_flags";
import { flagStore } from "../../core/flags/flag_store";
import type { Role } from "../../core/records/account";
import type {
  ClassDashboard,
  OrgAdminDashboard,
  ParentDashboard,
  StudentDashboard,
  TeacherDashboard,
} from "../../core/records/dashboard";
import { setCreationLimits } from "../constants/creation_limits";
import { badgeCountsService } from "../navigation/badge_counts_service";
import { changeSession, setCurrentSchool } from "./account_session";
import { requireDataProtectionConsent } from "./data_protection";

/** The reply of any role's dashboard: each has only some of the fields. */
export type DashboardInfo = Partial<
  ParentDashboard & TeacherDashboard & StudentDashboard & ClassDashboard & OrgAdminDashboard
>;

/** A device that a whole class shares has a dashboard of its own. */
export type DashboardKind = Role | "class";

type Step = (reply: DashboardInfo) => void;

const permissions: Step = ({ account_settings_config }) => {
  changeSession({ accountSettingsPermissions: account_settings_config ?? null });
};
const limits: Step = ({ object_creation_limits }) => {
  setCreationLimits(object_creation_limits);
};
const flags: Step = ({ feature_flags }) => {
  flagStore.take(feature_flags as FeatureFlags);
};
/**
 * A reply without `nux_flags` keeps the list that the sign-in took from the person's own record;
 * writing null here would bring seen hints back.
 */
const hints: Step = ({ nux_flags }) => {
  if (nux_flags) changeSession({ seenFeatureNux: nux_flags });
};
const signInMode: Step = ({ student_sign_in_mode_v2 }) => {
  changeSession({ signInMode: student_sign_in_mode_v2 });
};
const onboarding: Step = ({ teacher_onboarding_info }) => {
  changeSession({ teacherOnboardingInfo: teacher_onboarding_info ?? null });
};
const homeCodes: Step = ({ can_generate_home_student_login_codes }) => {
  changeSession({ canGenerateHomeStudentLoginCodes: can_generate_home_student_login_codes ?? false });
};
/**
 * No school becomes null, which also switches the school badge on through `setCurrentSchool`.
 */
const school: Step = ({ current_school }) => setCurrentSchool(current_school ?? null);
const taughtSchools: Step = ({ teaches_orgs }) => {
  if (teaches_orgs) changeSession({ teachesOrgs: teaches_orgs.objects });
};
/**
 * A missing list becomes null, not an empty array: null means unknown, while an empty one would
 * mean that the teacher may publish nowhere.
 */
const audiences: Step = ({ writable_prompt_library_audiences }) => {
  changeSession({ writableLibraryAudiences: writable_prompt_library_audiences?.objects ?? null });
};
const badges: Step = (reply) => {
  const { currentRole } = accountStore;
  // The first count present wins; `??` passes over only null and undefined.
  const counts =
    reply.parent_notification_count ?? reply.teacher_notification_count ?? reply.student_notification_count;
  if (counts && currentRole) badgeCountsService.setBadgeCounts(counts, currentRole);
};
/** Rarely offered, so it comes in a script of its own. */
const invitation: Step = ({ teacher }) => {
  // Reads the flags that this same reply brought, so `flags` has to stand earlier in the list.
  const offer = flagStore.value("teacher-invite-banner-in-school-selection");
  if (!teacher || teacher.has_sent_invites || !offer || offer === "OFF") return;
  void import("../navigation/invite_badge").then(({ showInviteBadge }) => showInviteBadge(teacher.person_id));
};
/** The person is asked while the rest goes on. */
const consent =
  (role: "teacher" | "org_admin"): Step =>
  ({ data_protections }) => {
    // Not awaited, because the steps run synchronously inside one action.
    if (data_protections?.tos_and_privacy_policy) void requireDataProtectionConsent(data_protections, role);
  };

/** Whoever is told on the way finds what stands before. */
const STEPS: Record<DashboardKind, Step[]> = {
  parent: [permissions, limits, hints, flags, badges],
  teacher: [
    ...[permissions, onboarding, homeCodes, limits, school, taughtSchools, flags],
    ...[audiences, consent("teacher"), hints, badges, invitation],
  ],
  student: [signInMode, permissions, limits, flags, hints, badges],
  class: [limits, flags],
  org_admin: [...[consent("org_admin"), permissions, homeCodes, limits, hints, flags]],
};

export function applyDashboard(kind: DashboardKind, reply: DashboardInfo): void {
  // One action for all steps: MobX reactions wait until the last step is through and never see
  // half a dashboard. If a step throws, the later ones don't run, and what was already written
  // stays.
  runInAction(() => {
    for (const step of STEPS[kind]) step(reply);
  });
}
