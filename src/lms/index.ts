import { consoleElement } from "../console/elements/console_element";

export { LoginContinueModal } from "./frame/login_continue_modal";
export { LtiRedirectModal } from "./frame/lti_redirect_modal";
export { WelcomeBack } from "./frame/welcome_back";

/** The screens of a learning platform bring it along, so that it is there when the network isn't. */
export const LtiErrorPage = consoleElement("LtiErrorPage", () => import("./frame/error_page"));

export const LtiFeedBanner = consoleElement("LtiFeedBanner", () => import("./frame/feed_banner"));

/** For administrators of districts: tells whether their learning platform is connected, and leads through it. */
export const LtiDistrictSetupCard = consoleElement(
  "LtiDistrictSetupCard",
  () => import("./district_setup/setup_card"),
);
