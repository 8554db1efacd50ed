import { consoleElement } from "../elements/console_element";

/** In a script of its own. The screens of a learning platform bring it along, so that it is there when the network isn't. */
export const LtiErrorPage = consoleElement("LtiErrorPage", () => import("./error_page"));
