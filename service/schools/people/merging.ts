import { tidyName } from "../../../src/core/shared/names";
import { keepForSchool, replaceWaysIn } from "../../accounts/ways_in";
import { mergePeople, refuseAdult } from "../../classes/students/combining";
import type { ApiRequest } from "../../http/api";
import { gone, refused } from "../../http/errors";
import { allow, type PersonSession } from "../../rights";
import { personRow, type PersonRow } from "../../people/rows";
import { administersSchool, allowManaging, schoolsOfStudent } from "../../people/rights";

/**
 * Two accounts of one child become the first. What the page chose of address, school id and photo has to be that of one
 * of the two: a merge is no way to give a student something else.
 */
export function mergeStudents(request: ApiRequest<PersonSession>): void {
  const { service, db, parameters, session } = request;
  const [first, second] = [student(request, "student_id_1"), student(request, "student_id_2")];
  if (first.person_id === second.person_id) throw refused("This is the same student.");
  const chosen = (name: string, field: "email" | "org_person_id" | "photo") =>
    [first, second].find((row) => row[field] && row[field] === parameters.optionalText(name)) ??
    [first, second].find((row) => row[field]);
  const signsIn = chosen("email", "email");
  const { person_id } = first;
  const names = ["first_name", "last_name", "display_name"].map((name) => [
    name,
    tidyName(parameters.typed(name) ?? String(first[name as keyof PersonRow])),
  ]);
  const changes = Object.fromEntries(names) as Record<string, string>;
  const dropped = [first, second].find((row) => row.email && row !== signsIn);
  db.transaction(() => {
    for (const one of [first, second]) keepForSchool(service, session.personId, one.person_id);
    if (dropped) replaceWaysIn(service, dropped.person_id, { email: null });
    mergePeople(service, second.person_id, person_id);
    db.change("person", {
      ...changes,
      person_id,
      display_name: changes.display_name || first.display_name,
      photo: chosen("profile_photo", "photo")?.photo,
      org_person_id: chosen("student_org_id", "org_person_id")?.org_person_id,
      email: signsIn?.email,
      password_hash: signsIn?.password_hash,
      email_verified: signsIn?.email_verified ?? 0,
    });
  });
}

function student({ db, parameters, session }: ApiRequest<PersonSession>, name: string): PersonRow {
  const row = personRow(db, parameters.text(name));
  if (!row) throw gone("This student no longer exists.");
  const { person_id } = row;
  allowManaging(db, session.personId, person_id);
  const orgId = parameters.optionalText("org_id");
  allow(
    !orgId ||
      (administersSchool(db, session.personId, orgId) && schoolsOfStudent(db, person_id).includes(orgId)),
  );
  refuseAdult(db, person_id);
  return row;
}
