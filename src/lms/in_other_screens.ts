import { consoleElement } from "../console/elements/console_element";

/** For administrators of districts: tells whether their learning platform is connected, and leads through it. */
export const LtiDistrictSetupCard = consoleElement(
  "LtiDistrictSetupCard",
  () => import("./district_setup/setup_card"),
);
