import type { ApiRequest } from "../http/api";
import { allow, type PersonSession } from "../rights";
import { presentAuthUser } from "../people/present_account";
import { personRow } from "../people/rows";
import type { Service } from "../service";
import { endMailedTokens } from "./mailed_tokens";
import { confirmPassword } from "./passwords";
import { accountSettingsPermissions } from "./settings_permissions";
import { checkedEmail } from "./sign_up";
import { newVerificationLink } from "./verification_mails";

export async function updateEmail({ service, parameters, session }: ApiRequest<PersonSession>) {
  const { personId } = session;
  await confirmPassword(service, personId, parameters.optionalText("password"));
  changeEmail(service, personId, parameters.text("new_email"));
  return { person: presentAuthUser(service, personId, session) };
}

export function changeEmail(service: Service, personId: string, typed: string): void {
  const { db } = service;
  if (personRow(db, personId)!.email?.toLowerCase() === typed.trim().toLowerCase()) return;
  // Those whom a roster has brought keep its address, and without a password nobody could sign in with another.
  allow(accountSettingsPermissions(db, personId).email === "editable");
  replaceEmail(service, personId, typed);
}

/** Whatever the account is. The old address hears of it too, in case it wasn't its owner. */
export function replaceEmail(service: Service, personId: string, typed: string): void {
  const { db } = service;
  const { email: former } = personRow(db, personId)!;
  const email = checkedEmail(service, typed, true);
  saveEmail(service, personId, email);
  if (former) {
    service.outbox.send({
      to: former,
      subject: "Your Kivora email address was changed",
      text: "If this wasn't you, please contact your school or Kivora at once.",
    });
  }
  service.outbox.send({
    to: email,
    subject: "Confirm your new email address",
    text: "Please confirm your new address with the link below.",
    link: newVerificationLink(service, personId),
  });
}

/** Links that were mailed end: one would confirm the new address, or open the account to readers of the old one. */
export function saveEmail(service: Service, personId: string, email: string | null): void {
  const { db } = service;
  db.transaction(() => {
    db.run("UPDATE person SET email = @email, email_verified = 0 WHERE person_id = @personId", {
      email,
      personId,
    });
    endMailedTokens(service, personId);
  });
}
