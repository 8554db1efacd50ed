/*
 * Looks up one student's record, either for somebody who manages that student or for the person
 * who is signed in, and has presentStudent shape the reply.
 */
import type { StudentRecord } from "../../src/core/records/school";
import type { ApiRequest } from "../http/api";
import { ServiceError } from "../http/errors";
import { allow, type PersonSession } from "../rights";
import { personRow, presentStudent } from "../school/presenters";
import { managesStudent } from "../school/rights";

interface StudentReply {
  student: StudentRecord;
}

/** Whose work the journal of a school shows. */
export function studentInfo({ service, db, parameters, session }: ApiRequest<PersonSession>): StudentReply {
  const studentId = parameters.text("person_id");
  const row = personRow(db, studentId);
  if (!row) throw new ServiceError(404, "This student no longer exists.");
  allow(managesStudent(db, session.personId, studentId));
  return { student: presentStudent(service, row, true) };
}

export function ownInfo({ service, db, session }: ApiRequest<PersonSession>): StudentReply {
  // Takes the session's person as existing, so there is no 404 here, and asks for no right, since
  // the id comes from the session and not from the request.
  return { student: presentStudent(service, personRow(db, session.personId)!, false) };
}
