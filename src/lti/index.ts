export { LoginContinueModal } from "./login_continue_modal";
export { LtiRedirectModal } from "./lti_redirect_modal";
