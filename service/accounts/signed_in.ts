/*
 * Starts a session for a person and gathers in one answer what the page needs after a sign-in. It
 * checks no password or code itself, so whoever calls it must be sure of the person first. A
 * launch, where one is joined, marks both the session and the answer.
 */
import type { SignedInPerson } from "../../src/core/records/sign_in";
import { featureFlags } from "../core/feature_flags";
import { deviceOf, type ApiRequest } from "../http/api";
import { presentAuthUser } from "../people/present_account";
import { findSession, startSession } from "../sessions";
import { visitorCountry } from "./consents";
import { joinLaunch, unknownAccount } from "./launches";
import { accountSettingsPermissions } from "./settings_permissions";

/** How somebody came in; shown nowhere, but some screens differ for "home_learning". */
export type SignInMethod =
  | "password"
  | "google"
  | "clever"
  | "classlink"
  | "home_learning"
  | "activation"
  | "lms";

/** Starts a session for the person and tells the page all that it needs of them. */
export function signInPerson(
  request: ApiRequest,
  personId: string,
  method: SignInMethod,
  { isNewAccount = false, homeCode }: { isNewAccount?: boolean; homeCode?: string | null } = {},
): SignedInPerson {
  const { service, context } = request;
  // Method "lms" never looks for a launch, so lms_account stays undefined for it, though isLti is
  // true all the same.
  const launch = method === "lms" ? undefined : joinLaunch(request, personId);
  const isLti = method === "lms" || launch !== undefined;
  // Has to come before findSession, which reads this session back by its token.
  const user_token = startSession(service, { personId, homeCode, method, isLti, device: deviceOf(context) });
  service.db.change("person", { person_id: personId, last_seen_country: visitorCountry(service) });
  return {
    person: presentAuthUser(service, personId, findSession(service, user_token)!),
    user_token,
    is_new_account: isNewAccount,
    lms_account: launch && unknownAccount(request, launch, personId),
    permissions: {},
    account_settings_config: accountSettingsPermissions(service.db, personId),
    feature_flags: featureFlags(service, personId),
  };
}
