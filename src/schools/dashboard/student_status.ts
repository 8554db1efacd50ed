/*
 * Switches a student between active and archived at one school. The same check of the school's id
 * picks the question, the request and the closing message, so the three agree. A refused question
 * or a failed request ends it before onDone.
 */
import { orTell } from "../../console/alerts/or_tell";
import { post } from "../../core/api/request";
import type { SchoolStudent } from "../../core/records/class_students";
import { ask, flash } from "../../design/dialogs/ask";

type Student = Pick<SchoolStudent, "person_id" | "display_name" | "student_active_org_ids">;

/** Archives a student at the school, or takes them back, after a question. */
export async function changeStudentStatus(
  student: Student,
  orgId: string,
  onDone: () => void,
): Promise<void> {
  const { person_id, display_name, student_active_org_ids } = student;
  const isActive = student_active_org_ids.includes(orgId);
  const message = isActive ? `Archive ${display_name}?` : `Set ${display_name} to active?`;
  if (!(await ask({ message }))) return;
  const path = isActive ? "/api/org/archive_student" : "/api/org/activate_student";
  const change = post(path, { student_id: person_id, org_id: orgId });
  if (!(await orTell(change))) return;
  // Runs before the flash is awaited, so the caller's reload does not wait for the message to go.
  onDone();
  await flash(isActive ? "Student Archived!" : "Student Active!", 2500);
}
