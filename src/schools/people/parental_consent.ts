import { accountService } from "../../console/account/account_service";
import { locationService } from "../../console/data/location_service";
import { orgDataManager } from "../../console/data/org_data_manager";

/** Whoever adds students promises it where the law of the school's country asks for it. Its stored list answers at once. */
export function needsParentalConsent(orgId: string): boolean {
  const country = orgDataManager.getOrgCountryForParentalConsent(
    orgDataManager.orgInfo(orgId),
    accountService.currentUser ?? undefined,
  );
  return orgDataManager.isGDPRActive() && locationService.isCountryInDataProtectedCountries(country);
}
