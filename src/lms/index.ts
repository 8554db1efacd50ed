import { consoleElement } from "../console/elements/console_element";

export { LoginContinueModal } from "./frame/login_continue_modal";
export { LtiRedirectModal } from "./frame/lti_redirect_modal";

/** The screens of a learning platform bring it along, so that it is there when the network isn't. */
export const LtiErrorPage = consoleElement("LtiErrorPage", () => import("./frame/error_page"));
