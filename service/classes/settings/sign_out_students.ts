import type { Service } from "../../service";
import { endSession } from "../../sessions";

/** Ends the sign-ins with the class's own codes. */
export function signOutDevices(service: Service, classId: string): void {
  const sessionIds = service.db.column(
    "SELECT session_id FROM session WHERE class_id = @classId AND person_id IS NULL",
    { classId },
  );
  for (const sessionId of sessionIds) endSession(service, sessionId);
}

/** Those of students with accounts of their own, too. */
export function signOutStudents(service: Service, classId: string): void {
  signOutDevices(service, classId);
  const sessionIds = service.db.column(
    `SELECT session_id FROM class_student JOIN session USING (person_id)
     WHERE class_student.class_id = @classId`,
    { classId },
  );
  for (const sessionId of sessionIds) endSession(service, sessionId);
}
