import { consoleElement } from "../elements/console_element";

// What other screens show, each in a script of its own.

/** The screens of a learning platform bring it along, so that it is there when the network isn't. */
export const LtiErrorPage = consoleElement("LtiErrorPage", () => import("./error_page"));

export const LtiFeedBanner = consoleElement("LtiFeedBanner", () => import("./feed_banner"));
