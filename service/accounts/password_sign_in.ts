import { SIGN_IN_ERRORS, type SignedInPerson, type SignInDemand } from "../../src/core/records/sign_in";
import type { ApiRequest } from "../http/api";
import { ServiceError } from "../http/errors";
import { connectOnTheWayIn } from "../people/families/connect";
import { personByEmail, type PersonRow } from "../people/rows";
import { countFailures, refuseHastyGuess } from "../slow_down";
import { confirmReadMail } from "./address_owner";
import { guessesAt, guessPassword } from "./passwords";
import { isRecaptchaToken, useRecaptchaToken } from "./recaptcha";
import { isRuledBySchool } from "./school_rules";
import { signInPerson } from "./signed_in";
import { demandSecondFactor } from "./two_factor";

/** Wrong passwords after which the page has to prove that a person sits there, and after which they have to wait. */
const FREE_GUESSES = { recaptcha: 3, wait: 10 };

/**
 * The page sends the same request again and again, each time with what the last answer asked for, until somebody is
 * signed in. The role that it names is the one that was chosen on the page: it grants nothing.
 */
export async function signInWithPassword(request: ApiRequest): Promise<SignedInPerson | SignInDemand> {
  const { service, db, parameters } = request;
  const email = parameters.text("email").trim();
  const person = personByEmail(db, email);
  // There is nothing to guess, nor to be slow about.
  if (!person) throw unknownEmail(email);
  const guarded = { subject: guessesAt(email), free: FREE_GUESSES.wait };
  const recaptcha = parameters.optionalText("g_recaptcha_response");
  // Nobody solves a reCAPTCHA only to hear that they have to wait.
  refuseHastyGuess(service, guarded);
  const failures = countFailures(service, guarded.subject);
  if (failures >= FREE_GUESSES.recaptcha && !isRecaptchaToken(service, recaptcha)) {
    return { recaptcha_required: true };
  }

  if (!(await guessPassword(service, guarded, parameters.text("password"), person))) {
    useRecaptchaToken(recaptcha);
    throw wrongPassword(person);
  }
  if (isRuledBySchool(db, person.person_id, "sso_required_roles")) {
    throw new ServiceError(
      SIGN_IN_ERRORS.wrongPassword,
      "Your school signs in another way",
      "Please sign in with Google, Clever or ClassLink.",
    );
  }
  const demand = demandSecondFactor(
    service,
    person.person_id,
    parameters.optionalText("two_factor_authentication_code")?.trim(),
  );
  if (demand) return demand;

  useRecaptchaToken(recaptcha);
  confirmReadMail(request, person.person_id);
  const needsApproval = connectOnTheWayIn(request, person.person_id, false);
  return {
    ...signInPerson(request, person.person_id, "password"),
    ...(needsApproval !== undefined && { need_approval: needsApproval }),
  };
}

function wrongPassword({ password_hash, account_type }: PersonRow): ServiceError {
  return password_hash
    ? new ServiceError(
        SIGN_IN_ERRORS.wrongPassword,
        "Wrong password",
        'Please try again, or choose "Forgot Password?" on the sign-in page to set a new one.',
      )
    : new ServiceError(
        SIGN_IN_ERRORS.wrongPassword,
        "This account has no password",
        `Please sign in with ${account_type ? "Clever or ClassLink" : "Google"}, or choose "Forgot Password?" on the sign-in page to set one.`,
      );
}

function unknownEmail(email: string): ServiceError {
  return new ServiceError(
    SIGN_IN_ERRORS.unknownEmail,
    "We don't know this email address",
    `There is no account for ${email}. Please check the address, or create an account.`,
  );
}
