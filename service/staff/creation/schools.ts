/*
 * Makes and changes schools for staff. Both ways lead through save, which checks the form and
 * writes the school, its directory entry, its roster ids and its notes, and counts on its callers
 * to have opened a transaction, as it can refuse after it has begun to write. Making a school adds
 * an empty row before that and administrators after it, and mails them once all is stored.
 */
import type { OrgInfo } from "../../../src/core/records/school";
import { presentOrg } from "../../schools/present_school";
import { noteDeed } from "../../core/deeds";
import { gone, refused } from "../../http/errors";
import { newId } from "../../ids";
import { refuseBlockedName } from "../../people/blocked_words";
import { outsideIds } from "../../people/roster_ids";
import { districtRow, orgRow } from "../../people/rows";
import { changeOutsideIds } from "../../people/roster_ids";
import { changeSchoolSettings, type SchoolSettings } from "../../people/school_settings";
import { connectRosters } from "../../schools/roster_sync/connections";
import { checkedDomain } from "../../schools/settings/school_settings";
import { isStaffAddress, type StaffRequest } from "../rights";
import { addAdmins, inviteAdmins, readAdmins } from "./new_admins";

/**
 * Administrators are required here and only here; an edit doesn't read them.
 */
export function createSchool(request: StaffRequest): { org: OrgInfo } {
  const { service, db, parameters } = request;
  const org_id = newId("org");
  const admins = readAdmins(parameters);
  if (!admins.length) throw refused("Please add at least 1 admin");
  const waiting = db.transaction(() => {
    // Kivora's own people make schools only to try something.
    const is_test = admins.some(({ admin_email }) => isStaffAddress(service, admin_email)) || undefined;
    // An empty row has to come first, because save looks the school up and refuses when there is
    // none.
    db.put("org", { org_id, name: "", district_id: null, settings: "{}", create_date: service.now() });
    changeSchoolSettings(db, org_id, { is_test });
    save(request, org_id, "school created");
    return addAdmins(service, admins, "org_admin", org_id);
  });
  // Only those without a way in of their own are in this list, and they are written to after the
  // transaction, so that nobody is invited to a school that was undone.
  inviteAdmins(service, waiting, "org_admin");
  return { org: present(request, org_id) };
}

export function editSchool(request: StaffRequest): { org: OrgInfo } {
  const org_id = request.parameters.text("org_id");
  // Without the transaction, a directory entry that is refused would leave the new name and
  // domains behind.
  request.db.transaction(() => save(request, org_id, "school changed"));
  return { org: present(request, org_id) };
}

const present = (request: StaffRequest, org_id: string) =>
  presentOrg(request.service, request.session, orgRow(request.db, org_id)!);

function save(request: StaffRequest, org_id: string, deed: string): void {
  const { service, db, parameters } = request;
  const school = orgRow(request.db, org_id);
  if (!school) throw gone("This school no longer exists.");
  const name = parameters.text("org_name").trim();
  if (!name) throw refused("School name required");
  // The present name goes along for comparison. For a school just made it is still empty.
  refuseBlockedName(db, name, school.name);
  const settings = {
    valid_domains: readDomains(parameters.text("domains")),
    lesson_restriction_controls_enabled: parameters.optionalFlag("lesson_restriction_enabled"),
  } satisfies Partial<SchoolSettings>;
  // A district that isn't sent stays the one the school has, and is checked and connected below
  // all the same.
  const district_id = parameters.optionalText("district_id") ?? school.district_id;
  if (district_id && !districtRow(db, district_id)) throw gone("This district no longer exists.");
  db.change("org", { org_id, name, district_id, settings });
  takeSchoolRecord(request, org_id);
  // The ids are stored before connectRosters runs, which is given only the district and so must
  // find them in the database.
  changeRosterId(request, org_id, "clever", parameters.typed("clever_id"));
  changeRosterId(request, org_id, "classlink", parameters.typed("classlink_sourced_id"));
  if (district_id) connectRosters(service, district_id);
  // The two notes are written apart, and only when sent, so a form with one of them doesn't touch
  // the other.
  if (parameters.has("high_value")) {
    db.put("org_note", { org_id, is_high_value: parameters.flag("high_value") });
  }
  if (parameters.has("salesforce_id")) {
    db.put("org_note", { org_id, salesforce_id: parameters.text("salesforce_id") });
  }
  noteDeed(request, org_id, deed);
}

/** The form shows the only id that there is, and replaces or empties that one. Several are left alone. */
function changeRosterId(
  { db }: StaffRequest,
  org_id: string,
  provider: "clever" | "classlink",
  typed?: string,
): void {
  // Undefined means that the form had no such field, whereas an empty text goes on and empties the
  // id.
  if (typed === undefined) return;
  const known = outsideIds(db, org_id, provider);
  // With one id or none, the typed text is the whole new value. With known ids a and b and c
  // typed, the value is "a,b,c", so neither is lost to a form that couldn't show them.
  changeOutsideIds(db, org_id, provider, known.length > 1 ? [...known, typed].join(",") : typed);
}

/** A school has one place in the directory, and a place has one school. */
function takeSchoolRecord({ db, parameters }: StaffRequest, org_id: string): void {
  const school_record_id = parameters.text("school_record_id");
  const record = db.get<{ org_id: string | null }>(
    "SELECT org_id FROM school_record WHERE school_record_id = @school_record_id",
    { school_record_id },
  );
  if (!record) throw gone("This school isn't in the directory.");
  // An entry that this school already has passes, so saving the form again without a change works.
  if (record.org_id && record.org_id !== org_id) {
    throw refused(
      "Another school has this school record",
      "Please select a different one, or create a new one.",
    );
  }
  // One statement takes the new entry and lets go of the old. If the school had school.3 and picks
  // school.5, both rows match: school.5 gets the school's id and school.3 gets NULL.
  db.run(
    `UPDATE school_record SET org_id = iif(school_record_id = @school_record_id, @org_id, NULL)
     WHERE school_record_id = @school_record_id OR org_id = @org_id`,
    { school_record_id, org_id },
  );
}

/** A new school sends them as they were typed, a known one the JSON of a text or a list. */
function readDomains(sent: string): string[] {
  const domains = [parsed(sent)]
    .flat()
    .join(" ")
    .split(/[\s,;]+/);
  // Separators at either end leave empty parts, which are dropped here, and the Set keeps a domain
  // that was typed twice only once.
  const valid = new Set(domains.flatMap((domain) => (domain ? checkedDomain(domain.replace(/^@/, "")) : [])));
  if (!valid.size) throw refused("Missing Domain", "A school needs at least one valid domain.");
  return [...valid];
}

/**
 * Plain domains aren't JSON, so a failure to parse is an ordinary case and gives the text back as
 * it came.
 */
function parsed(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}
