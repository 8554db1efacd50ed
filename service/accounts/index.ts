/*
 * Connects the paths of the accounts area with their handlers and registers the schema and demo
 * data that belong to it. Each route names a guard between path and handler, and the guard settles
 * which kind of session the handler can count on. Finer questions, such as whether the person has
 * a certain role, are left to the handlers. Most handlers come from neighbouring modules, and the
 * few written inline are short enough to need no module of their own.
 */
import { list } from "../http/record_list";
import { addSeenHint } from "../people/hints";
import { THEMES } from "../people/themes";
import { actor, anyone, owner, person, signedIn } from "../rights";
import type { Subsystem } from "../subsystem";
import { profile } from "./account_profile";
import { accountSessions, endOneSession, endOtherSessions } from "./account_sessions";
import {
  applicationDates,
  applicationStart,
  checkQualification,
  completeCourse,
  courseInfo,
  saveApplication,
} from "./ambassadors";
import { downloadZip, familyExports, teacherExports } from "./archives";
import {
  joinClass,
  shownClassCode,
  shownJoinCode,
  signInWithScannedCode,
  signInWithTypedCode,
} from "./class_sign_in";
import { classPoster } from "./class_poster";
import { requiredConsents } from "./consents";
import {
  classDashboard,
  orgAdminDashboard,
  parentDashboard,
  studentDashboard,
  teacherDashboard,
} from "./dashboards";
import { makeDemoAccounts } from "./demo";
import { signInWithGoogle, signInWithRoster } from "./outside_sign_in";
import { signInWithPassword } from "./password_sign_in";
import { deleteOfficeHours, updateOfficeHours } from "./office_hours";
import {
  activateAccount,
  changeForgottenPassword,
  mailPasswordLink,
  passwordTokenValidity,
  updatePassword,
} from "./passwords";
import { updateEmail } from "./email_address";
import { setProfilePhoto, uploadPhoto } from "./profile_photos";
import { deleteAccount, describeDeletion, requestDeletion } from "./removal";
import { scanClassCode, scanQrCode } from "./scanned_codes";
import { accountInfo, updatePushSettings, updateSettings } from "./settings";
import { createOrgAdmin, createParent, createStudent, createTeacher } from "./sign_up";
import { inviteInfo, registerInviteClick } from "./teacher_invites";
import { linkTelevision } from "./television";
import { confirmFactor, disableFactor, mailSetupCode, offerAppSecret, twoFactorSettings } from "./two_factor";
import { unsubscribe } from "./unsubscribe";
import { suggestSchools, verifyAccount, verifyEmail } from "./verification";

/** Visits through the links of mails. */
const KEPT_CLICKS = 100_000;

/**
 * The schema is located relative to this module, so it is found whatever directory the process was
 * started in.
 */
export const accounts: Subsystem = {
  schema: new URL("schema.sql", import.meta.url),
  makeDemoData: makeDemoAccounts,

  addRoutes(api) {
    // Ways in
    api.post("/api/auth/login", anyone, signInWithPassword);
    // A typed and a scanned code have separate handlers, and neither asks for a session, since
    // signing in is what they are for.
    api.post("/api/auth/join_class/class_code", anyone, signInWithTypedCode);
    api.post("/api/auth/join_class/qr_code", anyone, signInWithScannedCode);
    api.post("/api/auth/google_auth_login_v3", anyone, signInWithGoogle);
    // signInWithRoster is called at once, while routes are being added, and returns the handler
    // for one provider. Both rosters thus share their code and differ only in the name given here.
    api.post("/api/auth/clever", anyone, signInWithRoster("clever"));
    api.post("/api/auth/classlink", anyone, signInWithRoster("classlink"));
    // The list of scanners is read when a request arrives and not when the route is added.
    // Scanners pushed after this line, such as the next one, therefore take part too.
    api.get("/api/qr_code/scan", anyone, (request) => scanQrCode(request, api.scanners));
    api.scanners.push(scanClassCode);
    api.post("/api/class/join_class", owner, joinClass);
    api.get("/api/class/new_short_code_v2", person, shownClassCode);
    api.get("/api/class/join_code_v2", person, shownJoinCode);
    api.open("/api/class/download_rozoruviv_printable", person, classPoster);

    // New accounts
    api.post("/api/person/teacher/create", anyone, createTeacher);
    api.post("/api/person/student/create", anyone, createStudent);
    api.post("/api/person/parent/create", anyone, createParent);
    api.post("/api/person/org_admin/create", anyone, createOrgAdmin);
    // Open to anyone because the consents are needed before an account exists. The role may be
    // left out, in which case requiredConsents gets undefined.
    api.get("/api/app/data_protection", anyone, ({ service, parameters }) => ({
      data_protections: requiredConsents(service, parameters.optionalText("role")),
    }));
    api.get("/api/invite/teacher/create_account/get_info", anyone, inviteInfo);
    api.post("/api/invite/teacher/register_click", anyone, registerInviteClick);

    // Links in mails
    api.post("/api/auth/reset_password", anyone, mailPasswordLink);
    api.post("/api/auth/validate_password_token", anyone, passwordTokenValidity);
    api.post("/api/auth/change_password", anyone, changeForgottenPassword);
    api.post("/api/auth/activate_org_account", anyone, activateAccount);
    api.post("/api/person/verify_email", anyone, verifyEmail);
    api.post("/api/person/verify_account", anyone, verifyAccount);
    api.get("/api/school/suggestions", anyone, suggestSchools);
    api.post("/api/auth/validate_delete_token", anyone, describeDeletion);
    api.post("/api/person/delete_account", anyone, deleteAccount);
    api.post("/api/person/unsubscribe", anyone, unsubscribe);

    // Works with and without a session: personId is undefined for a visitor who isn't signed in,
    // and the click is recorded all the same. The text comes from the request, so its length is
    // limited; of 620 characters the first 500 are kept.
    api.post("/api/email/click", anyone, ({ db, service, parameters, session }) => {
      db.run(
        "INSERT INTO email_click (person_id, click_info, create_date) VALUES (@personId, @clickInfo, @now)",
        {
          personId: session?.personId,
          clickInfo: parameters.text("click_info").slice(0, 500),
          now: service.now(),
        },
      );
      // Runs after the insert, so that the new click counts towards the limit. In the other order
      // the table could stay one row above KEPT_CLICKS.
      db.keepNewest("email_click", KEPT_CLICKS);
    });

    // What each role begins with
    api.get("/api/person/parent/dashboard_v3", person, parentDashboard);
    // The person guard only ensures a session of somebody's own. That this person teaches is
    // checked in teacherDashboard, so a parent gets past the guard and is refused there.
    api.get("/api/person/teacher/get_dashboard_info_v3", person, teacherDashboard);
    // The guard is actor and not person, because students who picked their name on the class's
    // device use this dashboard too. With person they would be turned away before the handler
    // could treat their session separately.
    api.get("/api/person/student/get_dashboard_info_v3", actor, studentDashboard);
    // Needs signedIn, the guard that also admits a device on which nobody has picked a name. A
    // session without a person would fit neither person nor actor.
    api.get("/api/class/get_dashboard_info", signedIn, classDashboard);
    api.get("/api/person/org_admin/get_dashboard_info", person, orgAdminDashboard);
    api.get("/api/person/profile", signedIn, profile);
    // Both paths lead to the same handler, so a change to addSeenHint affects feature hints and
    // welcome messages alike.
    api.post("/api/person/add_seen_feature_nux", actor, addSeenHint);
    api.post("/api/person/add_seen_welcome_message_nux", actor, addSeenHint);
    // The themes are the same for everybody, so the handler ignores the request and the guard
    // alone decides who sees them.
    api.get("/api/app/themes", signedIn, () => list(THEMES));

    // The account's own settings
    api.post("/api/person/upload_profile_photo", actor, uploadPhoto);
    api.post("/api/person/set_profile_photo", actor, setProfilePhoto);
    api.get("/api/person/info_v2", person, accountInfo);
    api.post("/api/person/update_settings", person, updateSettings);
    // Open to every actor, unlike update_settings above, so a student on a class's device reaches
    // this handler but not that one.
    api.post("/api/person/update_push_notification_settings", actor, updatePushSettings);
    api.post("/api/person/update_office_hours", person, updateOfficeHours);
    api.post("/api/person/delete_office_hours", person, deleteOfficeHours);
    api.post("/api/person/update_password", person, updatePassword);
    // A session isn't enough to change the address: updateEmail passes the optional password to
    // confirmPassword before it changes anything.
    api.post("/api/person/update_email", person, updateEmail);
    api.post("/api/person/request_delete_account", person, requestDeletion);
    api.get("/api/person/2fa_settings", person, twoFactorSettings);
    api.get("/api/person/get_two_factor_qr_code", person, offerAppSecret);
    // Registered with getOnce, whereas the reads around it use get. Keep the difference when
    // moving or copying this route.
    api.getOnce("/api/person/get_two_factor_email", person, mailSetupCode);
    api.post("/api/person/verify_two_factor_authentication_code", person, confirmFactor);
    api.post("/api/person/disable_two_factor_authentication", person, disableFactor);
    api.get("/api/sessions", person, accountSessions);
    api.post("/api/sessions/delete", person, endOneSession);
    api.post("/api/sessions/delete_others", person, endOtherSessions);
    api.post("/api/tv/auth/link_account_code", person, linkTelevision);
    // This path and the next end alike but have different handlers, chosen by the role in the
    // middle of the path.
    api.get("/api/person/teacher/get_student_class_ids", person, teacherExports);
    api.get("/api/person/parent/get_student_class_ids", person, familyExports);
    api.get("/api/export/download_zip", person, downloadZip);

    // Ambassadors
    api.get("/api/ambassador/check_if_application_available", anyone, applicationDates);
    api.get("/api/ambassador/check_can_start_application", person, applicationStart);
    api.post("/api/ambassador/check_ambassador_qualifications", person, checkQualification);
    api.post("/api/ambassador/save_ambassador_application", person, saveApplication);
    api.post("/api/person/versal_session_and_course_info", person, courseInfo);
    api.post("/api/person/process_courses_completion", person, completeCourse);
  },
};
