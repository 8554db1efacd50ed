import type { LtiLaunchClass, LtiTeacherInfo } from "../../src/core/records/lms";
import { teachersLaunch, type LaunchRow } from "../accounts/launches";
import type { Database } from "../database/database";
import type { ApiRequest } from "../http/api";
import { overtaken } from "../http/errors";
import { allow, type PersonSession } from "../rights";
import { districtSettings } from "../people/district_settings";
import { list } from "../http/record_list";
import { districtRow, personRow, type ClassRow } from "../people/rows";
import { isTeacherOf, managesClass } from "../people/rights";

/** All platforms speak the same language; the page has texts for this one. */
const LMS_NAME = "canvas";

/** The class that belongs to the course, as long as it is there. */
function classOfCourse(db: Database, { issuer, course_id }: LaunchRow): ClassRow | undefined {
  return db.get<ClassRow>(
    `SELECT class.* FROM lms_course JOIN class USING (class_id)
     WHERE issuer = @issuer AND course_id = @course_id AND archive_date IS NULL`,
    { issuer, course_id },
  );
}

export function launchClass(request: ApiRequest<PersonSession>): LtiLaunchClass {
  const { db, session } = request;
  const launch = teachersLaunch(request);
  const row = classOfCourse(db, launch);
  if (row && !managesClass(db, session.personId, row.class_id)) {
    throw overtaken(
      "This course belongs to somebody else's class",
      `It is connected to ${row.class_name}. Its teacher can make you a co-teacher there.`,
    );
  }
  return { class_id: row?.class_id, lms_activities_hidden_in_kivora: hidesActivities(db, launch) };
}

/** Some districts want their students to find such activities in the platform alone. */
export function hidesActivities(db: Database, { district_id }: LaunchRow): boolean {
  return districtSettings(districtRow(db, district_id)).lms_activities_hidden_in_kivora ?? false;
}

export function teacherInfo(request: ApiRequest<PersonSession>): LtiTeacherInfo {
  const { db, session } = request;
  const { course_name } = teachersLaunch(request);
  const classes = db.all<{ class_id: string; name: string }>(
    `SELECT class_id, class_name AS name FROM class_teacher JOIN class USING (class_id)
     WHERE person_id = @personId AND archive_date IS NULL
     ORDER BY class.create_date`,
    { personId: session.personId },
  );
  return {
    display_name: personRow(db, session.personId)!.display_name,
    lms_info: { lms_name: LMS_NAME, lms_course_name: course_name },
    teaches: list(classes),
  };
}

/** Connects the course of the launch to a class of its teacher. */
export function connectClass(request: ApiRequest<PersonSession>): void {
  const { db, parameters, session } = request;
  const launch = teachersLaunch(request);
  const class_id = parameters.text("class_id");
  allow(isTeacherOf(db, session.personId, class_id));
  const connected = classOfCourse(db, launch);
  // Somebody else may have been faster; their students work there already.
  if (connected && !managesClass(db, session.personId, connected.class_id)) {
    throw overtaken(
      "This course is connected already",
      `It belongs to ${connected.class_name}. Its teacher can make you a co-teacher there.`,
    );
  }
  db.put("lms_course", { issuer: launch.issuer, course_id: launch.course_id, class_id });
}
