import {
  MOST_COURSES,
  type GoogleCourse,
  type GoogleStudent,
} from "../../../src/core/records/google_courses";
import type { RecordList } from "../../../src/core/records/account";
import type { Database } from "../../database/database";
import type { ApiRequest } from "../../http/api";
import { ServiceError } from "../../http/errors";
import type { PersonSession } from "../../rights";
import { changedClassSettings } from "../../people/class_settings";
import { awaitGoogleStudent } from "../../people/google_roster";
import { addStudents } from "../../people/membership";
import { list } from "../../http/record_list";
import { managedClass } from "../../people/requested_class";
import { managedStudents } from "../../people/rights";
import { Parameters } from "../../http/parameters";
import type { Service } from "../../service";
import { givenClassName } from "./edit_class";
import { addClass, schoolOfNewClass } from "./new_class";
import { nameParts, newStudent, tidyName } from "../students/new_students";

/** As the page sends it, with the grade that the teacher chose. */
type Course = Partial<GoogleCourse> & { gradeLevel?: string };

type ImportedClasses = RecordList<{ class_id: string; name: string }>;

/** A class for each course, all or none. */
export function importGoogleCourses(
  request: ApiRequest<PersonSession>,
  made?: ImportedClasses,
): ImportedClasses {
  const { service, db, parameters, session } = request;
  const orgId = schoolOfNewClass(request);
  const { courses } = (parameters.record("courses") ?? {}) as { courses?: Course[] };
  if (!Array.isArray(courses) || !courses.length || courses.length > MOST_COURSES) {
    throw new ServiceError(400, `Please choose up to ${MOST_COURSES} courses.`);
  }
  return list(
    db.transaction(() => {
      for (const { class_id } of made?.objects ?? []) {
        db.run(
          `DELETE FROM class WHERE class_id = @class_id
           AND NOT EXISTS (SELECT 1 FROM item WHERE item.class_id = class.class_id)`,
          { class_id },
        );
      }
      return courses.map((course) => {
        const name = givenClassName(String(course.normalizedName ?? course.name ?? ""));
        refuseImported(db, session.personId, String(course.id ?? ""));
        const settings = changedClassSettings(
          new Parameters([
            ["student_sign_in_mode_v2", "google"],
            ["grade_level", course.gradeLevel],
          ]),
        );
        const class_id = addClass(service, session.personId, { name, orgId, settings });
        db.change("class", { class_id, google_course_id: String(course.id ?? "") });
        addRoster(service, session.personId, class_id, course);
        return { class_id, name };
      });
    }),
  );
}

/** Takes over the name and the new students. Whoever has left the course stays: their work would leave with them. */
export function updateFromGoogleCourse(request: ApiRequest<PersonSession>): { name: string } {
  const { service, db, parameters, session } = request;
  const { class_id, google_course_id } = managedClass(request);
  const course = (parameters.record("course") ?? {}) as Course;
  if (google_course_id === null || google_course_id !== String(course.id)) {
    throw new ServiceError(409, "This class belongs to another Google course.");
  }
  const name = givenClassName(String(course.normalizedName ?? course.name ?? ""));
  db.transaction(() => {
    db.change("class", { class_id, class_name: name });
    addRoster(service, session.personId, class_id, course);
  });
  return { name };
}

/** A second class would split its students' work. */
function refuseImported(db: Database, teacherId: string, courseId: string): void {
  const present = db.get<{ class_name: string }>(
    `SELECT class_name FROM class_teacher JOIN class USING (class_id)
     WHERE google_course_id = @courseId AND person_id = @teacherId AND archive_date IS NULL`,
    { courseId, teacherId },
  );
  if (present) {
    throw new ServiceError(
      409,
      "You have this course already.",
      `It is your class ${present.class_name}, whose settings take over new students from Google.`,
    );
  }
}

/**
 * The list comes from the page, which may have made it up. So an account that the teacher doesn't look after yet is left
 * alone: its owner joins with the next Google sign-in. Everybody else becomes a new student, who signs in the same way.
 */
function addRoster(service: Service, teacherId: string, classId: string, { students }: Course): void {
  const { db } = service;
  const members: string[] = [];
  const known = new Map<string, string>();
  for (const student of Array.isArray(students?.objects) ? students.objects : []) {
    const email = String(student?.profile?.emailAddress ?? "").trim();
    if (!email) continue;
    const [owner] = db.column("SELECT person_id FROM person WHERE email = @email", { email });
    if (owner) known.set(owner, email);
    else members.push(newStudent(service, { ...namesOf(student), email }));
  }
  const managed = managedStudents(db, teacherId, [...known.keys()]);
  for (const [id, email] of known) {
    if (managed.has(id)) members.push(id);
    else awaitGoogleStudent(service, classId, email);
  }
  addStudents(service, classId, members);
}

function namesOf({ profile }: GoogleStudent) {
  const { givenName, familyName, fullName } = profile?.name ?? {};
  const [first_name, last_name] = [givenName, familyName].map((name) => tidyName(String(name ?? "")));
  if (first_name || last_name) return { first_name: first_name!, last_name: last_name! };
  return nameParts(tidyName(String(fullName ?? "Student")));
}
