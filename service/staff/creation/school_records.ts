/*
 * Changes an entry of the school directory and answers with the entry as it is then stored.
 */
import type { SchoolRecord } from "../../../src/core/records/school";
import { gone } from "../../http/errors";
import { schoolRecord } from "../../people/school_records";
import { describedSchool } from "../../schools/directory/described_school";
import { noteDeed } from "../../core/deeds";
import type { StaffRequest } from "../rights";

export function editSchoolRecord(request: StaffRequest): { school_record: SchoolRecord } {
  const { db, parameters } = request;
  const school_record_id = parameters.text("school_record_id");
  // The same put makes new rows elsewhere, so an unknown id has to be stopped before it.
  if (!schoolRecord(db, school_record_id)) throw gone("This school isn't in the directory.");
  db.put("school_record", { school_record_id, ...describedSchool(parameters) });
  noteDeed(request, school_record_id, "school record changed");
  return { school_record: schoolRecord(db, school_record_id)! };
}
