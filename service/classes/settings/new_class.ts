/*
 * Creates a class for a teacher: the request settles the school and the name, then one transaction
 * checks the teacher's limit and writes the class together with its first member. The school is
 * chosen before anything is written, and the finished row is read back to build the answer. Other
 * code can call addClass by itself, but has to bring its own transaction and a school it has
 * already checked.
 */
import type { ClassSettings } from "../../../src/core/records/class_settings";
import type { ClassInfo } from "../../../src/core/records/class_info";
import { personSettings } from "../../people/person_settings";
import type { Database } from "../../database/database";
import type { ApiRequest } from "../../http/api";
import { overtaken } from "../../http/errors";
import { newId } from "../../ids";
import { allow, type PersonSession } from "../../rights";
import { changedClassSettings } from "../../people/class_settings";
import { belongsToSchool } from "../../people/listed_teachers";
import { presentClass } from "../../people/present_class";
import { rolesOf, taughtSchools } from "../../people/roles";
import { teachesAtSchool } from "../../people/rights";
import { classRow, personRow } from "../../people/rows";
import { settingsOfNewClass } from "../../people/school_choices";
import type { Service } from "../../service";
import { givenClassName } from "./edit_class";

export function createClass(request: ApiRequest<PersonSession>): { class: ClassInfo } {
  const { service, db, parameters, session } = request;
  const orgId = schoolOfNewClass(request);
  const name = givenClassName(parameters.text("class_name"));
  // The limit is counted and both rows are written in one transaction, so a failure between them
  // leaves no class without its teacher.
  const classId = db.transaction(() =>
    addClass(service, session.personId, {
      orgId,
      name,
      settings: changedClassSettings(parameters),
    }),
  );
  return { class: presentClass(service, classRow(db, classId)!, session) };
}

/**
 * One of those to which the teacher belongs. Everybody else has classes of their own, also who only helps in a class of a school:
 * the invitation was to that one.
 */
export function schoolOfNewClass({ db, parameters, session }: ApiRequest<PersonSession>): string | undefined {
  const { personId } = session;
  allow(rolesOf(db, personId).includes("teacher"));
  const orgId = parameters.optionalText("org_id");
  // Asking for a school where the person does not teach is refused, not silently replaced by
  // another school.
  allow(!orgId || teachesAtSchool(db, personId, orgId));
  const schools = taughtSchools(db, personId).filter(({ org_id }) => belongsToSchool(db, personId, org_id));
  // Without a requested school the first one counts, and with none at all the class stays outside
  // schools. A requested school that the filter has dropped gives undefined too, never a different
  // school.
  return (schools.find(({ org_id }) => org_id === orgId) ?? (orgId ? undefined : schools[0]))?.org_id;
}

interface NewClass {
  name: string;
  /** Teachers without a school have classes of their own. */
  orgId?: string;
  settings: Partial<ClassSettings>;
}

/** Call it in a transaction. */
export function addClass(
  { db, now }: Service,
  teacherId: string,
  { name, orgId, settings }: NewClass,
): string {
  // Comes before the first write, and so counts the classes without the new one.
  refuseFurtherClass(db, teacherId);
  const class_id = newId("class");
  const create_date = now();
  db.put("class", {
    class_id,
    org_id: orgId,
    class_name: name,
    create_date,
    settings: settingsOfNewClass(db, orgId, settings),
  });
  db.put("class_member", { class_id, person_id: teacherId, role: "teacher", join_date: create_date });
  return class_id;
}

/** Only where Kivora's staff have set a limit. */
function refuseFurtherClass(db: Database, teacherId: string): void {
  const { max_active_classes: most } = personSettings(personRow(db, teacherId)!);
  // Only a missing limit means no limit; a limit of 0 refuses the very first class.
  if (most === undefined) return;
  const count = db.count(
    `SELECT count(*) FROM class_teacher JOIN class USING (class_id)
     WHERE person_id = @teacherId AND archive_date IS NULL`,
    { teacherId },
  );
  // With a limit of 3, a teacher with two active classes gets a third, and one with three is
  // refused. Archived classes take no room.
  if (count < most) return;
  throw overtaken(
    "Your account has no room for another class.",
    "Please archive one first, or write to Kivora Support.",
  );
}
