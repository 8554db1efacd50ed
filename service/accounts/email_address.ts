import type { ApiRequest } from "../http/api";
import { allow, type PersonSession } from "../rights";
import { isAwaited } from "../people/awaited";
import { presentAuthUser } from "../people/present_account";
import { personRow } from "../people/rows";
import type { Service } from "../service";
import { confirmPassword, mailActivationLink } from "./passwords";
import { redactEmail } from "./redact_email";
import { accountSettingsPermissions } from "./settings_permissions";
import { checkedEmail } from "./sign_up";
import { newVerificationLink } from "./verification_mails";
import { replaceWaysIn } from "./ways_in";

export async function updateEmail({ service, parameters, session }: ApiRequest<PersonSession>) {
  const { personId } = session;
  await confirmPassword(service, personId, parameters.optionalText("password"));
  changeEmail(service, personId, parameters.text("new_email"), session.sessionId);
  return { person: presentAuthUser(service, personId, session) };
}

export function changeEmail(service: Service, personId: string, typed: string, keptSessionId?: string): void {
  const { db } = service;
  if (personRow(db, personId)!.email?.toLowerCase() === typed.trim().toLowerCase()) return;
  // The former one may be a stranger's, who hears nothing more: the mail that went there would open the school.
  if (isAwaited(db, personId)) {
    replaceWaysIn(service, personId, { email: checkedEmail(service, typed) });
    mailActivationLink(service, personId);
    return;
  }
  // Those whom a roster has brought keep its address, and without a password nobody could sign in with another.
  allow(accountSettingsPermissions(db, personId).email === "editable");
  replaceEmail(service, personId, typed, keptSessionId);
}

/** Whatever the account is. The old address hears of it too, in case it wasn't its owner. */
export function replaceEmail(
  service: Service,
  personId: string,
  typed: string,
  keptSessionId?: string,
): void {
  const { db } = service;
  const { email: former, email_verified: isProven } = personRow(db, personId)!;
  const email = checkedEmail(service, typed, true);
  replaceWaysIn(service, personId, { email, keptSessionId });
  if (former) {
    // Whoever has mistyped the new one finds out only here. An unconfirmed one may have been a stranger's all along.
    const next = isProven ? `It is ${redactEmail(email)} now.\n` : "";
    service.outbox.send({
      to: former,
      subject: "Your Kivora email address was changed",
      text: `${next}If this wasn't you, please contact your school or Kivora at once.`,
    });
  }
  service.outbox.send({
    to: email,
    subject: "Confirm your new email address",
    text: "Please confirm your new address with the link below.",
    link: newVerificationLink(service, personId),
  });
}
