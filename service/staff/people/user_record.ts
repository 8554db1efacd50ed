/*
 * Finds an account by what was typed and presents it as one record for staff or support. An id or
 * address is tried first, and the wider search by school id, roster id or telephone follows only
 * for staff. Both paths end in presentUser, which gathers the row, the settings, roles, classes
 * and push tokens, and drops empty fields. Reading a record can store a variation id for the
 * person.
 */
import type { SeveralUsers, UserRecord } from "../../../src/core/records/staff";
import { personSettings } from "../../people/person_settings";
import { ServiceError } from "../../http/errors";
import { presentAuthUser } from "../../people/present_account";
import { outsideIds } from "../../people/roster_ids";
import { personRow, type PersonRow } from "../../people/rows";
import type { Service } from "../../service";
import type { StaffRequest } from "../rights";
import { accountTypeOf } from "./account_type";
import { findPerson } from "./found_person";
import { variationOf } from "./variations";

/** The page has words of its own for it. */
const NOBODY_FOUND = 612;
/**
 * Bounds the ids in a reply when many people share a number.
 */
const MOST_MATCHES = 50;

const nobodyFound = (typed: string) =>
  new ServiceError(NOBODY_FOUND, "Nobody was found.", `Kivora knows no account by "${typed}".`);

/** By id or address, by a number of the school or a roster, or by telephone. */
export function lookUpUser({ service, db, parameters }: StaffRequest): UserRecord | SeveralUsers {
  const typed = parameters.text("user_q").trim();
  const known = findPerson(db, typed);
  if (known) return presentUser(service, known);
  // UNION drops duplicates, so somebody who matches by both school id and roster id counts once
  // and is presented directly. The join leaves out ids whose owner is not a person.
  const ids = db.column(
    `SELECT person_id FROM person WHERE org_person_id = @typed OR mobile_number = @typed
     UNION SELECT owner_id FROM outside_id JOIN person ON person_id = owner_id WHERE outside_id = @typed
     LIMIT ${MOST_MATCHES}`,
    { typed },
  );
  if (ids.length > 1) return { multiple_users_found: ids };
  if (!ids[0]) throw nobodyFound(typed);
  // Both halves of the query take their ids from existing people, so the row is there.
  return presentUser(service, personRow(db, ids[0])!);
}

/**
 * Support must know the id or the address: a telephone or school id finds nobody here.
 */
export function userData({ service, db, parameters }: StaffRequest): UserRecord {
  const typed = parameters.text("query").trim();
  const row = findPerson(db, typed);
  if (!row) throw nobodyFound(typed);
  return presentUser(service, row);
}

/** Field by field: what lets somebody into an account is never among them. */
function presentUser(service: Service, row: PersonRow): UserRecord {
  // The row is copied by named fields, so a new column stays out of the reply until somebody adds
  // it. Of the password, the record says only whether there is one.
  const { db } = service;
  const { person_id } = row;
  const user = presentAuthUser(service, person_id);
  const settings = personSettings(row);
  const tokensOf = (kind: string) =>
    db.column("SELECT token FROM push_token WHERE person_id = @person_id AND kind = @kind ORDER BY token", {
      person_id,
      kind,
    });
  return {
    person_info: filled({
      _dy_person_id: person_id,
      _dy_display_name: row.display_name,
      _dy_first_name: row.first_name,
      _dy_last_name: row.last_name,
      _dy_email: row.email ?? undefined,
      _dy_email_verified: Boolean(row.email_verified),
      _dy_email_undeliverable: settings.email_undeliverable ?? undefined,
      _dy_account_type: accountTypeOf(db, row),
      _dy_has_password: row.password_hash !== null,
      _dy_mobile_number: row.mobile_number ?? undefined,
      _dy_create_date: row.create_date,
      _dy_language: row.language,
      _dy_variation_id: variationOf(db, row),
      _dy_max_active_classes: settings.max_active_classes,
      _dy_community_status: settings.community_status,
      _dy_org_person_id: row.org_person_id,
      _dy_clever_ids: outsideIds(db, person_id, "clever"),
      _dy_classlink_ids: outsideIds(db, person_id, "classlink"),
      _dy_teaches: user.teaches_ids,
      _dy_archived_teaches: user.archived_teaches_ids,
      _dy_attends: user.attends_ids,
      _dy_children: user.children_ids,
      _dy_org_teaches: user.org_teaches_orgs_ids,
      _dy_org_admin_orgs: user.org_admin_org_ids,
      _dy_district_admin_districts: user.district_admin_district_ids,
    }),
    roles: user.roles,
    ios_tokens: tokensOf("apn"),
    android_tokens: tokensOf("gcm"),
  };
}

/** Without what says nothing. */
function filled<Info extends object>(info: Info): Info {
  // False and 0 count as information and stay: an unverified address shows as false, and a limit
  // of 0 classes as 0.
  const isEmpty = (value: unknown) =>
    value === null || value === "" || (Array.isArray(value) && !value.length);
  return Object.fromEntries(Object.entries(info).filter(([, value]) => !isEmpty(value))) as Info;
}
