import { router } from "../../../console/router/console_router";
import { accountStore } from "../../../core/account/account_store";
import { t } from "../../../strings";

/** The first name of the child in the address. */
export function getChildName(): string {
  const { childId } = router.current?.params ?? {};
  const { childrenSummaryList } = accountStore;
  const child = childrenSummaryList.find(({ person_id }) => person_id === childId);
  return child?.first_name || (child?.display_name ?? "");
}

/** The journal of a child, in one of their classes or in all. */
export function getChildPath(childId: string, classId?: string, folderId?: string): string {
  const parts = [childId, ...(classId ? [classId] : []), ...(folderId ? ["folder", folderId] : [])];
  return `/family/journals/${parts.map(encodeURIComponent).join("/")}`;
}

interface Crumb {
  title: string;
  link: string;
}

/** The way from all children to one of them, and on to a class. */
export function getBreadcrumbs(childId?: string, classId?: string, className?: string): Crumb[] {
  const crumbs = [{ title: t("families:journals.studentHeading"), link: "/family/journals" }];
  const studentName = getChildName();
  // Somebody else's child has no name here, either.
  if (!childId || !studentName) return crumbs;
  crumbs.push({
    title: t("families:journals.studentNameHeading", { studentName }),
    link: getChildPath(childId),
  });
  if (classId && className) crumbs.push({ title: className, link: getChildPath(childId, classId) });
  return crumbs;
}
