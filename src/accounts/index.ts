// It only passes on what other files make: then whoever takes light things from here loads nothing else. The bundler
// counts on it (scripts/treeshake.ts).

export { openAccountSettingsModal, openStudentPicker } from "./dialogs";
export { introduceOfficeHours } from "./office_hours/introduction";
export { authService } from "./requests/auth_service";
export { authCheckService } from "./route_guard/auth_check_service";
export { signOutOfGoogleToo } from "./sign_out/google_sign_out";
export { AccountRedirectScreen, FamilyLogin, TeacherLogin } from "./shared/in_other_screens";

/* Of the sign-in pages, for other pages to which mails and links lead. */
export { ConsentStep } from "./consents/consent_step";
export { createAccountService } from "./requests/create_account_service";
export { runInvisibleRecaptcha } from "./recaptcha/run_invisible_recaptcha";
export { loginService, type LoginRequest } from "./requests/login_service";
export { signIn } from "./requests/sign_in";
export { confirmJoining } from "./shared/confirm_joining";
export { CodeScanner } from "./shared/code_scanner";
export { ForgotPassword } from "./shared/forgot_password";
export { EndedLink, FormPage, FormPageWaiting } from "./shared/form_page";
export { forgetLaunch } from "./shared/launch_of_tab";
export { Linked } from "./shared/linked";
export { signInWithGoogleToken } from "./shared/google_sign_in";
export { openOwnAddress } from "./shared/open_own_address";
export { PasswordField } from "./shared/password_field";
export { GoogleButton } from "./shared/provider_buttons";
export { SignUpFields, type SignUpTexts } from "./shared/sign_up_fields";
export { SignUpForm } from "./shared/sign_up_form";
export { TermsLine } from "./shared/terms_line";
export { answerInvitationScreen } from "./invitations/answer_invitation";
export { checkInvitationScreen } from "./invitations/check_invitation";
export type { InvitationKind } from "./invitations/invitation_kind";
