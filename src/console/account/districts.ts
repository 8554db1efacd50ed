/*
 * Tells whether the district activity library is on offer: its flag must be on, and a district
 * must turn up in the account's summaries, administered orgs or taught orgs.
 */
import { accountStore } from "../../core/account/account_store";
import { flagStore } from "../../core/flags/flag_store";
import { accountSession } from "./account_session";

const isTeacherInDistrict = (): boolean => accountSession.teachesOrgs.some(({ district_id }) => district_id);

function hasDistrict(): boolean {
  return (
    accountStore.districtSummaryList.length > 0 || accountStore.hasAdminOrgDistrict() || isTeacherInDistrict()
  );
}

export function hasDistrictActivityLibrary(): boolean {
  return flagStore.isOn("enable-district-activity-library") && hasDistrict();
}
