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
  const childLink = `/family/journals/${encodeURIComponent(childId)}`;
  crumbs.push({
    title: t("families:journals.studentNameHeading", { studentName }),
    link: childLink,
  });
  if (classId && className) {
    crumbs.push({ title: className, link: `${childLink}/${encodeURIComponent(classId)}` });
  }
  return crumbs;
}
