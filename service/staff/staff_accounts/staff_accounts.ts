/*
 * Lists staff accounts, shows a single one and changes the rights in RIGHTS. The view of an
 * account is put together from the person's row, their roles and their ways of signing in. An edit
 * compares what was sent with that view, goes through its refusals, and only then writes the roles
 * and notes the deeds.
 */
import type { StaffAccount, StaffAccountPage } from "../../../src/core/records/staff_accounts";
import { hasAuthenticatorApp } from "../../accounts/two_factor";
import { gone, overtaken } from "../../http/errors";
import { Parameters } from "../../http/parameters";
import { allow } from "../../rights";
import { outsideIds } from "../../people/roster_ids";
import type { PersonRow } from "../../people/rows";
import { isLastManager, managesStaff } from "../../people/rights";
import type { Service } from "../../service";
import { pageOf, patternOf } from "../../schools/tables/table_page";
import { noteDeed } from "../../core/deeds";
import { isStaffAddress, type StaffRequest } from "../rights";

/**
 * Editing goes through this list alone. admin_manager is shown on the page but missing here, so
 * sending it changes nothing.
 */
const RIGHTS = ["admin", "superuser"] as const;

/** The staff whose addresses begin as was typed. Somebody new is found by their whole address. */
export function staffAccounts(request: StaffRequest): StaffAccountPage {
  const { service, db, parameters } = request;
  const typed = (parameters.optionalText("search_term") ?? "").trim();
  // The exact address may belong to anybody, so the filter drops a person who is neither an admin
  // nor at a staff address. That check isn't part of the SQL, which is why the rows are counted
  // and cut into pages only afterwards.
  const rows = db
    .all<AddressedRow>(
      `SELECT * FROM person WHERE email = @typed OR (folded(email) LIKE @pattern ESCAPE '\\'
         AND person_id IN (SELECT person_id FROM person_role WHERE role = 'admin'))
       ORDER BY email`,
      // Whatever stands before isn't searched.
      { typed, pattern: patternOf(typed).slice(1) },
    )
    .map((row) => presentStaffAccount(service, row))
    .filter(({ admin, valid_admin_email_domain }) => admin || valid_admin_email_domain);
  return { users: { list: pageOf(request, rows), total_count: rows.length } };
}

/**
 * Both queries match on the email, so a person without one can't come back, and the type can
 * promise a string.
 */
type AddressedRow = PersonRow & { email: string };

function requestedAccount({ db }: StaffRequest, email: string): AddressedRow {
  const row = db.get<AddressedRow>("SELECT * FROM person WHERE email = @email", { email: email.trim() });
  if (!row) throw gone("Nobody was found.", `Kivora knows no account by "${email}".`);
  return row;
}

export function staffAccount(request: StaffRequest): { user: StaffAccount } {
  const { service, parameters } = request;
  return { user: presentStaffAccount(service, requestedAccount(request, parameters.text("email"))) };
}

/**
 * A snapshot: later changes to person_role don't show in it, and editStaffAccount relies on that.
 */
function presentStaffAccount(service: Service, row: AddressedRow): StaffAccount {
  const { db } = service;
  const { person_id, email, email_verified } = row;
  const roles = db.column("SELECT role FROM person_role WHERE person_id = @person_id", { person_id });
  return {
    email,
    admin: roles.includes("admin"),
    superuser: roles.includes("superuser"),
    admin_manager: roles.includes("admin_manager"),
    email_verified: Boolean(email_verified),
    twofactor_enabled: hasAuthenticatorApp(service, person_id),
    google_oauth_enabled: outsideIds(db, person_id, "google").length > 0,
    valid_admin_email_domain: isStaffAddress(service, email),
  };
}

/** The page sends all that it shows of the account. Only the two rights can change. */
export function editStaffAccount(request: StaffRequest): { debug_messages: string[] } {
  const { service, db, parameters, session } = request;
  // Stands before the lookup, so that somebody without this right isn't told whether an address
  // has an account.
  allow(managesStaff(db, session.personId));
  const given = new Parameters(Object.entries(parameters.record("user") ?? {}));
  const row = requestedAccount(request, given.text("email"));
  const { person_id, email } = row;
  const account = presentStaffAccount(service, row);
  if (!account.valid_admin_email_domain) {
    throw overtaken("This isn't an address of Kivora's staff.", "Nothing was changed.");
  }
  // A right that wasn't sent keeps its present value and so doesn't count as a change. For an
  // account with neither right, admin: true alone gives ["admin"].
  const changes = RIGHTS.filter((right) => (given.optionalFlag(right) ?? account[right]) !== account[right]);
  // Anybody can sign up with an address that isn't theirs.
  if (!account.email_verified && changes.some((right) => !account[right])) {
    throw overtaken("Admin users must have their email verified.", "Nothing was changed.");
  }
  // Only admin matters here; superuser can still be taken from the last manager.
  if (changes.includes("admin") && isLastManager(db, person_id)) {
    throw overtaken(
      "Nobody else manages the staff's accounts.",
      "Without this right, nobody could give it back. Nothing was changed.",
    );
  }
  // A role and the note of who changed it are stored together or not at all, also when both rights
  // change at once.
  const deeds = db.transaction(() =>
    changes.map((role) => {
      // The view is from before the change, so true means that the right is now being taken away.
      // The wording of the deed below depends on the same old value.
      if (account[role]) {
        db.remove("person_role", { person_id, role });
      } else db.put("person_role", { person_id, role });
      const deed = account[role] ? `is no longer ${role}` : `is ${role}`;
      noteDeed(request, person_id, deed);
      return `${email} ${deed}`;
    }),
  );
  return { debug_messages: deeds.length ? deeds : ["Nothing was changed."] };
}
