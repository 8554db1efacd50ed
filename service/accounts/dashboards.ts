/*
 * Answers the first request of each role's console with one object that holds what its screens
 * need. A handler lets allow decide whether the session may have that dashboard, and then merges
 * two shared parts with the fields of the role. The common part needs neither a person nor an
 * organisation, so a class's device gets it too, while the personal part reads settings and hints
 * of the person in the session. Roles are looked up for the person at each request, so somebody
 * with two roles can load both dashboards with the same session.
 */
import type {
  ClassDashboard,
  OrgAdminDashboard,
  ParentDashboard,
  StudentDashboard,
  TeacherDashboard,
} from "../../src/core/records/dashboard";
import { givenConsents, missingConsents } from "./consents";
import { accountSettingsPermissions } from "./settings_permissions";
import { writableAudiences } from "../activities/publishing";
import { CREATION_LIMITS } from "../../src/core/records/creation_limits";
import { featureFlags } from "../core/feature_flags";
import type { ApiRequest } from "../http/api";
import { allow, type Actor, type PersonSession, type Session } from "../rights";
import { classSettings } from "../people/class_settings";
import { joinAwaitingClasses } from "../people/google_roster";
import { presentAuthUser } from "../people/present_account";
import { belongsToSchool } from "../people/listed_teachers";
import { presentClass } from "../people/present_class";
import { list } from "../http/record_list";
import { rolesOf, taughtSchools } from "../people/roles";
import { classRow, personRow } from "../people/rows";
import { schoolOfTeacher } from "../people/school_records";
import { presentOrgSummary } from "../people/school_settings";
import { schoolSettings } from "../people/school_settings";
import type { Service } from "../service";
import { seenHints } from "../people/hints";
import { parentCounts, studentCounts, teacherCounts } from "../notifications/notification_counts";

/** Each role has a dashboard: what the console needs to know before it shows that role's screens. */

export function parentDashboard(request: ApiRequest<PersonSession>): ParentDashboard {
  const { service, db, session } = request;
  allow(rolesOf(db, session.personId).includes("parent"));
  return {
    ...common(service, session.personId),
    ...personal(service, session),
    parent: presentAuthUser(service, session.personId, session),
    parent_notification_count: parentCounts(db, session.personId),
  };
}

export function teacherDashboard(request: ApiRequest<PersonSession>): TeacherDashboard {
  const { service, db, session } = request;
  const { personId } = session;
  // Roles come from the database and not from the session, so a role that has been taken away
  // counts from the next request on.
  allow(rolesOf(db, personId).includes("teacher"));
  const schools = taughtSchools(db, personId);
  const has_sent_invites = db.has("SELECT 1 FROM teacher_invite WHERE inviter_id = @personId", { personId });
  // A teacher without a school still gets an answer: schools[0]?.org_id is undefined, teaches_orgs
  // is an empty list, and every() is true for no schools, which permits codes for home. With two
  // schools of which one forbids these codes the result is false, since a single refusal decides.
  // In teaches_orgs, is_own tells schools where the teacher belongs from those where they merely
  // teach.
  return {
    ...common(service, personId, schools[0]?.org_id),
    ...personal(service, session),
    teacher: { ...presentAuthUser(service, personId, session), has_sent_invites },
    teacher_notification_count: teacherCounts(db, personId),
    can_generate_home_student_login_codes: schools.every(
      (school) => schoolSettings(school).allow_home_student_login_code_generation,
    ),
    current_school: schoolOfTeacher(db, personRow(db, personId)!),
    teaches_orgs: list(
      schools.map((school) => ({
        ...presentOrgSummary(school),
        is_own: belongsToSchool(db, personId, school.org_id),
      })),
    ),
    writable_prompt_library_audiences: list(writableAudiences(service, personId)),
    data_protections: missingConsents(service, "teacher", givenConsents(db, personId)),
  };
}

/** For students with an account of their own and for those who picked their name on the class's device. */
export function studentDashboard(request: ApiRequest<Actor>): StudentDashboard {
  const { service, db, session } = request;
  const { personId } = session;
  const { email, email_verified } = personRow(db, personId)!;
  // A teacher may have imported their course since they signed in.
  if (session.method === "google" && email && email_verified) joinAwaitingClasses(service, personId, email);
  // Has to follow joinAwaitingClasses, because attends_ids below must already contain the classes
  // that were joined a moment ago.
  const user = presentAuthUser(service, personId, session);
  // Whoever picked a name on the class's device needs no role of their own; any other session must
  // be a student's.
  allow(session.kind === "class" || user.roles!.includes("student"));
  // The device's class wins, even if the student attends several. An account of one's own takes
  // the first attended class, and has undefined here if there is none; then row is undefined as
  // well, the flags get no organisation and the class settings are read from "{}".
  const classId = session.kind === "class" ? session.classId : user.attends_ids![0];
  const row = classId ? classRow(db, classId) : undefined;
  return {
    ...common(service, personId, row?.org_id),
    ...personal(service, session),
    student: user,
    student_notification_count: studentCounts(service, session),
    student_sign_in_mode_v2: classSettings(row?.settings ?? "{}").student_sign_in_mode_v2,
  };
}

/** For a device on which no student has picked their name. */
export function classDashboard({ service, db, session }: ApiRequest<Session>): ClassDashboard {
  // The route lets in every kind of signed-in session, so this check is what keeps people's own
  // sessions out. It also narrows the type, without which session.classId couldn't be read.
  allow(session.kind === "class");
  const row = classRow(db, session.classId)!;
  return { ...common(service, undefined, row.org_id), class: presentClass(service, row, session) };
}

export function orgAdminDashboard(request: ApiRequest<PersonSession>): OrgAdminDashboard {
  const { service, db, session } = request;
  const { personId } = session;
  // Comes before the check because the roles that the check looks at are part of this record.
  const user = presentAuthUser(service, personId, session);
  allow(user.roles!.includes("org_admin") || user.roles!.includes("district_admin"));
  return {
    ...common(service, personId, user.org_admin_org_ids![0]),
    ...personal(service, session),
    org_admin: user,
    can_generate_home_student_login_codes: true,
    data_protections: missingConsents(service, "org_admin", givenConsents(db, personId)),
  };
}

/**
 * The organisation may be missing in two ways, as null from a class's row or as undefined when
 * there is no class; both reach featureFlags as undefined.
 */
function common(service: Service, personId?: string, orgId?: string | null) {
  return {
    server_urls: { temp_video_url: `${service.filesOrigin}/files/` },
    object_creation_limits: CREATION_LIMITS,
    feature_flags: featureFlags(service, personId, orgId ?? undefined),
  };
}

/**
 * The order of the spreads matters: on a class's device the later "hidden" replaces what
 * accountSettingsPermissions said, so an email that was "editable" ends as "hidden". For other
 * sessions the condition is false, and spreading false adds nothing.
 */
function personal({ db }: Service, { kind, personId, method }: Actor) {
  return {
    is_single_use: method === "single_use",
    permissions: {},
    account_settings_config: {
      ...accountSettingsPermissions(db, personId),
      // On the device of a class anybody can pick a name.
      ...(kind === "class" && ({ email: "hidden", archive_download: "hidden" } as const)),
    },
    nux_flags: seenHints(db, personId),
  };
}
