/*
 * Creates, edits, deletes and merges school records for staff. Saving and merging share
 * `wantedFields`, which turns a request into columns and leaves out those it doesn't mention. Each
 * change runs in one transaction together with its deed, and other rows are pointed away from a
 * record before it is removed. A record with a school account can't be deleted, only merged, so
 * that the account isn't lost on the way.
 */
import type { StaffSchoolRecord } from "../../../src/core/records/school_records";
import { overtaken, refused } from "../../http/errors";
import { newId } from "../../ids";
import type { SchoolRecordRow } from "../../people/school_records";
import { countryCode, regionCode } from "../../schools/directory/places";
import { noteDeed } from "../../core/deeds";
import type { StaffRequest } from "../rights";
import { presentRecord, recordRow } from "./records";

/** In the table; those of requests have the same names, but for the parent. */
const OPTIONAL_TEXTS = ["street", "zip", "external_id", "national_id", "website"] as const;
const LONGEST_TEXT = 200;
const LONGEST_PLACE = 40;

const titleOf = ({ name, school_record_id }: SchoolRecordRow) => `${name} (${school_record_id})`;

/** What the request says about a record. What it leaves out stays as it is. */
function wantedFields({ db, parameters }: StaffRequest, ownIds: readonly string[], before?: SchoolRecordRow) {
  const country = countryCode(parameters.text("country")).slice(0, 60);
  // The code of a region depends on the country, so the earlier state is read again under the
  // country now given. A new record without a state gets an empty one.
  const state = parameters.typed("state") ?? before?.state ?? "";
  const parentId = parameters.typed("parent_school_record");
  // One that becomes part of this record can't stand above it.
  if (parentId && ownIds.includes(parentId)) throw refused("A school can't be its own parent.");
  if (parentId) recordRow(db, parentId);
  const texts = OPTIONAL_TEXTS.map((name) => [name, parameters.typed(name)?.slice(0, LONGEST_TEXT)] as const);
  // Spreading `false` adds no key, so a field that wasn't sent is not written. For the parent
  // there are three cases: not sent leaves it alone, an empty text clears it, and an id sets it.
  return {
    name: parameters.text("name").trim().slice(0, LONGEST_TEXT),
    city: parameters.text("city").trim().slice(0, LONGEST_PLACE),
    state: regionCode(country, state).slice(0, LONGEST_PLACE),
    country,
    ...Object.fromEntries(texts.filter(([, text]) => text !== undefined)),
    ...(parentId !== undefined && { parent_id: parentId || null }),
    ...(parameters.has("is_closed") && { is_closed: parameters.flag("is_closed") }),
  };
}

export function saveRecord(request: StaffRequest): { school: StaffSchoolRecord } {
  const { service, db, parameters } = request;
  const knownId = parameters.optionalText("school_record_id");
  const id = knownId ?? newId("school");
  return db.transaction(() => {
    const before = knownId ? recordRow(db, knownId) : undefined;
    // Only a new record gets a creation date; an edit must not move it.
    db.put("school_record", {
      school_record_id: id,
      ...(!before && { create_date: service.now() }),
      ...wantedFields(request, [id], before),
    });
    noteDeed(request, id, before ? "school record edited" : "school record created");
    return { school: presentRecord(recordRow(db, id)) };
  });
}

export function deleteRecord(request: StaffRequest): { deleted_school: string } {
  const { db, parameters } = request;
  return db.transaction(() => {
    const record = recordRow(db, parameters.text("school_id"));
    const { school_record_id: id, org_id } = record;
    if (org_id) {
      throw overtaken("This school has an account at Kivora.", "Merge its record into another one instead.");
    }
    // The schools below it stay, but without a parent. This comes before the removal, so that none
    // points to a record that is gone.
    db.run("UPDATE school_record SET parent_id = NULL WHERE parent_id = @id", { id });
    db.remove("school_record", { school_record_id: id });
    noteDeed(request, id, "school record deleted");
    return { deleted_school: titleOf(record) };
  });
}

/** The old record's people, schools and account go over to the master. */
export function mergeRecords(request: StaffRequest): { old_school: string; master_school: string } {
  const { db, parameters } = request;
  // The "new" id is the master, which stays; the "old" one is removed at the end.
  const [id, oldId] = [parameters.text("new_school_id"), parameters.text("old_school_id")];
  if (id === oldId) throw refused("These are the same record.");
  return db.transaction(() => {
    const [master, old] = [recordRow(db, id), recordRow(db, oldId)];
    // The account that was chosen wins, then the master's, then the old record's. An empty text
    // counts as a choice: `??` keeps it, the check below lets it through, and the merged record
    // ends without an account.
    const org = parameters.typed("org") ?? master.org_id ?? old.org_id;
    if (org && ![master.org_id, old.org_id].includes(org)) {
      throw refused("This school account belongs to neither record.");
    }
    // Both ids are passed, as neither record may become the parent of what they turn into.
    const fields = wantedFields(request, [id, oldId], master);
    db.put("school_record", { school_record_id: id, ...fields, org_id: org || null });
    db.run("UPDATE person SET school_record_id = @id WHERE school_record_id = @oldId", { id, oldId });
    // `nullif` covers a master that stood below the old record. If the old one is above M and C
    // and is merged into M, C moves below M, while M gets no parent instead of itself.
    db.run("UPDATE school_record SET parent_id = nullif(@id, school_record_id) WHERE parent_id = @oldId", {
      id,
      oldId,
    });
    db.remove("school_record", { school_record_id: oldId });
    noteDeed(request, id, `school record ${oldId} merged into it`);
    // The old title comes from the row read at the start, since that record is gone; the master is
    // read again to show its new name.
    return { old_school: titleOf(old), master_school: titleOf(recordRow(db, id)) };
  });
}
