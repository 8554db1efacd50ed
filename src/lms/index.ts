// Who imports only light things from here loads nothing else: package.json beside this file tells the bundler that the
// index itself does nothing.

export { LtiDistrictSetupCard } from "./in_other_screens";
