import { SIGN_IN_ERRORS, type SignedInPerson } from "../../src/core/records/sign_in";
import type { ApiRequest } from "../http/api";
import { refused, ServiceError } from "../http/errors";
import { hashInBackground, isPassword } from "../passwords";
import { MOST_MAILS_PER_HOUR } from "../outbox";
import type { PersonSession } from "../rights";
import { openInvitationTo } from "../people/families/invitations";
import { personByEmail, personRow, type PersonRow } from "../people/rows";
import type { Service } from "../service";
import { forgetFailures, noteFailure, refuseHastyGuess, type Guarded } from "../slow_down";
import { claimAccount } from "./address_owner";
import { keepConsents, missingConsents, parseConsents } from "./consents";
import { countLatestTokens, mailedTokenOwner, newMailedToken, useMailedToken } from "./mailed_tokens";
import { signInPerson } from "./signed_in";
import { checkedPassword } from "./sign_up";
import { replaceWaysIn } from "./ways_in";

const FREE_GUESSES = 5;

/**
 * Answers alike whether there is such an account or not. Anybody can ask for anybody, so nobody gets more mails than they
 * could need: those that have come still hold.
 */
export function mailPasswordLink({ service, db, parameters }: ApiRequest): void {
  const email = parameters.text("email").trim();
  const person = personByEmail(db, email);
  if (!person) return;
  const isActive = person.password_hash !== null || person.account_type === null;
  const purpose = isActive ? "password" : "activation";
  if (countLatestTokens(service, purpose, person.person_id) >= MOST_MAILS_PER_HOUR) return;
  if (isActive) {
    const token = newMailedToken(service, "password", person.person_id);
    const invitation = openInvitationTo(db, person, parameters.optionalText("family_invite_id"));
    service.outbox.send({
      to: email,
      subject: "Reset your Kivora password",
      text: "Choose a new password with the link below. It holds for one hour.\nIf you didn't ask for this, nothing needs to be done.",
      link: `${service.pageOrigin}/#/change_password/${token}${invitation ? `?family_invite_id=${invitation}` : ""}`,
    });
  } else {
    mailActivationLink(service, person.person_id);
  }
}

/** For people whom a school has added: they choose their first password. */
export function mailActivationLink(service: Service, personId: string, accountType = ""): string {
  const { email } = personRow(service.db, personId)!;
  const link = `${service.pageOrigin}/#/org/activate_account/${newMailedToken(service, "activation", personId)}`;
  service.outbox.send({
    to: email!,
    subject: "Activate your Kivora account",
    text: "Your school has made an account for you. Choose a password with the link below.",
    link: accountType ? `${link}/${accountType}` : link,
  });
  return link;
}

export function passwordTokenValidity({ service, parameters }: ApiRequest): { is_token_valid: boolean } {
  const owner = mailedTokenOwner(service, parameters.text("password_token"), "password", "activation");
  return { is_token_valid: owner !== undefined };
}

/** Every device has to sign in again, with the address that the mail went to. An invitation that still waits comes first. */
export async function changeForgottenPassword({
  service,
  db,
  parameters,
}: ApiRequest): Promise<{ email: string; family_invite_id?: string }> {
  const password = checkedPassword(parameters, "new_password");
  const token = parameters.text("password_token");
  const person_id = await setPasswordByLink(service, token, "password", password);
  // Whoever has guessed too often at the old one need not wait with the new one.
  const person = personRow(db, person_id)!;
  const email = person.email!;
  forgetFailures(service, guessesAt(email));
  const family_invite_id = openInvitationTo(db, person, parameters.optionalText("family_invite_id"));
  return { email, family_invite_id };
}

/** Under which wrong passwords at the sign-in are counted. */
export function guessesAt(email: string): string {
  return `password ${email.toLowerCase()}`;
}

export async function activateAccount(request: ApiRequest): Promise<{ user: SignedInPerson }> {
  const { service, db, parameters } = request;
  const token = parameters.text("password_token");
  const owner = mailedTokenOwner(service, token, "activation");
  if (owner && personRow(db, owner)!.password_hash) {
    throw new ServiceError(
      SIGN_IN_ERRORS.alreadyActivated,
      "Your account is active already",
      "Please sign in.",
    );
  }
  const password = checkedPassword(parameters, "new_password");
  const consents = parseConsents(parameters.optionalText("data_protection_requirements"));
  // Teachers promise to ask the parents when their first dashboard asks them, administrators do it here.
  const isAdministrator = parameters.flag("is_org_admin") || parameters.flag("is_district_admin");
  const missing = missingConsents(service, isAdministrator ? "org_admin" : "parent", consents);
  if (missing) throw refused("Your consent is missing", "Please agree to the Terms of Service.");
  const personId = await setPasswordByLink(service, token, "activation", password);
  keepConsents(service, personId, consents);
  return { user: signInPerson(request, personId, "activation") };
}

/** Other devices have to sign in again. */
export async function updatePassword({
  service,
  parameters,
  session,
}: ApiRequest<PersonSession>): Promise<void> {
  const hash = await hashInBackground(checkedPassword(parameters, "new_password"));
  await confirmPassword(service, session.personId, parameters.optionalText("password"));
  replaceWaysIn(service, session.personId, { passwordHash: hash, keptSessionId: session.sessionId });
}

/** The current password, asked for again before something important. */
export async function confirmPassword(service: Service, personId: string, typed = ""): Promise<void> {
  const guarded = { subject: `confirmation ${personId}`, free: FREE_GUESSES };
  if (await guessPassword(service, guarded, typed, personRow(service.db, personId))) return;
  throw new ServiceError(
    SIGN_IN_ERRORS.wrongPassword,
    "Wrong password",
    "Please enter your current password.",
  );
}

/**
 * A `guess` that counts before its answer is known: of many at once, each would otherwise be the first. What was right when
 * it was typed isn't, once the person has a new password or is gone.
 */
export async function guessPassword(
  service: Service,
  guarded: Guarded,
  typed: string,
  person: PersonRow | undefined,
): Promise<boolean> {
  refuseHastyGuess(service, guarded);
  noteFailure(service, guarded.subject);
  const isRight =
    (await isPassword(typed, person?.password_hash)) &&
    personRow(service.db, person!.person_id)?.password_hash === person!.password_hash;
  if (isRight) forgetFailures(service, guarded.subject);
  return isRight;
}

/** The link ends only together with the former password: somebody could get in neither way. */
async function setPasswordByLink(
  service: Service,
  token: string,
  purpose: "password" | "activation",
  password: string,
): Promise<string> {
  const hash = await hashInBackground(password);
  return service.db.transaction(() => {
    const personId = useMailedToken(service, token, purpose);
    claimAccount(service, personId);
    replaceWaysIn(service, personId, { passwordHash: hash });
    return personId;
  });
}

/** As a teacher or school gives it. */
export async function setPassword(service: Service, personId: string, password: string): Promise<void> {
  replaceWaysIn(service, personId, { passwordHash: await hashInBackground(password), isGiven: true });
}
