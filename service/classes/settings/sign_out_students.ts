import type { Service } from "../../service";
import { endSession } from "../../sessions";

/** Ends the sign-ins with the class's own codes. */
export function signOutDevices(service: Service, classId: string): void {
  const sessions = service.db.all<{ session_id: string }>(
    "SELECT session_id FROM session WHERE class_id = @classId",
    { classId },
  );
  for (const { session_id } of sessions) endSession(service, session_id);
}

/** Those of students with accounts of their own, too. */
export function signOutStudents(service: Service, classId: string): void {
  signOutDevices(service, classId);
  const sessions = service.db.all<{ session_id: string }>(
    `SELECT session_id FROM class_student JOIN session USING (person_id)
     WHERE class_student.class_id = @classId`,
    { classId },
  );
  for (const { session_id } of sessions) endSession(service, session_id);
}
