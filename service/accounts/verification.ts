/*
 * Takes somebody from the link in their mail to a confirmed address, and teachers on to a school
 * or other work. verifyEmail answers the click and finishes at once where nothing more is needed;
 * otherwise verifyAccount takes the missing details under the same token and finishes then. Both
 * finish through completeVerification, and until then the token isn't used up. suggestSchools
 * helps to pick a school meanwhile.
 */
import type { SchoolRecord } from "../../src/core/records/school";
import type { ApiRequest } from "../http/api";
import { gone } from "../http/errors";
import { rolesOf } from "../people/roles";
import { personRow } from "../people/rows";
import { presentSchoolRecord, schoolOfTeacher } from "../people/school_records";
import { newId } from "../ids";
import { noteReadMail } from "./address_owner";
import { changePersonSettings, personSettings } from "../people/person_settings";
import { mailedTokenOwner, useMailedToken } from "./mailed_tokens";
import { isVerificationDone, noteVerification } from "./verification_mails";

/**
 * The mailed link confirms the address of who is signed in. Teachers also say at which school they work, or what else they do. It
 * holds until both are done.
 */
export function verifyEmail(request: ApiRequest) {
  const { service, db, parameters } = request;
  // Many press the link in their mail twice, and should hear that all is well.
  if (isVerificationDone(service, parameters.text("token"))) {
    return { account_verification_completed: true, needs_sign_in: false, test_account: false };
  }
  const personId = ownerOfLink(request);
  noteReadMail(request, personId);
  noteVerification(service, parameters.text("token"), "click_date");
  const row = personRow(db, personId)!;
  // Whoever isn't a teacher has nothing to add. A teacher is done with either a school or a
  // described line of work.
  const isComplete =
    !rolesOf(db, personId).includes("teacher") ||
    schoolOfTeacher(db, row) !== null ||
    personSettings(row).work !== undefined;
  // completeVerification runs only if isComplete, so a teacher with details missing gets false
  // here and keeps the link.
  const needs_sign_in = isComplete && !completeVerification(request, personId);
  return { account_verification_completed: isComplete, needs_sign_in, test_account: false };
}

export function verifyAccount(request: ApiRequest) {
  const { db, parameters } = request;
  const personId = ownerOfLink(request);
  if (parameters.text("verification_type") === "custom") {
    const work = [
      parameters.text("user_role"),
      parameters.text("user_custom_record"),
      parameters.text("country"),
    ];
    // Three answers become one text, such as "Tutor, Music, Norway"; verifyEmail only asks whether
    // it is there.
    changePersonSettings(db, personId, { work: work.join(", ").slice(0, 500) });
  } else {
    const schoolRecordId = parameters.optionalText("school_record_id") ?? addSchool(request);
    // The EXISTS keeps an id that no school has out of the person's row. No row changes then, and
    // the answer is gone.
    const changed = db.run(
      `UPDATE person SET school_record_id = @schoolRecordId WHERE person_id = @personId
       AND EXISTS (SELECT 1 FROM school_record WHERE school_record_id = @schoolRecordId)`,
      { schoolRecordId, personId },
    );
    if (!changed) throw gone("This school isn't in the directory.");
  }
  return { needs_sign_in: !completeVerification(request, personId) };
}

/** Unless the address still waits for a sign-in, to which the link leads then. */
function completeVerification({ service, db, parameters }: ApiRequest, personId: string): boolean {
  // Reads the row afresh. With the address unconfirmed, the token isn't used and complete_date
  // stays empty, so isVerificationDone doesn't call the link done.
  if (!personRow(db, personId)!.email_verified) return false;
  const token = parameters.text("token");
  useMailedToken(service, token, "verification");
  noteVerification(service, token, "complete_date");
  return true;
}

function addSchool({ db, service, parameters }: ApiRequest): string {
  const school_record_id = newId("school");
  db.put("school_record", {
    school_record_id,
    name: parameters.text("school_name").slice(0, 200),
    city: parameters.text("city").slice(0, 40),
    state: parameters.text("state_province").slice(0, 40),
    country: parameters.text("country").slice(0, 60),
    create_date: service.now(),
  });
  return school_record_id;
}

function ownerOfLink({ service, parameters }: ApiRequest): string {
  const token = parameters.text("token");
  // Refuses a link that has ended, in the same words as everywhere.
  return mailedTokenOwner(service, token, "verification") ?? useMailedToken(service, token, "verification");
}

/** Schools of people whose addresses end alike. */
export function suggestSchools({ service, db, parameters, session }: ApiRequest): {
  school_results: SchoolRecord[];
} {
  const token = parameters.optionalText("token");
  // A token goes before the session, so a teacher who isn't signed in yet gets suggestions too.
  const personId = token ? mailedTokenOwner(service, token, "verification") : session?.personId;
  // Takes what follows the @, the same part that substr and instr cut from the stored addresses.
  const domain = personId && personRow(db, personId)?.email?.split("@")[1];
  const rows = db.all<Parameters<typeof presentSchoolRecord>[1]>(
    `SELECT DISTINCT school_record.* FROM school_record JOIN person USING (school_record_id)
     WHERE substr(email, instr(email, '@') + 1) = @domain LIMIT 10`,
    { domain: domain || undefined },
  );
  return { school_results: rows.map((row) => presentSchoolRecord(db, row)) };
}
