import { navService } from "../../console/navigation/nav_service";
import { router } from "../../console/router/console_router";

/** Narrows a student's work to a class and a folder. */
export interface WorkFilter {
  classId?: string;
  folderId?: string;
}

/** Of a student's work, as a list or in the calendar. `student` is the address of the student. */
export function getWorkPath(
  student: string,
  feedType: string,
  { classId, folderId }: WorkFilter,
  timestamp?: string,
): string {
  const parts = ["display", feedType];
  if (timestamp) parts.push("timestamp", timestamp);
  if (classId) parts.push("class", classId);
  if (folderId) parts.push("folder", folderId);
  return [student, ...parts.map(encodeURIComponent)].join("/");
}

/** Narrows the school's view of one student to a class or a folder, and keeps the other of both. */
export function goToSchoolFilter(filter: WorkFilter): void {
  const {
    orgId = "",
    studentId = "",
    feedType = "studentFeed",
    classId,
    folderId,
  } = router.current?.params ?? {};
  const student = `/org/${encodeURIComponent(orgId)}/student/${encodeURIComponent(studentId)}`;
  navService.goToPath(getWorkPath(student, feedType, { classId, folderId, ...filter }));
}
