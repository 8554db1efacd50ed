import type { Service } from "../service";
import { addStudents } from "./membership";
import { isStudentOf, isTeacherOf } from "./rights";

/** Keeps a place in the class for whoever signs in at Google with the address. */
export function awaitGoogleStudent({ db }: Service, classId: string, email: string): void {
  db.put("google_roster", { class_id: classId, email });
}

/** Call it when Google has said whose address it is. */
export function joinAwaitingClasses(service: Service, personId: string, email: string): void {
  const { db } = service;
  const classes = db.all<{ class_id: string }>(
    "SELECT class_id FROM google_roster JOIN class USING (class_id) WHERE email = @email AND archive_date IS NULL",
    { email },
  );
  for (const { class_id } of classes) {
    if (!isTeacherOf(db, personId, class_id) && !isStudentOf(db, personId, class_id)) {
      addStudents(service, class_id, [personId]);
    }
  }
  db.run("DELETE FROM google_roster WHERE email = @email", { email });
}
