/*
 * Finds one record for a staff member from whatever was typed and answers with its stored fields,
 * a short preview and its type. The typed text goes to storedRecord as an id first, and then as an
 * email address or outside id that leads to an id. Several matches come back as a list of ids to
 * choose from, and no match at all is refused.
 */
import type { FoundObject, RecordPreview } from "../../../src/core/records/browsers";
import { gone } from "../../http/errors";
import { rolesOf, taughtSchools } from "../../people/roles";
import { personRow } from "../../people/rows";
import { photoUrl } from "../../people/icons";
import { accountTypeOf } from "../people/account_type";
import type { StaffRequest } from "../rights";
import { KINDS } from "./kinds";
import { storedRecord } from "./stored_record";

/**
 * The limit holds for the whole UNION, so addresses and outside ids share these 50 places.
 */
const MOST_MATCHES = 50;

/** Whose links carry a token, without which these lead nowhere. */
const SHARED = ["item", "activity"];

/** By id, by address, or by an id that a roster has given. */
export function lookUpObject(request: StaffRequest): FoundObject {
  const { db, parameters } = request;
  const typed = parameters.text("object_id").trim();
  const ids = db.column(
    `SELECT person_id FROM person WHERE email = @typed
     UNION SELECT owner_id FROM outside_id WHERE outside_id = @typed LIMIT ${MOST_MATCHES}`,
    { typed },
  );
  // With no match the id falls back to the typed text itself, so the message below can still name
  // what was typed.
  const [id = typed] = ids;
  // A record whose own id was typed wins over all matches. Otherwise a single match is followed,
  // while two or more are left for staff to choose from.
  const found = storedRecord(db, typed) ?? (ids.length < 2 ? storedRecord(db, id) : undefined);
  if (!found && ids.length > 1) return { multiple_objects_found: ids };
  if (!found) throw gone("Nothing was found.", `Kivora knows no record by "${typed}".`);
  const { kind, record } = found;
  // The typed text may have been an address, so the queries below go by the key of the record that
  // was found.
  const ownId = String(record[kind.key]);
  return {
    dy_object: {
      ...record,
      ...(SHARED.includes(kind.table) &&
        db.get<{ share_token: string }>(`SELECT share_token FROM ${kind.table} WHERE ${kind.key} = @ownId`, {
          ownId,
        })),
    },
    api_dict: previewOf(request, ownId, record),
    object_prefixes: Object.keys(KINDS),
    type: kind.type,
  };
}

function previewOf(
  { service, db }: StaffRequest,
  id: string,
  record: Record<string, unknown>,
): RecordPreview {
  switch (id.split(".")[0]) {
    case "person": {
      const row = personRow(db, id)!;
      const { display_name, email, mobile_number, photo } = row;
      return {
        display_name,
        profile_photo_url: photoUrl(service, photo),
        roles: rolesOf(db, id),
        email: email ?? undefined,
        mobile_number: mobile_number ?? undefined,
        account_type: accountTypeOf(db, row),
        org_id: taughtSchools(db, id)[0]?.org_id,
      };
    }
    case "class":
      return { name: record.class_name as string, org_id: record.org_id as string | undefined };
    case "tag":
      return { tag_name: record.tag_name as string };
    case "item":
      return { main_image_url: photoUrl(service, record.image as string | undefined) };
    default:
      return {};
  }
}
