import type { NewTeacherReply } from "../../../src/core/records/school_people";
import { tidyName, wholeName } from "../../../src/core/shared/names";
import { mailActivationLink } from "../../accounts/passwords";
import { checkedEmail } from "../../accounts/sign_up";
import type { ApiRequest } from "../../http/api";
import { overtaken, refused } from "../../http/errors";
import { newId } from "../../ids";
import type { PersonSession } from "../../rights";
import { administeredSchool } from "../../people/administered_school";
import { randomIcon } from "../../people/icons";
import { listTeacher, presentTeacher } from "../../people/listed_teachers";
import { personByEmail, personRow } from "../../people/rows";
import type { Service } from "../../service";
import { FIRST_COTEACHER, mayBeListed, presentOutsider, refuseMove, schoolOf, standingOf } from "./transfers";

/** Where the address has an account already, the page asks whether to move that one. */
export function createSchoolTeacher(request: ApiRequest<PersonSession>): NewTeacherReply {
  const { service, db, parameters } = request;
  const orgId = administeredSchool(request);
  const email = parameters.text("email").trim();
  const known = personByEmail(db, email);
  if (known) {
    const school = schoolOf(db, orgId);
    if (!mayBeListed(db, school, known.person_id)) {
      throw overtaken("This address has a Kivora account.", FIRST_COTEACHER);
    }
    refuseMove(standingOf(db, school, known));
    return { teacher_obj: presentOutsider(db, school, known), move_existing_teacher: true };
  }
  const [first_name, last_name] = [parameters.text("first_name"), parameters.text("last_name")];
  const personId = db.transaction(() => addTeacher(service, orgId, { email, first_name, last_name }));
  mailActivationLink(service, personId);
  return { teacher_obj: presentTeacher(db, personRow(db, personId)!) };
}

/** An account without a password, until its owner has followed the mailed link. Call it in a transaction. */
export function addInvitedPerson(
  service: Service,
  invited: { email: string; first_name: string; last_name: string },
): string {
  const { db, now } = service;
  const person_id = newId("person");
  const [first_name, last_name] = [tidyName(invited.first_name), tidyName(invited.last_name)];
  const display_name = wholeName({ first_name, last_name });
  if (!display_name) throw refused("Please enter a name.");
  db.put("person", {
    person_id,
    first_name,
    last_name,
    display_name,
    email: checkedEmail(service, invited.email),
    photo: randomIcon(),
    create_date: now(),
  });
  return person_id;
}

function addTeacher(
  service: Service,
  orgId: string,
  teacher: { email: string; first_name: string; last_name: string },
): string {
  const personId = addInvitedPerson(service, teacher);
  listTeacher(service.db, orgId, personId);
  return personId;
}
