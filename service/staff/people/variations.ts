/*
 * Keeps the id by which feature flags know a person: gives it out, finds people by it, and
 * replaces it. The id lies in the person's settings and is made at first need, so asking for it
 * can write. A reset goes through the same function as the first id and overwrites the former one.
 */
import { randomUUID } from "node:crypto";
import type { RecordList } from "../../../src/core/records/account";
import type { VariationPerson } from "../../../src/core/records/staff";
import { changePersonSettings, personSettings } from "../../people/person_settings";
import { featureFlags } from "../../core/feature_flags";
import type { Database } from "../../database/database";
import { list } from "../../http/record_list";
import type { PersonRow } from "../../people/rows";
import { noteDeed } from "../../core/deeds";
import type { StaffRequest } from "../rights";
import { presentFound } from "./names";
import { requestedPerson } from "./requested_person";

/** By which the service of feature flags knows somebody. They get one when it is first asked for. */
export function variationOf(db: Database, row: PersonRow): string {
  // A stored id is kept, so repeated look-ups give the same one.
  return personSettings(row).variation_id ?? newVariation(db, row.person_id);
}

function newVariation(db: Database, personId: string): string {
  const variation_id = randomUUID();
  changePersonSettings(db, personId, { variation_id });
  return variation_id;
}

export function lookUpVariation({ service, db, parameters }: StaffRequest): RecordList<VariationPerson> {
  // Somebody whose id was never made can't be found here.
  const variation_id = parameters.text("variation_id").trim();
  const rows = db.all<PersonRow>(
    "SELECT * FROM person WHERE json_extract(settings, '$.variation_id') = @variation_id ORDER BY display_name",
    { variation_id },
  );
  // Flag values become text: a string stays as it is, and true becomes "true".
  return list(
    rows.map((row) => ({
      ...presentFound(db, row),
      variation_id,
      feature_flags: Object.entries(featureFlags(service, row.person_id)).map(([name, value]) => ({
        name,
        variation: typeof value === "string" ? value : JSON.stringify(value),
      })),
    })),
  );
}

export function resetVariation(request: StaffRequest): { variation_id: string } {
  const { person_id } = requestedPerson(request, "user_id");
  // From here on, a search for the former id no longer finds this person.
  const variation_id = newVariation(request.db, person_id);
  noteDeed(request, person_id, "got a new variation id");
  return { variation_id };
}
