import { consoleElement } from "../console/elements/console_element";

// What other screens show, each in a script of its own.

/** The screens of a learning platform bring it along, so that it is there when the network isn't. */
export const LtiErrorPage = consoleElement("LtiErrorPage", () => import("./frame/error_page"));

export const LtiFeedBanner = consoleElement("LtiFeedBanner", () => import("./frame/feed_banner"));

/** For administrators of districts: tells whether their learning platform is connected, and leads through it. */
export const LtiDistrictSetupCard = consoleElement(
  "LtiDistrictSetupCard",
  () => import("./district_setup/setup_card"),
);
