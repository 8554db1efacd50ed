/*
 * Signs people in through Google, Clever or ClassLink. Google hands over a token whose claims lead
 * to an account by outside id or by address, or to a new one, and all changes to it are made in
 * one transaction before the session starts. Clever and ClassLink hand over a code that is good
 * for one try, and lead only to accounts whose outside id is stored already. Both ways end in the
 * shared sign-in functions.
 */
import { LOCAL_OUTSIDE_SERVICES } from "../../src/core/records/outside_services";
import type { SignedInPerson, SignInDemand } from "../../src/core/records/sign_in";
import type { Database } from "../database/database";
import type { ApiRequest } from "../http/api";
import { gone, refused } from "../http/errors";
import { connectOnTheWayIn } from "../people/families/connect";
import { joinAwaitingClasses } from "../people/google_roster";
import { createSampleClass } from "../people/membership";
import { changePersonSettings } from "../people/person_settings";
import { rolesOf } from "../people/roles";
import { personByEmail } from "../people/rows";
import { maySwitchEntrance } from "../people/untouched_account";
import type { Service } from "../service";
import { claimAccount } from "./address_owner";
import { keepConsents, missingConsents, parseConsents } from "./consents";
import { arriveWithGoogle, hasOtherAddress } from "./google_account";
import { readIdToken, type GoogleClaims } from "./google_tokens";
import { takeOutsideCode } from "./outside_codes";
import { acceptTeacherInvite, createPerson, signInNewPerson, type NewRole } from "./sign_up";
import { signInPerson } from "./signed_in";

const { clientId, developmentClientId, iosClientId } = LOCAL_OUTSIDE_SERVICES.google;
/**
 * The roles that a request may name for itself. Any other name, such as "district_admin", falls
 * back to "student" below.
 */
const NEW_ROLES: NewRole[] = ["teacher", "parent", "student", "org_admin"];

/** Signs in who has an account, and makes one for who has none, once the consents are there. */
export function signInWithGoogle(request: ApiRequest): SignedInPerson | SignInDemand {
  const { service, db, parameters } = request;
  const token = parameters.text("id_token");
  // A token is made out to one client id, so it is tried against all three, and the first claims
  // that come back count.
  const claims = [clientId, developmentClientId, iosClientId]
    .map((id) => readIdToken(service, token, id))
    .find(Boolean);
  if (!claims) throw refused("Google sign-in didn't work", "Please try again.");

  // Without a role in the request this is "student", also for somebody who has long been a
  // teacher. It matters for the checks below, but an existing account changes its role only if
  // maySwitchEntrance agrees.
  const role = NEW_ROLES.find((name) => name === parameters.optionalText("role")) ?? "student";
  const consents = parseConsents(parameters.optionalText("data_protection_requirements"));
  // With the account, as its former ways in may end for its owner: who is refused then leaves it as it was.
  const arrived = db.transaction(() => {
    // This is more than a lookup: an account found by its address is claimed on the way, so it has
    // to stay inside the transaction.
    const present = findGoogleAccount(request, claims);
    // Whom a class awaits is its student, whichever entrance they take.
    if (present) joinAwaitingClasses(service, present, claims.email);
    // Whom a class awaits, too: a new account would hold the address, and nobody could give it to their own any more.
    if (!present && parameters.flag("is_sign_in") && hasOtherAddress(db, claims.sub, role)) {
      throw refused(
        "This Google account belonged to an account that has another address now",
        role === "student"
          ? "Please sign in with that address, or ask your teacher for it."
          : "Please sign in with that address. If you want a new account, please sign up.",
      );
    }
    // An existing account counts as new, too, if it lacks the chosen role and may still switch. A
    // student who enters as a teacher then has to give a teacher's consents; if the switch isn't
    // allowed, they are signed in with the roles they have.
    const isNew = !present || (!rolesOf(db, present).includes(role) && maySwitchEntrance(db, present));
    const missing = isNew ? missingConsents(service, role, consents) : undefined;
    // Leaves before an account is made or a role is switched. The page gets the list of what is
    // missing and has to send the request again with the consents.
    if (missing) return { missing };
    const personId = present ?? createGoogleAccount(service, claims, role, consents);
    // Stored at each arrival, so that somebody who was found by address is found by their Google
    // id next time, even if their address changes.
    db.put("outside_id", { provider: "google", outside_id: claims.sub, owner_id: personId });
    arriveWithGoogle(db, personId);
    keepConsents(service, personId, consents);
    if (isNew) {
      // The role has to be in place before the sample class and the teacher invite. An account
      // that was there already has joined its awaiting classes above, so only one just made does
      // it here.
      if (present) switchEntrance(db, present, role);
      else joinAwaitingClasses(service, personId, claims.email);
      if (parameters.flag("create_sample_class")) createSampleClass(service, personId);
      acceptTeacherInvite(request, personId);
    }
    return { personId, isNew, needsApproval: connectOnTheWayIn(request, personId, isNew) };
  });
  if ("missing" in arrived) return { data_protections: arrived.missing };
  const { personId, isNew, needsApproval } = arrived;
  // An approval of false still goes into the answer; only undefined leaves the field out.
  return {
    ...(isNew ? signInNewPerson(request, personId, "google") : signInPerson(request, personId, "google")),
    ...(needsApproval !== undefined && { need_approval: needsApproval }),
  };
}

function findGoogleAccount({ service, db }: ApiRequest, { sub, email }: GoogleClaims): string | undefined {
  // The join skips ids whose person is gone, so that these count as unknown.
  const known = db.get<{ owner_id: string }>(
    "SELECT owner_id FROM outside_id JOIN person ON person_id = owner_id WHERE provider = 'google' AND outside_id = @sub",
    { sub },
  );
  // The stored id goes before the address, and such an account isn't claimed again.
  if (known) return known.owner_id;
  const person = personByEmail(db, email);
  if (person) claimAccount(service, person.person_id);
  return person?.person_id;
}

/**
 * Needs the consents to be complete, which the caller has checked. The address counts as verified,
 * as it comes from Google's claims and wasn't typed by the person.
 */
function createGoogleAccount(
  service: Service,
  { email, given_name, family_name }: GoogleClaims,
  role: NewRole,
  consents: string[],
): string {
  return createPerson(service, {
    email,
    first_name: given_name,
    last_name: family_name,
    email_verified: true,
    role,
    consents,
  });
}

function switchEntrance(db: Database, personId: string, role: NewRole): void {
  // Takes away all roles of the person, so it has to come before the new one is put in.
  db.remove("person_role", { person_id: personId });
  db.put("person_role", { person_id: personId, role });
  changePersonSettings(db, personId, { began_as_student: true });
}

/** Clever and ClassLink know only people whom a school has put on its roster. */
export const signInWithRoster =
  (provider: "clever" | "classlink") =>
  (request: ApiRequest): SignedInPerson => {
    const { service, db, parameters } = request;
    // Whoever gives up there comes back without a code.
    const outsideId = takeOutsideCode(service, provider, parameters.optionalText("code") ?? "");
    // A missing, unknown, used or expired code all end here. The code is spent by now, so each
    // later refusal also needs a new round at the provider.
    if (!outsideId) throw refused("This sign-in has ended", "Please sign in again.");
    // There is no second search by address here, unlike with Google.
    const known = db.get<{ owner_id: string }>(
      `SELECT owner_id FROM outside_id JOIN person ON person_id = owner_id
       WHERE provider = @provider AND outside_id = @outsideId`,
      { provider, outsideId },
    );
    if (!known) {
      throw gone(
        "Your school hasn't added you yet",
        "Please ask your school's administrator to add you to the roster that Kivora uses.",
      );
    }
    const roles = rolesOf(db, known.owner_id);
    // The wanted role only chooses among those the person has. With ["teacher", "org_admin"],
    // "org_admin" is taken as wished, while "parent" gives "teacher", the first one.
    const wanted = parameters.optionalText("login_role");
    return {
      ...signInPerson(request, known.owner_id, provider),
      user_role: roles.find((role) => role === wanted) ?? roles[0] ?? "student",
    };
  };
