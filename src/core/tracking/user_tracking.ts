import { autorun } from "mobx";
import { accountStore } from "../account/account_store";
import { getOrgIds } from "../account/roles";
import { flagStore } from "../flags/flag_store";
import { setAmplitudeEnabled, setAnalyticsUser } from "./analytics";

/** Tells the analytics who is signed in, as often as that changes. Gives the function that ends it. */
export function trackUser(): () => void {
  return autorun(() => {
    const { status, authUser, currentRole, authClass } = accountStore;
    const personId = authUser?.person_id;
    setAmplitudeEnabled(flagStore.isOn("enable-amplitude"));
    setAnalyticsUser(personId ?? null, {
      authStatus: status,
      authUserId: personId,
      authRole: currentRole,
      authClassId: authClass?.class_id,
      authUserOrgIds: authUser ? getOrgIds(authUser) : [],
    });
  });
}
