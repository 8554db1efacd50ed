import { IS_ONLY_STUDENT } from "../../people/only_student";
import type { Service } from "../../service";
import { endSessions } from "../../sessions";

/** Ends the sign-ins with the classes' own codes. */
export function signOutDevices(service: Service, ...classIds: string[]): void {
  endSessions(service, "person_id IS NULL AND class_id IN (SELECT value FROM json_each(@classIds))", {
    classIds: JSON.stringify(classIds),
  });
}

/** Those of students with accounts of their own, too. In a course for teachers the students are colleagues, who work elsewhere. */
export function signOutStudents(service: Service, classId: string): void {
  signOutDevices(service, classId);
  endSessions(
    service,
    `person_id IN (SELECT person_id FROM class_student JOIN person USING (person_id)
       WHERE class_id = @classId AND ${IS_ONLY_STUDENT})`,
    { classId },
  );
}
