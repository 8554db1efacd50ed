import { locationService } from "../../console/data/location_service";
import { orgDataManager } from "../../console/data/org_data_manager";
import { accountStore } from "../../core/account/account_store";

/** Whoever adds students promises it where the law of the school's country asks for it. Its stored list answers at once. */
export function needsParentalConsent(orgId: string): boolean {
  const country = orgDataManager.getOrgCountryForParentalConsent(
    orgDataManager.get(orgId),
    accountStore.currentUser ?? undefined,
  );
  return orgDataManager.isGDPRActive() && locationService.isCountryInDataProtectedCountries(country);
}
