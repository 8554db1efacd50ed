import type { Infographic } from "../../../src/core/records/domains";
import { gone } from "../../http/errors";
import { schoolRecord } from "../../people/school_records";
import { makeSchoolInfographic } from "../domains/infographic";
import type { StaffRequest } from "../rights";

/** By the school's entry in the directory: it needs no account at Kivora. */
export function schoolInfographic(request: StaffRequest): Promise<Infographic> {
  const record = schoolRecord(request.db, request.parameters.text("school_record_id"));
  if (!record) throw gone("This school is no longer in the directory.");
  return makeSchoolInfographic(request, { schoolRecordId: record.school_record_id }, record.name);
}
