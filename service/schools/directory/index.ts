import type { SchoolRecord } from "../../../src/core/records/school";
import { refuseBlockedName } from "../../people/blocked_words";
import type { ApiRequest } from "../../http/api";
import { gone } from "../../http/errors";
import { newId } from "../../ids";
import { allow, anyone, person, type PersonSession } from "../../rights";
import { rolesOf } from "../../people/roles";
import { schoolRecord } from "../../people/school_records";
import { isStaff } from "../../people/rights";
import { noteDeed } from "../../core/deeds";
import type { Subsystem } from "../../subsystem";
import { describedSchool } from "./described_school";
import { locationData } from "./location";
import { school, searchSchools } from "./search";

type Request = ApiRequest<PersonSession>;

/** Whoever names a school as theirs shows up there as a teacher to be added. It gives them no right. */
function join({ db, session }: Request, schoolRecordId: string): { school_record: SchoolRecord } {
  allow(rolesOf(db, session.personId).includes("teacher"));
  const school_record = schoolRecord(db, schoolRecordId);
  if (!school_record) throw gone("This school isn't in the directory.");
  db.change("person", { person_id: session.personId, school_record_id: schoolRecordId });
  return { school_record: schoolRecord(db, schoolRecordId)! };
}

function chooseSchool(request: Request) {
  return join(request, request.parameters.text("school_record_id"));
}

/** Teachers add the school at which they are, Kivora's staff any. */
function addSchool(request: Request) {
  const { service, db, parameters, session } = request;
  const isOwn = parameters.flag("associate_to_user");
  allow(isOwn || isStaff(db, session.personId));
  const school_record_id = newId("school");
  refuseBlockedName(db, parameters.text("school_name"));
  return db.transaction(() => {
    const is_test = !isOwn && parameters.flag("is_test_record");
    db.put("school_record", {
      school_record_id,
      is_test,
      create_date: service.now(),
      ...describedSchool(parameters),
    });
    if (isOwn) return join(request, school_record_id);
    noteDeed(request, school_record_id, "school record created");
    return { school_record: schoolRecord(db, school_record_id)! };
  });
}

/** Teachers find the school at which they are. */
export const directory: Subsystem = {
  addRoutes(api) {
    api.get("/api/school", anyone, school);
    api.get("/api/school/school_search", anyone, searchSchools);
    api.get("/api/app/location_data", anyone, locationData);
    api.post("/api/person/teacher/update_school_record", person, chooseSchool);
    api.post("/api/school/create_school_record", person, addSchool);
    // How well the search works is nothing that a local service could learn from.
    api.post("/api/school/log_query_expansion", person, () => undefined);
  },
};
