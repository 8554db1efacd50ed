/*
 * Lets staff repair or delete somebody's account: address, way of signing in, telephone number,
 * password, second factor, consents and push tokens. A handler finds the person, checks whether
 * the step is allowed, makes the change and only then notes the deed, so a refused step leaves no
 * note. What could give somebody else access to an account, such as a new address or a password
 * link, passes refuseToHandOver before anything changes.
 */
import { replaceEmail } from "../../accounts/email_address";
import { leaveGoogle, moveToGoogle } from "../../accounts/google_account";
import { newMailedToken } from "../../accounts/mailed_tokens";
import { changePersonSettings } from "../../people/person_settings";
import { removePerson } from "../../accounts/removal";
import { mailRecoveryCode } from "../../accounts/two_factor";
import { gone, overtaken, refused } from "../../http/errors";
import { noteDeed } from "../../core/deeds";
import { checkPasscode } from "../../core/passcode";
import { refuseToHandOver } from "../../people/hand_over";
import type { StaffRequest } from "../rights";
import { accountTypeOf } from "./account_type";
import { requestedPerson } from "./requested_person";
import { findPerson } from "./found_person";

export function deletePerson(request: StaffRequest): void {
  const { person_id } = requestedPerson(request);
  // Has to stand before the removal: a wrong passcode must stop the request while the account is
  // still there.
  checkPasscode(request, "The account was not deleted.");
  removePerson(request.service, person_id);
  noteDeed(request, person_id, "deleted");
}

export function changeAddress(request: StaffRequest): void {
  const { service, db, parameters } = request;
  const row = requestedPerson(request);
  const { person_id, email } = row;
  refuseToHandOver(request, person_id);
  const address = parameters.text("new_email").trim();
  // Capitals don't count, so an address that differs in nothing else ends here, with no change and
  // no deed. An account without an address goes on.
  if (email?.toLowerCase() === address.toLowerCase()) return;
  const isGoogle = accountTypeOf(db, row) === "google";
  // Staff have to confirm with google_ok, since the person will sign in with Google under the new
  // address.
  if (isGoogle && !parameters.flag("google_ok")) {
    throw refused("The new address must be a Google account, too.");
  }
  // Both or neither: the mark for undeliverable mail belongs to the old address and must not stick
  // to the new one.
  db.transaction(() => {
    replaceEmail(service, person_id, address);
    changePersonSettings(db, person_id, { email_undeliverable: null });
  });
  noteDeed(request, person_id, `address changed from ${email ?? "none"} to ${address}`);
}

export function markAddressValid(request: StaffRequest): void {
  const { db, parameters } = request;
  // Takes an id or an address. findPerson returns nothing for an unknown one, so the error is
  // thrown here.
  const row = findPerson(db, parameters.text("person_id_or_email").trim());
  if (!row) throw gone("This account no longer exists.");
  changePersonSettings(db, row.person_id, { email_undeliverable: null });
  noteDeed(request, row.person_id, `address ${row.email ?? ""} marked as valid`);
}

const withoutAddress = () => overtaken("This account has no email address to sign in with.");

/** Who leaves Google has their password if they never came in there. Others set one with "Forgot Password". */
export function switchAccountType(request: StaffRequest): void {
  const { db, parameters } = request;
  const row = requestedPerson(request);
  const { person_id, account_type, email } = row;
  refuseToHandOver(request, person_id);
  const wanted = parameters.text("new_account_type");
  if (wanted !== "google" && wanted !== "kivora") throw refused("There is no such account type.");
  // A stored account_type means a roster, as in accountTypeOf; Google and password accounts have
  // none. So rosters are turned away before either switch is tried.
  if (account_type) {
    throw overtaken("This account comes from a roster.", "Its school decides how it signs in.");
  }
  // Both kinds of account sign in with an address, so there must be one before the switch.
  if (!email) throw withoutAddress();
  db.transaction(() => (wanted === "google" ? moveToGoogle(db, row) : leaveGoogle(db, person_id, false)));
  noteDeed(request, person_id, `switched to a ${wanted} account`);
}

export function removeMobileNumber(request: StaffRequest): void {
  const { db } = request;
  const { person_id } = requestedPerson(request);
  db.change("person", { person_id, mobile_number: null });
  // The setting goes with the number, so that it isn't left on for an account without one.
  changePersonSettings(db, person_id, { sms_notification_enabled: false });
  noteDeed(request, person_id, "telephone number removed");
}

export function passwordLink(request: StaffRequest): { password_reset_url: string } {
  const { service, db, parameters } = request;
  const row = findPerson(db, parameters.text("email").trim());
  if (!row) throw gone("This account no longer exists.");
  refuseToHandOver(request, row.person_id);
  if (!row.email) throw withoutAddress();
  // Only a roster account without a password is turned away. One that has a password gets a link,
  // and so does an account without a roster that has none yet.
  if (row.account_type && row.password_hash === null) {
    throw overtaken("This account has no password.", "It signs in with its school's roster.");
  }
  const token = newMailedToken(service, "password", row.person_id);
  noteDeed(request, row.person_id, "link for a new password made");
  // The token stands behind the #, which browsers don't send to the server when the page is
  // opened. The link goes back to the staff member who asked, and the deed mentions it without the
  // token.
  return { password_reset_url: `${service.pageOrigin}/#/change_password/${token}` };
}

export function recoverSecondFactor(request: StaffRequest) {
  const row = requestedPerson(request, "person_id_to_recover");
  refuseToHandOver(request, row.person_id);
  // The id of the staff member goes along with that of the person to recover, and the reply is
  // passed on as it comes.
  const reply = mailRecoveryCode(request.service, row.person_id, request.session.personId);
  noteDeed(request, row.person_id, "code for the lost second factor made");
  return reply;
}

/** They are asked for their consent again. */
export function resetConsents(request: StaffRequest): { user: { display_name: string } } {
  const { person_id, display_name } = requestedPerson(request, "user_id");
  // Removes all consents of the person, not just the latest.
  request.db.remove("consent", { person_id });
  noteDeed(request, person_id, "consents reset");
  return { user: { display_name } };
}

export function removePushToken(request: StaffRequest): void {
  const { db, parameters } = request;
  const { person_id } = requestedPerson(request);
  // Anything but "ios" counts as gcm, including a type that is misspelt. Person, token and kind
  // together pick what is removed.
  const kind = parameters.text("type") === "ios" ? "apn" : "gcm";
  db.remove("push_token", { person_id, token: parameters.text("token"), kind });
  noteDeed(request, person_id, "push token removed");
}
