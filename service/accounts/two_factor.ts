/*
 * Decides whether a sign-in needs a second step, sends or checks its code, and lets people set up
 * or drop their factors. A person's row in two_factor, together with the rule of their school,
 * tells methodOf which code is asked for. A sign-in goes through demandSecondFactor without a code
 * to learn what to ask for, then with the typed one, which checkCode judges. Setting up takes two
 * calls as well, an offered secret or a mailed code first and confirmFactor after it.
 */
import { isRuledBySchool } from "./school_rules";
import { SIGN_IN_ERRORS, type SignInDemand } from "../../src/core/records/sign_in";
import type { Database } from "../database/database";
import type { Tables } from "../database/tables";
import type { ApiRequest } from "../http/api";
import { overtaken, refused, ServiceError } from "../http/errors";
import type { PersonSession } from "../rights";
import { personRow } from "../people/rows";
import { isStaff } from "../people/rights";
import { DIGITS, isSameText, randomText } from "../secrets";
import type { Service } from "../service";
import { forgetFailures, guess } from "../slow_down";
import { newRecoveryCode, useRecoveryCode } from "./recovery_codes";
import { redactEmail } from "./redact_email";
import { appUri, newAppSecret, stepOfCode } from "./totp";

type Method = "app" | "email";

type TwoFactorRow = Tables["two_factor"];

/** Seconds that a mailed code lives. */
const MAILED_CODE_LIVES = 600;
const FREE_GUESSES = 5;

/** A school can ask all its teachers for a mailed code at every sign-in. */
export function requiresEmailCode(db: Database, personId: string): boolean {
  return isRuledBySchool(db, personId, "auth_email_2fa_required_roles");
}

/**
 * Somebody without a stored row gets one with everything off, which isn't saved, so callers
 * needn't tell the two cases apart.
 */
function factors({ db }: Service, personId: string): TwoFactorRow {
  return (
    db.get<TwoFactorRow>("SELECT * FROM two_factor WHERE person_id = @personId", { personId }) ?? {
      person_id: personId,
      app_secret: null,
      offered_app_secret: null,
      last_app_step: 0,
      is_email_enabled: 0,
    }
  );
}

export function hasAuthenticatorApp(service: Service, personId: string): boolean {
  return factors(service, personId).app_secret !== null;
}

/**
 * The app comes before mail: with an app set up, no code is mailed at sign-in, even where the
 * school requires mailed ones.
 */
function methodOf(service: Service, personId: string): Method | undefined {
  const row = factors(service, personId);
  if (row.app_secret) return "app";
  return row.is_email_enabled || requiresEmailCode(service.db, personId) ? "email" : undefined;
}

/**
 * The second step of a sign-in. Without a code it answers what the page has to ask for; a wrong code is refused;
 * nothing means that the person may come in.
 */
export function demandSecondFactor(
  service: Service,
  personId: string,
  code: string | undefined,
): SignInDemand | undefined {
  // Stands before methodOf because a mailed code isn't enough for staff while the setting is on:
  // without an app they are turned away even with a right code.
  if (
    service.settings.staffNeedSecondFactor &&
    isStaff(service.db, personId) &&
    !hasAuthenticatorApp(service, personId)
  ) {
    throw new ServiceError(
      SIGN_IN_ERRORS.wrongPassword,
      "Kivora's staff need a second factor",
      "Please sign in with Google, or have an admin manager help you to set up an authenticator app.",
    );
  }
  const method = methodOf(service, personId);
  if (!method) return undefined;
  if (code) {
    checkCode(service, personId, method, code);
    return undefined;
  }
  return {
    two_factor_authentication_required: true,
    two_factor_authentication_method: method,
    ...(method === "email" && mailCode(service, personId)),
  };
}

/** Refuses a wrong code. A right one counts once. */
function checkCode(service: Service, personId: string, method: Method, code: string): void {
  // A recovery code is tried first and stands in for either method, so it also helps where the app
  // is lost. All attempts of a person count under one subject, which mailRecoveryCode clears
  // again.
  const isRight = guess(
    service,
    { subject: `code ${personId}`, free: FREE_GUESSES },
    () =>
      useRecoveryCode(service, personId, code) ||
      (method === "email" ? useMailedCode(service, personId, code) : useAppCode(service, personId, code)),
  );
  if (isRight) return;
  throw new ServiceError(
    SIGN_IN_ERRORS.wrongCode,
    "Invalid Code",
    "The code you entered was invalid. Please try again.",
  );
}

function useMailedCode({ db, now, secrets }: Service, personId: string, code: string): boolean {
  const mailed = db.get<{ code_hash: string }>(
    "SELECT code_hash FROM mailed_code WHERE person_id = @personId AND expire_date > @now",
    { personId, now: now() },
  );
  // The hash covers person and code together and must be built from the same text as in mailCode,
  // or no code would ever fit.
  if (!mailed || !isSameText(mailed.code_hash, secrets.sign(`${personId} ${code}`))) return false;
  // Gone after its first use, so the same mail can't open a second sign-in.
  db.remove("mailed_code", { person_id: personId });
  return true;
}

function useAppCode(service: Service, personId: string, code: string): boolean {
  const { app_secret, last_app_step } = factors(service, personId);
  // app_secret is set here, since methodOf answers "app" only where it is.
  const step = stepOfCode(service.secrets.unseal(app_secret!) ?? "", code, service.now());
  // A code must be from a later step than the last one used. Steps last 30 seconds: at second 1000
  // the current one is 33, and 32 and 34 are accepted too. Once the code of 34 has been used,
  // those of 32, 33 and 34 are refused.
  if (step === undefined || step <= last_app_step) return false;
  service.db.put("two_factor", { person_id: personId, last_app_step: step });
  return true;
}

function mailCode(service: Service, personId: string) {
  const { db, now, outbox, secrets } = service;
  const { email } = personRow(db, personId)!;
  const code = randomText(6, DIGITS);
  // Only the hash is kept; the code itself goes into the mail. With a life of 600 seconds, a code
  // made at second 1000 works until just before 1600.
  db.put("mailed_code", {
    person_id: personId,
    code_hash: secrets.sign(`${personId} ${code}`),
    expire_date: now() + MAILED_CODE_LIVES,
  });
  outbox.send({
    to: email!,
    subject: "Your Kivora code",
    text: `Your code is ${code}. It holds for ten minutes.\nIf you didn't try to sign in, please change your password.`,
  });
  return { redacted_email: redactEmail(email!), expiration_time: MAILED_CODE_LIVES };
}

/** For somebody who has lost their second factor: the code goes to whoever helps them, and they type it. */
export function mailRecoveryCode(service: Service, personId: string, helperId: string) {
  const [person, helper] = [personRow(service.db, personId)!, personRow(service.db, helperId)!];
  if (!methodOf(service, personId)) {
    throw overtaken("This account has no second factor.", "Its password alone lets them in.");
  }
  const name = person.email ?? person.display_name;
  // Wrong codes of the lost one mustn't keep them out.
  forgetFailures(service, `code ${personId}`);
  service.outbox.send({
    to: helper.email!,
    subject: `Recovery code for ${name}`,
    text: `The code is ${newRecoveryCode(service, personId)}. It lets ${name} in once, together with the password, within half an hour.\nPlease give it to nobody else.`,
  });
  return { redacted_email: redactEmail(helper.email!), on_behalf_of_email: name };
}

export function twoFactorSettings({ service, db, session }: ApiRequest<PersonSession>) {
  const { personId } = session;
  const row = factors(service, personId);
  const isRequired = requiresEmailCode(db, personId);
  return {
    two_factor_authentication_info: {
      is_app_two_factor_authentication_enabled: row.app_secret !== null,
      is_email_two_factor_authentication_enabled: Boolean(row.is_email_enabled) || isRequired,
      is_email_two_factor_authentication_required_by_org: isRequired,
    },
  };
}

/** A new secret for the person's authenticator app. It counts once a code of it has come back. */
export function offerAppSecret({ service, db, session }: ApiRequest<PersonSession>) {
  const secret = newAppSecret();
  // Kept apart from app_secret, which methodOf goes by, so an offer alone changes nothing about
  // how the person signs in.
  db.put("two_factor", { person_id: session.personId, offered_app_secret: service.secrets.seal(secret) });
  return { secret, qr_uri: appUri(secret, personRow(db, session.personId)!.email ?? "") };
}

export function mailSetupCode({ service, db, session }: ApiRequest<PersonSession>) {
  if (!personRow(db, session.personId)!.email) throw refused("This account has no e-mail address.");
  return mailCode(service, session.personId);
}

export function confirmFactor({ service, db, parameters, session }: ApiRequest<PersonSession>): {
  verified: boolean;
} {
  const { personId } = session;
  const code = parameters.text("auth_code");
  if (parameters.text("method") === "email") {
    try {
      checkCode(service, personId, "email", code);
    } catch (error) {
      // Only a wrong code becomes an answer to the page; errors with another code go on to the
      // caller.
      if ((error as ServiceError).errorDict?.error_code !== SIGN_IN_ERRORS.wrongCode) throw error;
      return { verified: false };
    }
    db.put("two_factor", { person_id: personId, is_email_enabled: true });
    return { verified: true };
  }
  const sealed = factors(service, personId).offered_app_secret;
  const offered = sealed ? service.secrets.unseal(sealed) : undefined;
  // Only the secret that was made for this person becomes their second factor.
  if (!offered || offered !== parameters.text("secret")) return { verified: false };
  const step = stepOfCode(offered, code, service.now());
  if (step === undefined) return { verified: false };
  // The sealed text moves over as it is. Storing the step makes the code that has just confirmed
  // the app count as used, so it can't sign in as well.
  db.put("two_factor", {
    person_id: personId,
    app_secret: sealed,
    offered_app_secret: null,
    last_app_step: step,
  });
  return { verified: true };
}

export function disableFactor({ db, parameters, session }: ApiRequest<PersonSession>): void {
  const { personId } = session;
  // The school's rule needs no check here: without the app, methodOf falls back on the mailed code
  // that the school asks for.
  if (parameters.text("method") === "app") {
    db.put("two_factor", { person_id: personId, app_secret: null });
  } else if (requiresEmailCode(db, personId)) {
    throw new ServiceError(
      403,
      "Your school requires this code.",
      "Multi-Factor Authentication cannot be disabled.",
    );
  } else {
    db.put("two_factor", { person_id: personId, is_email_enabled: false });
  }
}
