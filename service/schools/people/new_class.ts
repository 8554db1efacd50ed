import { TEACHER_SEPARATOR, type ListedStudent } from "../../../src/core/records/school_people";
import { givenClassName } from "../../classes/settings/edit_class";
import { addClass } from "../../classes/settings/new_class";
import type { ClassInfo } from "../../../src/core/records/class_info";
import type { Database } from "../../database/database";
import type { ApiRequest } from "../../http/api";
import { gone } from "../../http/errors";
import { replyInPieces } from "../../http/reply_in_pieces";
import type { PersonSession } from "../../rights";
import { administeredSchool } from "../../people/administered_school";
import { isAwaited } from "../../people/awaited";
import { changedClassSettings } from "../../people/class_settings";
import { presentClass } from "../../people/present_class";
import { classRow, personRow } from "../../people/rows";
import { isListed } from "../../people/listed_teachers";

/** Of several links to activate an account one works, so that they don't get another with each class. */
const HOW_TO_BEGIN =
  'To see it, please activate your account first: with the link in the mail "Activate your Kivora account", or on the sign-in page with Google or "Forgot Password?".';

/** A class with teachers of the school. They hear of it by mail. */
export function createSchoolClass(request: ApiRequest<PersonSession>): { class: ClassInfo } {
  const { service, db, parameters, session } = request;
  const orgId = administeredSchool(request);
  const name = givenClassName(parameters.text("class_name"));
  const teacherIds = [...new Set(parameters.text("teacher_ids").split(TEACHER_SEPARATOR))];
  for (const id of teacherIds) {
    if (!isListed(db, orgId, id)) throw gone("This teacher isn't at your school.");
  }
  const classId = db.transaction(() => {
    const [first, ...others] = teacherIds;
    const settings = changedClassSettings(parameters);
    const class_id = addClass(service, first!, { name, orgId, settings });
    for (const person_id of others) {
      db.put("class_member", { class_id, person_id, role: "teacher", join_date: service.now() });
    }
    return class_id;
  });
  for (const id of teacherIds) {
    const { email } = personRow(db, id)!;
    if (!email) continue;
    service.outbox.send({
      to: email,
      subject: `You teach ${name} on Kivora`,
      text: `Your school has made this class for you. ${isAwaited(db, id) ? HOW_TO_BEGIN : "You see it when you sign in to your account."}`,
      link: `${service.pageOrigin}/#/class/${encodeURIComponent(classId)}`,
    });
  }
  return { class: presentClass(service, classRow(db, classId)!, session) };
}

const SLICE = 1000;

/** Whom a class can take: also those in the archive, unless another school has them now. A large school has tens of thousands. */
export function allStudents(request: ApiRequest<PersonSession>): Response {
  return replyInPieces(request.context, studentsOf(request.db, administeredSchool(request)));
}

function* studentsOf(db: Database, orgId: string): Generator<string> {
  yield '{"status":"OK","response":{"students":[';
  let last: ListedStudent | undefined;
  for (;;) {
    const slice = db.all<ListedStudent>(
      `SELECT person_id, first_name, last_name, home_school.display_name, org_person_id, archive_date
       FROM home_school JOIN person USING (person_id) WHERE org_id = @orgId
         AND folded(home_school.display_name) >= folded(@name)
         AND (folded(home_school.display_name), person_id) > (folded(@name), @id)
       ORDER BY folded(home_school.display_name), person_id LIMIT ${SLICE}`,
      { orgId, name: last?.display_name ?? "", id: last?.person_id ?? "" },
    );
    if (slice.length) yield (last ? "," : "") + JSON.stringify(slice).slice(1, -1);
    if (slice.length < SLICE) break;
    last = slice.at(-1);
  }
  yield "]}}";
}
