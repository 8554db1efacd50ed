import { services } from "../../console/services";

/** Narrows the school's view of one student to a class or a folder, and keeps the other of both. */
export function goToSchoolFilter(filter: { classId?: string; folderId?: string }): void {
  const { orgId, studentId, feedType = "studentFeed", ...current } = services.router.current?.params ?? {};
  const { classId = current.classId, folderId = current.folderId } = filter;
  const parts = [
    ...["org", orgId, "student", studentId, "display", feedType],
    ...(classId ? ["class", classId] : []),
    ...(folderId ? ["folder", folderId] : []),
  ];
  services.navService.goToPath(`/${parts.map((part) => encodeURIComponent(part ?? "")).join("/")}`);
}
