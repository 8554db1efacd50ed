import type { NewAdmin } from "../../../src/core/records/staff_creation";
import { mailActivationLink } from "../../accounts/passwords";
import { endWaysIn } from "../../accounts/ways_in";
import { refused } from "../../http/errors";
import type { Parameters } from "../../http/parameters";
import { endHomeCodes } from "../../people/home_codes";
import { hasProvenAddress, UNPROVEN_ADDRESS } from "../../people/listed_teachers";
import { personByEmail } from "../../people/rows";
import { addInvitedPerson } from "../../schools/people/new_teacher";
import type { Service } from "../../service";

export function readAdmins(parameters: Parameters): NewAdmin[] {
  const { admins } = parameters.record("admin_list_json") ?? {};
  if (!Array.isArray(admins)) return [];
  return admins.map((row: Partial<NewAdmin> | null) => {
    const text = (name: keyof NewAdmin) => String(row?.[name] ?? "").trim();
    return {
      admin_email: text("admin_email"),
      admin_first_name: text("admin_first_name"),
      admin_last_name: text("admin_last_name"),
    };
  });
}

/** Call it in a transaction. Answers who has to be told how to get in, once that has ended well. */
export function addAdmins(
  service: Service,
  admins: NewAdmin[],
  role: "org_admin" | "district_admin",
  scope_id: string,
): string[] {
  return admins.flatMap((admin) => {
    const { person_id, isWaiting } = findAccount(service, admin);
    service.db.put("person_role", { person_id, role, scope_id });
    return isWaiting ? person_id : [];
  });
}

export function inviteAdmins(
  service: Service,
  personIds: string[],
  role: "org_admin" | "district_admin",
): void {
  for (const personId of personIds) mailActivationLink(service, personId, role);
}

function findAccount(
  service: Service,
  { admin_email: email, admin_first_name, admin_last_name }: NewAdmin,
): { person_id: string; isWaiting: boolean } {
  const { db } = service;
  const known = personByEmail(db, email);
  if (!known) {
    // Forms for districts may come with an address alone.
    const first_name = admin_first_name || admin_last_name ? admin_first_name : email.split("@")[0]!;
    const person_id = addInvitedPerson(service, { email, first_name, last_name: admin_last_name });
    return { person_id, isWaiting: true };
  }
  const { person_id, password_hash, account_type } = known;
  // Anybody can type an address that isn't theirs when they sign up, and would get all the children's work with it.
  const isProven = hasProvenAddress(db, known);
  if (password_hash && !isProven) throw refused(`${UNPROVEN_ADDRESS[0]}: ${email}`, UNPROVEN_ADDRESS[1]);
  // Somebody else has made the account, as for a student, and may have a way in. The owner gets theirs by mail.
  const isWaiting = !password_hash && !account_type && !known.email_verified;
  if (isWaiting) endWaysIn(service, person_id);
  endHomeCodes(service, person_id);
  return { person_id, isWaiting };
}
