// Who imports only light things from here loads nothing else: package.json beside this file tells the bundler that the
// index itself does nothing.

export { LoginContinueModal } from "./frame/login_continue_modal";
export { LtiRedirectModal } from "./frame/lti_redirect_modal";
export { WelcomeBack } from "./frame/welcome_back";
export { LtiDistrictSetupCard, LtiErrorPage, LtiFeedBanner } from "./in_other_screens";
