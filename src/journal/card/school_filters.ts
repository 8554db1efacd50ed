import { navService } from "../../console/navigation/nav_service";
import { router } from "../../console/router/console_router";

/** Narrows the school's view of one student to a class or a folder, and keeps the other of both. */
export function goToSchoolFilter(filter: { classId?: string; folderId?: string }): void {
  const { orgId, studentId, feedType = "studentFeed", ...current } = router.current?.params ?? {};
  const { classId = current.classId, folderId = current.folderId } = filter;
  const parts = [
    ...["org", orgId, "student", studentId, "display", feedType],
    ...(classId ? ["class", classId] : []),
    ...(folderId ? ["folder", folderId] : []),
  ];
  navService.goToPath(`/${parts.map((part) => encodeURIComponent(part ?? "")).join("/")}`);
}
